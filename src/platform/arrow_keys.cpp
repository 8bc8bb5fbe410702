#include "platform/arrow_keys.h"

#include <algorithm>
#include <iterator>

#include "platform/dialogs.h"

namespace {
struct Arrow {
  int key;
  ItemId hit;
  CellStep step;
};
constexpr Arrow arrows[] = {
    {Key::Up, 571, {-1, 0}}, {Key::Down, 572, {1, 0}}, {Key::Left, 573, {0, -1}}, {Key::Right, 574, {0, 1}}};
}  // namespace

void ArrowKeys_Map(ItemId typedIn) {
  for (const Arrow& arrow : arrows) Dlg_MapKey(arrow.key, arrow.hit, typedIn);
}

std::optional<CellStep> ArrowKeys_Step(ItemId hit) {
  const auto arrow = std::ranges::find(arrows, hit, &Arrow::hit);
  return arrow == std::end(arrows) ? std::nullopt : std::optional(arrow->step);
}
