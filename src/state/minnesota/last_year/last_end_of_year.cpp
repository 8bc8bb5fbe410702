#include "state/minnesota/last_year/last_end_of_year.h"

#include <map>

#include "platform/alerts.h"
#include "platform/progress.h"
#include "session/rights.h"
#include "session/second_building.h"
#include "session/session.h"
#include "sql/lock_holder.h"
#include "sql/tables/last_year.h"
#include "state/minnesota/marss_values.h"
#include "students/named_students.h"

namespace {
using Identity = std::pair<std::uint32_t, std::string>;
Identity identityOf(const StudentSummaryRecord& student) {
  return {student.StuRefNum, Str_UpperCopy(student.LastName)};
}

// Last year's students, with their last status line if they had any. None: the user has been told.
using LastLines = std::map<Identity, std::optional<MarssStatusLine>>;
std::optional<LastLines> readLastYear() {
  std::vector<StudentSummaryRecord> students;
  ByStuRefNum<MarssStatusLine> lines;
  if (!InMem_InitLastYearStudentsMem(CurrentSchoolYear, students) ||
      !InMem_InitLastYearMarssMem(CurrentSchoolYear, lines))
    return {};
  LastLines lastLines;
  for (const StudentSummaryRecord& student : students) {
    const std::vector<MarssStatusLine>& own = lines[student.StuRefNum];
    if (student.IsInUse) lastLines.emplace(identityOf(student), own.empty() ? std::nullopt : std::optional(own.back()));
  }
  return lastLines;
}

void carryOver(const MarssStatusLine& last, MarssStatusLine& first) {
  first.DistrictType = last.DistrictType;
  first.StateAidCategory = last.StateAidCategory == 7 ? 1 : last.StateAidCategory;
  first.SpecialEdEvalStatus = last.SpecialEdEvalStatus;
  first.IsPSEOParticipation = last.IsPSEOParticipation;
  first.IsHomeBound = last.IsHomeBound;
  first.SpecialEdInstrSetting = last.SpecialEdInstrSetting;
}

struct Counts {
  int updated = 0, matched = 0;
};

std::optional<Counts> UpdateMarssStatusFromLastEoyRun() {
  AllOrNothing updating;
  if (!LockAllMarssRecords()) {
    TellHeldTable(names::Marss, "Someone else is editing MARSS information right now.");
    return {};
  }
  Progress progress("Importing...", 2);
  const auto lastYear = readLastYear();
  const auto run = lastYear ? StudentRun::load(Rows::Marss) : std::nullopt;
  if (!run) return {};
  progress.Set(1);
  int matched = 0;
  ByStuRefNum<MarssStatusLine> changed;
  for (const RunStudent& student : run->students(Who::Building)) {
    const auto found = lastYear->find(identityOf(*student.summary));
    if (found == lastYear->end()) continue;
    ++matched;
    if (!found->second || student.lines.empty()) continue;
    std::vector<MarssStatusLine> lines(student.lines.begin(), student.lines.end());
    carryOver(*found->second, lines[0]);
    if (lines[0] != student.lines[0]) changed.emplace(student.summary->StuRefNum, std::move(lines));
  }
  SqlErrorList errors;
  if (SqlSucceeded(SqlWriteStudents_Marss(errors, changed)) && SqlSucceeded(updating.commit(errors)))
    return Counts{static_cast<int>(changed.size()), matched};
  DisplaySqlError("An error occurred writing to the MARSS file.", errors, SqlTextAlone);
  return Counts{0, matched};
}

bool ConfirmUpdateStatusFromLastEOY() {
  const auto yearFrom = [](int first) { return Fmt("%02d-%02d", first % 100, (first + 1) % 100); };
  const std::string thisYear = yearFrom(CurrentSchoolYear), lastYear = yearFrom(CurrentSchoolYear - 1);
  const std::string question = "This process updates/overwrites the " + thisYear +
                               " initial MARSS status line for each student with the most recent information from the "
                               "end of the " +
                               lastYear + " school year.  This is typically used before making edits in " + thisYear +
                               ".  Are you sure you want to proceed?";
  return Alert_Question(Alert::YesNo, {question}) == Answer::Yes;
}
}  // namespace

void UpdateMarssStatusFromLastEoy() {
  if (!MayChange(Right::StateReporting))
    return WarningBox(
        "Your user account does not have Make Change access to MARSS information.  See FILE->WHO AM I for more "
        "information.");
  const SecondBuilding lastYear{SecondBuilding::LastYear{}};
  if (!lastYear.connected() || !ConfirmUpdateStatusFromLastEOY()) return;
  UpdateAllMarssStatusLines(false);
  const std::optional<Counts> counts = UpdateMarssStatusFromLastEoyRun();
  if (counts)
    WarningBox(Fmt("Status records were updated for %d of ", counts->updated) + StudentsText(counts->matched) + ".");
}
