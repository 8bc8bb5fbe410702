#include "grades/teacher_to_office/gradebook_file.h"

#include <map>

#include "grades/comments/teacher_comments.h"
#include "grades/teacher_to_office/post_grades.h"
#include "platform/files.h"
#include "session/course_table.h"
#include "session/student_index.h"
#include "sql/tables/schedule_slots.h"
#include "students/records/student_records.h"

namespace {
using Fields = std::vector<std::string>;
enum Field { StudentId, LastName, FirstName, Course, TermName, Section = 6, FirstGrade, Comment = 13, FieldCount };
constexpr std::size_t longestLine = 999;

bool isWhole(const Fields& fields) {
  std::size_t length = fields.size() - 1;
  for (const std::string& field : fields) length += field.size();
  return fields.size() >= FieldCount && length <= longestLine;
}

TermType termNamed(std::string_view name) {
  for (TermType term = Term::None; term <= Term::YrTri; ++term)
    if (Str_CompareNoCase(name, TermNames[term]) == 0) return term;
  return Term::None;
}

void ParseTeacherGradeLine(const Fields& fields, int line, std::uint32_t student, TeacherGradesFile& file) {
  TeacherGradeRecord& record = file.records.emplace_back(TeacherGradeRecord{
      .line = line,
      .stuRefNum = student,
      .course = Num_FromText(fields[Course]),
      .section = fields[Section].size() >= 5 ? Num_FromText(fields[Section].substr(3)) : 0,  // "AB-12"
      .term = termNamed(fields[TermName]),
      .comment = static_cast<std::uint8_t>(Num_FromText(fields[Comment]))});
  bool told = false;
  for (std::size_t n = 0; n < record.grades.size(); ++n) {
    const std::string& text = fields[FirstGrade + n];
    if (text.empty() || text.starts_with(' ')) continue;
    if (Str_TrimTrailing(text).size() <= 2) record.grades[n] = static_cast<std::uint8_t>(GradeNumberFromText(text));
    if (record.grades[n] == 0 && !std::exchange(told, true))
      file.problems.push_back(
          {line, Fmt("An undefined grade '%-2s' was in the import file.  Please fix and import again.", text.c_str())});
  }
}

void post(const TeacherGradeRecord& record, TermType chosen, ScheduleSlot& slot) {
  for (std::size_t n = 0; n < record.grades.size(); ++n) {
    const TermType period = ColumnGradingPeriod(allCourses[slot.course], record.term, SentGradeColumns[n]);
    if (record.grades[n] == 0 || period == Term::None || !TermEndsWithin(chosen, period)) continue;
    gradeIn(slot.first, SentGradeColumns[n]) = record.grades[n];
    slot.first.comment[TermComment] = record.comment;
  }
}

ScheduleSlot* slotOf(SchedGradesByStuRefNum& schedules, const TeacherGradeRecord& record) {
  const auto student = schedules.find(record.stuRefNum);
  if (student == schedules.end() || !IsCourseNumber(record.course)) return nullptr;
  for (ScheduleSlot& slot : student->second.slots)
    if (slot.course == record.course && slot.section == record.section) return &slot;
  return nullptr;
}
}  // namespace

TeacherGradesFile ReadTeacherGradesFile(std::string bytes) {
  std::map<int, std::uint32_t> students;  // by number
  for (const StudentSummaryRecord& student : MemoryList)
    if (IsActiveGradeStudentInBuilding(student) && student.StudentID != 0)
      students.emplace(student.StudentID, student.StuRefNum);

  TeacherGradesFile file;
  TextReader reader(std::move(bytes));
  Fields fields;
  for (int line = 1; reader.row(fields, '\t'); ++line) {
    if (fields == Fields{""}) continue;
    const int number = Num_FromText(fields[StudentId]);
    if (!isWhole(fields))
      file.problems.push_back({line, "There was a problem tokenizing a record from the Pinnacle Teacher Grades file."});
    else if (const auto student = students.find(number); student != students.end())
      ParseTeacherGradeLine(fields, line, student->second, file);
    else
      file.problems.push_back(
          {line, Fmt("An error occurred matching student '%s, %s', ID: %d.", Str_TrimTrailing(fields[LastName]).c_str(),
                     Str_TrimTrailing(fields[FirstName]).c_str(), number)});
  }
  return file;
}

bool PostTeacherGradesFile(TeacherGradesFile& file, TermType term) {
  std::vector<std::int64_t> students;
  for (const TeacherGradeRecord& record : file.records) students.push_back(record.stuRefNum);
  AllOrNothing posting;
  SchedGradesByStuRefNum stored;
  if (!LockScheduleGrades_Students(students, stored)) return false;
  SchedGradesByStuRefNum changed = stored;
  for (const TeacherGradeRecord& record : file.records)
    if (ScheduleSlot* slot = slotOf(changed, record))
      post(record, term, *slot);
    else
      file.problems.push_back(
          {record.line, Fmt("The student is not in section %d of course %d.", record.section, record.course)});
  SqlErrorList errors;
  return SqlSucceededOrTold(SqlUpdateSlots_ScheduleGrades(errors, stored, changed), errors,
                            "Error writing Schedules and Grades record.") &&
         posting.keep();
}
