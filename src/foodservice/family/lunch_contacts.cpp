#include "foodservice/family/lunch_contacts.h"

#include "foodservice/lunch_ledger.h"
#include "platform/alerts.h"
#include "platform/progress.h"
#include "session/student_index.h"
#include "students/named_students.h"
#include "students/runs/student_run.h"

namespace {
// False: the student has one already, or no primary contact, or no free slot.
bool addLunchContact(StudentContactRef& links) {
  const std::uint32_t primary = FindContactOfType(links, PrimaryContactType);
  const auto free = std::ranges::find(links.Slots, false, &ContactSlot::IsUsed);
  if (LunchContactOf(links) || !primary || free == links.Slots.end()) return false;
  *free = {.FamRefNum = primary, .IsUsed = true, .RecordType = LunchContactType};
  return true;
}

// Returns how many. None: the user has been told.
std::optional<int> createLunchContacts(const StudentRun& run, std::vector<int>& heldByOthers) {
  const NoLockWait atOnce;
  Progress progress("Creating lunch contacts...", static_cast<int>(MemoryList.size()), true);
  int created = 0;
  for (const RunStudent& student : run.students(Who::All)) {
    if (!progress.Set(student.slot)) break;
    StudentContactRef links = *student.contacts;
    if (!IsActiveGrade98StudentInBuilding(*student.summary) || !addLunchContact(links)) continue;
    const std::uint32_t stuRefNum = student.summary->StuRefNum;
    AllOrNothing adding;
    const Access access = ReadStudentContactRef(stuRefNum, true, links);  // as they are now
    if (access == Access::Failed) return {};
    if (access == Access::ReadOnly) heldByOthers.push_back(student.slot);
    const bool added = access == Access::Locked && addLunchContact(links);
    if (added && !WriteStudentContactRef(stuRefNum, links)) {
      WarningBox("Unable to save the lunch contact for a student.");
      return {};
    }
    if (!adding.keep()) return {};
    created += added;
  }
  return created;
}
}  // namespace

void InitializeFamilyLunchContacts() {
  if (!MayChangeLunch()) return;
  if (Alert_Question(Alert::YesNo,
                     {"This option will create a family lunch contact for all students who do not have one. This new "
                      "contact will be based on students' primary contacts. Are you sure you want to proceed?"}) !=
      Answer::Yes)
    return;
  const std::optional<StudentRun> run = StudentRun::load(Rows::Contacts);
  std::vector<int> heldByOthers;
  if (const std::optional<int> created = run ? createLunchContacts(*run, heldByOthers) : std::nullopt)
    WarningBox(Fmt("Created %d new lunch contacts.", *created) +
               (heldByOthers.empty() ? "" : OthersAreEditing + NamesOfStudents(heldByOthers)));
}
