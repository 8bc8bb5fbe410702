#include "forms/form_values.h"

#include <algorithm>
#include <tuple>

#include "session/student_index.h"
#include "students/student_values.h"

namespace forms {

std::vector<FoundContact> ContactsShown(const FormValues& v, int type) {
  constexpr int primary = 1, firstSlot = 8;
  const bool oneSlot = type >= firstSlot;
  auto found = contactsOf(v.run->contacts(), v.student.s->StuRefNum, {.type = oneSlot ? 0 : type});
  std::erase_if(found, [&](const FoundContact& c) {
    const bool others = v.recipientOnly && c.link.RecordType == primary && c.contact.FamRefNum != v.recipient.FamRefNum;
    return others || (oneSlot && c.slot != type - firstSlot);
  });
  return found;
}

std::string SiblingsText(const FormValues& v) {
  if (v.recipient.FamRefNum == 0) return "";
  std::vector<RunStudent> siblings;
  for (const std::uint32_t ref : studentsOf(v.run->contacts(), v.recipient.FamRefNum, 1)) {
    const int slot = MemList_FindStudent(ref);
    if (slot <= 0 || slot == v.student.slot) continue;
    const RunStudent sibling = v.run->at(slot);
    if (sibling.s->Grade != 98 && sibling.lunch->LunchStatus != 'A') siblings.push_back(sibling);
  }
  std::ranges::sort(siblings, [](const RunStudent& a, const RunStudent& b) {
    return std::tuple(-a.s->Grade, StudentNameKey(a.slot)) < std::tuple(-b.s->Grade, StudentNameKey(b.slot));
  });
  std::string text;
  for (const RunStudent& sibling : siblings)
    text += (text.empty() ? "" : "; ") + Str_TrimTrailing(FormatStudentName_Full(*sibling.s));
  return text;
}

}  // namespace forms
