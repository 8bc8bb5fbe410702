// Forms that hold the items of all states, of which a user only ever sees those of one.
#include "gallery.h"
#include "office/student_data/student_fields.h"
#include "scheduling/course_data/course_fields.h"
#include "session/session.h"

namespace {
struct ByState {
  int form;
  void (*arrange)();  // hides what the open state has no use for
};
constexpr ByState byState[] = {{101, [] { scheduling::CourseFields(); }}, {133, [] { StudentFields({}); }}};

constexpr std::pair<const char*, int> states[] = {
    {"MN", Minnesota}, {"SD", SouthDakota}, {"IA", Iowa}, {"WI", Wisconsin}, {"NE", Nebraska}};
}  // namespace

std::vector<Variant> VariantsOf(int form) {
  const auto* row = std::ranges::find(byState, form, &ByState::form);
  if (row == std::end(byState)) return {{std::to_string(form), [] {}}};
  std::vector<Variant> variants;
  for (const auto& [letters, state] : states)
    variants.push_back({Fmt("%d-%s", form, letters), [=] {
                          StateSelector = state;
                          row->arrange();
                        }});
  return variants;
}
