#include "students/runs/student_run.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "session/student_index.h"
#include "students/records/attendance_record.h"
#include "students/records/lunch_records.h"
#include "students/records/record_repairs.h"
#include "students/runs/shared_run.h"

namespace {
const StudentRun* sharedRun = nullptr;

template <class Row>
const Row& in(const std::vector<Row>& rows, int slot) {
  static const Row empty{};
  const auto place = static_cast<std::size_t>(slot);
  return slot > 0 && place < rows.size() ? rows[place] : empty;
}
template <class Row>
const Row& in(const std::unordered_map<std::uint32_t, Row>& rows, std::uint32_t stuRefNum) {
  static const Row empty{};
  const auto found = rows.find(stuRefNum);
  return found == rows.end() ? empty : found->second;
}

bool belongs(const StudentSummaryRecord& s, Who who) {
  if (who == Who::All) return s.IsInUse;
  return IsActiveGradeStudentInBuilding(s) && (who == Who::Building || !s.IsLeftOutOfStateReports);
}
}  // namespace

SharedRun::SharedRun(const StudentRun& run) : before_(std::exchange(sharedRun, &run)) {}
SharedRun::~SharedRun() { sharedRun = before_; }

std::optional<StudentRun> StudentRun::load(unsigned rows) {
  std::optional<StudentRun> run(std::in_place);
  run->rows_ = rows;
  run->students_ = MemoryList;
  if (sharedRun && sharedRun->has(rows)) {
    if (rows & Rows::General) run->general_ = sharedRun->general_;
    if (rows & Rows::Contacts) *run->contacts_ = *sharedRun->contacts_;
    if (rows & Rows::Attendance) run->attendance_ = sharedRun->attendance_;
    if (rows & Rows::Sections) run->grades_ = sharedRun->grades_;
    if (rows & Rows::Enrollment) run->enrollment_ = sharedRun->enrollment_;
    if (rows & Rows::Removals) run->removals_ = sharedRun->removals_;
    if (rows & Rows::Lunch) run->lunch_ = sharedRun->lunch_;
    if (rows & Rows::Marss) run->lines_ = sharedRun->lines_;
    return run;
  }
  const OneMoment together;
  SqlErrorList e;
  const auto read = [&](unsigned table, const char* failure, const std::function<Rc()>& fetch) {
    return !(rows & table) || SqlSucceededOrTold(fetch(), e, failure);
  };
  const auto readContacts = [&] {
    auto contacts = LoadedContacts::load(e);
    if (contacts) *run->contacts_ = std::move(*contacts);
    return contacts ? Rc{0} : Rc{-1};
  };
  const ScheduleColumns columns = run->has(Rows::Schedules) ? ScheduleColumns::All : ScheduleColumns::Tally;
  const bool complete =
      read(Rows::General, "Error reading General Student data.",
           [&] { return LoadFileIntoMem_GeneralStudent(e, run->general_); }) &&
      read(Rows::Contacts, "Error reading Contact data.", readContacts) &&
      (!(rows & Rows::Attendance) || InMem_InitAttendanceMem(run->attendance_)) &&
      read(Rows::Sections, "An error occurred reading a Schedules and Grades record.",
           [&] { return LoadFileIntoMem_ScheduleGrades(e, run->grades_, columns); }) &&
      read(Rows::Enrollment, "An error occurred reading a Enrollment History record.",
           [&] { return SqlFetchAll_EnrollmentHistoryV3(e, run->enrollment_); }) &&
      read(Rows::Removals, "An error occurred reading a Removals record.",
           [&] { return SqlFetchAll_Removals(e, run->removals_); }) &&
      (!(rows & Rows::Lunch) || ReadStudentLunchRecords(run->lunch_)) &&
      read(Rows::Marss, "Error reading Marss data.", [&] { return LoadFileIntoMem_Marss(e, run->lines_); });
  if (!complete) return {};
  run->repair();
  return run;
}

void StudentRun::repair() {
  for (std::size_t slot = 1; slot < std::min(general_.size(), students_.size()); ++slot)
    if (students_[slot].IsInUse) NormaliseGeneralData(general_[slot]);
  for (auto& [student, records] : enrollment_) std::ranges::for_each(records, NormaliseEnrollHist);
  for (auto& [student, records] : removals_) std::ranges::for_each(records, NormaliseRemoval);
}

std::vector<RunStudent> StudentRun::students(Who who) const {
  std::vector<RunStudent> found;
  for (int slot = 1; slot < static_cast<int>(students_.size()); ++slot)
    if (belongs(in(students_, slot), who)) found.push_back(at(slot));
  return found;
}

RunStudent StudentRun::at(int slot) const {
  const StudentSummaryRecord& s = in(students_, slot);
  const std::uint32_t student = s.StuRefNum;
  return {slot,
          &s,
          &in(general_, slot),
          &contacts_->student(student),
          &in(attendance_, slot),
          &in(grades_, student),
          in(enrollment_, student),
          in(removals_, student),
          &in(lunch_, slot),
          in(lines_, student)};
}
