#include "foodservice/prior_year/last_year.h"

#include <ranges>

#include "foodservice/lunch_ledger.h"
#include "session/session.h"
#include "session/student_index.h"
#include "sql/tables/last_year.h"
#include "students/student_values.h"

namespace foodservice {
std::optional<LastYearStudents> LastYearStudents::load() {
  LastYearStudents year;
  std::vector<StudentSummaryRecord> students;
  if (!InMem_InitLastYearStudentsMem(CurrentSchoolYear, students) ||
      !InMem_InitLastYearStudentLunchMem(CurrentSchoolYear, year.records_))
    return {};
  for (const StudentSummaryRecord& student : students)
    if (student.IsInUse) year.students_.emplace(student.StuRefNum, student);
  return year;
}

const StudentLunchRecord* LastYearStudents::match(const StudentSummaryRecord& student) const {
  const auto then = students_.find(student.StuRefNum);
  if (then == students_.end() || Str_CompareNoCase(then->second.LastName, student.LastName) ||
      Str_CompareNoCase(then->second.FirstName, student.FirstName) ||
      BirthDateText(then->second) != BirthDateText(student))
    return nullptr;
  const auto record = records_.find(student.StuRefNum);
  return record == records_.end() ? &untouched_ : &record->second;
}

StudentLunchRecord LastYearStudents::underOtherName(const StudentSummaryRecord& student) const {
  const auto record = records_.find(student.StuRefNum);
  return match(student) || record == records_.end() ? untouched_ : record->second;
}

std::string listed(const std::vector<std::string>& names) {
  constexpr std::size_t mostNames = 10;
  std::string text;
  for (const std::string& name : names | std::views::take(mostNames)) Str_AppendTo(text, ", ", name);
  return names.size() > mostNames ? text + Fmt(" and %zu more", names.size() - mostNames) : text;
}

std::string notCarriedOver(const std::string& students, const char* what) {
  if (students.empty()) return "";
  return "\n\nNot carried over, because the name or birth date was different last year: " + students +
         ".  If it is the same student, please enter the " + what + " by hand.";
}

std::vector<int> studentsToImport() {
  std::vector<int> students = StudentsWithAccounts();
  std::ranges::sort(students, CompareStudents_Name);
  return students;
}

bool confirmImport(std::string_view doubt) {
  return Alert_Question(Alert::YesNo, {std::string(doubt) + "  Are you sure you want to proceed?"}) == Answer::Yes;
}

bool ConfirmImportOverExistingTransactions(bool alsoOfFamilies) {
  std::optional<bool> exist = StudentLunchTransExistThisYear();
  if (exist == false && alsoOfFamilies) exist = FamilyLunchTransExistThisYear();
  return exist && (!*exist || confirmImport("Some Lunch Transactions have already been entered for the year."));
}

std::optional<Seconds1904> askConfirmedDate(const DateQuestion& question) {
  for (;;) {
    const std::optional<Seconds1904> date = StatusChangeEffectiveDateDialog(question);
    if (!date || confirmImport(Fmt("The date you entered is '%s'.", Date_ToText(*date).c_str()))) return date;
  }
}
}  // namespace foodservice
