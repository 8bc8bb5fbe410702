// Window: gives students without a race the one that their former ethnicity code stands for.
#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/progress.h"
#include "reports/result_list.h"
#include "session/student_index.h"
#include "state/reported_students.h"
#include "state/wisconsin/wisconsin_commands.h"
#include "students/state_values.h"

namespace {
// The race for a former code. Asian or Pacific Islander, and Hispanic, are not specific enough for Wisconsin.
std::uint8_t StudentContactRef::*raceOf(int ethnicity) {
  switch (ethnicity) {
    case 1: return &StudentContactRef::EthnicityIndian;
    case 4: return &StudentContactRef::EthnicityBlack;
    case 5: return &StudentContactRef::EthnicityWhite;
  }
  return nullptr;
}

enum class Set { Yes, No, Failed };

// Locks only this student. Students locked by other users stay unchanged.
Set setRace(const StudentSummaryRecord& student) {
  StudentContactRef personal;
  AllOrNothing setting;
  const Access access = ReadStudentContactRef(student.StuRefNum, true, personal);
  if (access != Access::Locked) return access == Access::Failed ? Set::Failed : Set::No;
  if (IsRaceSet(personal)) return Set::No;
  personal.*raceOf(student.Race) = 2;
  if (WriteStudentContactRef(student.StuRefNum, personal) && setting.keep()) return Set::Yes;
  WarningBox("Unable to save the race/ethnicity for a student.");
  return Set::Failed;
}

struct Counts {
  int set = 0, notSet = 0;
};

Counts InitializeRaceForAllStudents(const std::vector<RunStudent>& students) {
  Progress progress("Importing...", static_cast<int>(students.size()));
  Counts counts;
  for (const RunStudent& s : students) {
    const bool needsRace = !IsRaceSet(*s.contacts) && raceOf(s.summary->Race);
    if (needsRace) progress.Set(counts.set + counts.notSet);
    const Set result = needsRace ? setRace(*s.summary) : Set::No;
    if (result == Set::Failed) break;
    ++(result == Set::Yes ? counts.set : counts.notSet);
  }
  return counts;
}

bool InitializeRaceDialog() {
  const DlgScope dialog(549);
  Win_Show(dialog);
  return Dlg_Modal() == OK;
}
}  // namespace

void InitializeRaceCommand_WI() {
  if (!states::mayChangeStateData() || !InitializeRaceDialog()) return;
  const auto run = RefreshMemoryList() ? states::loadStudents(Rows::Contacts) : std::nullopt;
  if (!run) return;
  const Counts counts = InitializeRaceForAllStudents(run->students(Who::Building));
  RunResultList(
      {.title = "Initialize Race-Ethnicity",
       .text = "Summary of race-ethnicity initialization:",
       .printedTitle = "  Summary of race-ethnicity initialization.",
       .rows = {Fmt("Race set for %d students.", counts.set), Fmt("Race NOT set for %d students.", counts.notSet),
                "Ethnicity (Hispanic-Latino) NOT set for any students."}});
}
