#include "standards/sb_choice.h"

#include <algorithm>

#include "platform/dialogs.h"
#include "session/codes/code_items.h"

namespace {
std::string entryText(SBKind kind, const SBDefinition& definition, SBChoice::Entries entries) {
  const auto id = SBKind_Id(kind);
  const SBId& own = definition.key.*id;
  if (entries == SBChoice::Entries::Names && id == &SBKey::instance)
    return Fmt(own.view().starts_with('C') ? "Course %s" : "Grade %s", own.c_str() + 1);
  std::string text = definition.text.str();
  if (entries == SBChoice::Entries::IdsAndNames) text = own.str() + " " + text;
  return Combo_Text(text);
}
}  // namespace

SBChoice::SBChoice(const SBDefinitions& definitions, std::vector<SBLevel> levels, Entries entries)
    : definitions_(definitions), entries_(entries) {
  for (const SBLevel& level : levels) boxes_.push_back({level});
}

void SBChoice::start(const SBKey& key, Gone gone) {
  const SBKey wanted = key;  // it may be key_ itself
  key_ = {};
  for (Box& box : boxes_) {
    key_.*SBKind_Id(box.kind) = wanted.*SBKind_Id(box.kind);
    fill(box, gone);
  }
}

bool SBChoice::hit(ItemId item) {
  auto box = std::ranges::find(boxes_, item, &Box::item);
  if (box == boxes_.end()) return false;
  const int chosen = Combo_GetSelection(item);
  if (chosen == 0 || chosen == box->chosen) return false;
  box->chosen = chosen;
  key_.*SBKind_Id(box->kind) = box->ids[chosen - 1];
  while (++box != boxes_.end()) {
    if (box->kind == SBKind::BenchmarkGroup) continue;  // all areas share the groups
    key_.*SBKind_Id(box->kind) = "";
    fill(*box, Gone::TakeFirst);
  }
  return true;
}

bool SBChoice::complete() const {
  return std::ranges::none_of(boxes_, [](const Box& box) { return box.chosen == 0; });
}

// Below "All" these are the children of all the entries there, each ID once.
std::vector<SBDefinition> SBChoice::offered(const Box& box) const {
  const Box* above = &box == boxes_.data() ? nullptr : &box - 1;
  if (!above || !above->any || above->chosen != 1) {
    const auto own = definitions_.list(box.kind, key_);
    return {own.begin(), own.end()};
  }
  const auto id = SBKind_Id(box.kind);
  std::vector<SBDefinition> joined;
  for (const SBDefinition& parent : definitions_.list(above->kind, key_))
    for (const SBDefinition& child : definitions_.list(box.kind, parent.key))
      if (std::ranges::none_of(joined, [&](const SBDefinition& other) { return other.key.*id == child.key.*id; }))
        joined.push_back(child);
  SortSBDefinitions(box.kind, joined);
  return joined;
}

void SBChoice::fill(Box& box, Gone gone) {
  const std::vector<SBDefinition> definitions = offered(box);
  const auto add = [&](const SBId& id, const std::string& text) {
    box.ids.push_back(id);
    Combo_Append(box.item, text);
  };
  box.ids.clear();
  Combo_Clear(box.item);
  if (box.any && !definitions.empty()) add("", box.any);
  for (const SBDefinition& each : definitions) add(each.key.*SBKind_Id(box.kind), entryText(box.kind, each, entries_));

  SBId& id = key_.*SBKind_Id(box.kind);
  if (id.empty() && &id == &key_.instance && std::ranges::count(box.ids, preferred_) > 0) id = preferred_;
  const auto found = std::ranges::find(box.ids, id);
  if (found != box.ids.end()) {
    box.chosen = static_cast<int>(found - box.ids.begin()) + 1;
  } else if (gone == Gone::Keep && !id.empty()) {
    box.chosen = 0;
  } else {
    box.chosen = box.ids.empty() ? 0 : 1;
    id = box.ids.empty() ? SBId() : box.ids.front();
  }
  Combo_SetSelection(box.item, box.chosen);
  DlgItem_Enable(box.item, !box.ids.empty());
}
