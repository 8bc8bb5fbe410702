// Forms with more items than a user ever sees together: those of all states, or of two choices.
#include "gallery.h"
#include "office/student_data/student_fields.h"
#include "platform/dialogs.h"
#include "scheduling/course_data/course_fields.h"
#include "session/session.h"

namespace {
struct ByState {
  int form;
  void (*arrange)();  // hides what the open state does not use
};
constexpr ByState byState[] = {{101, [] { scheduling::CourseFields(); }}, {133, [] { StudentFields({}); }}};

struct Pane {  // one of several in the same place
  int form;
  const char* name;
  ItemId hidden;  // the other one
};
constexpr Pane panes[] = {{188, "Ranges", 2902}, {188, "Random", 2901}};

constexpr std::pair<const char*, int> states[] = {
    {"MN", Minnesota}, {"SD", SouthDakota}, {"IA", Iowa}, {"WI", Wisconsin}, {"NE", Nebraska}};
}  // namespace

std::vector<Variant> VariantsOf(int form) {
  std::vector<Variant> variants;
  for (const Pane& pane : panes)
    if (pane.form == form) variants.push_back({Fmt("%d-%s", form, pane.name), [&pane] { DlgItem_Hide(pane.hidden); }});
  if (!variants.empty()) return variants;
  const auto* row = std::ranges::find(byState, form, &ByState::form);
  if (row == std::end(byState)) return {{std::to_string(form), [] {}}};
  for (const auto& [letters, state] : states)
    variants.push_back({Fmt("%d-%s", form, letters), [=] {
                          StateSelector = state;
                          row->arrange();
                        }});
  return variants;
}
