#include "testscores/import/student_match.h"

#include <algorithm>

#include "platform/plain_letters.h"
#include "session/session.h"
#include "session/student_index.h"

namespace testscores {
namespace {
bool hasBirthDate(const StudentSummaryRecord& student, const ResultRecord& record, BirthDateInFile form) {
  if (form == BirthDateInFile::None) return true;
  const int year = form == BirthDateInFile::ShortYear ? student.BirthYear % 100 : student.BirthYear;
  return student.BirthMonth != 0 && Num_FromText(record.birthMonth) == student.BirthMonth &&
         Num_FromText(record.birthYear) == year &&
         (form == BirthDateInFile::MonthAndYear || Num_FromText(record.birthDay) == student.BirthDate);
}

int schoolYearOf(Seconds1904 date) {
  constexpr int july = 7;
  const DateTimeFields day = Date_SecondsToRecord(date);
  return day.month < july ? day.year - 1 : day.year;
}

std::string numberText(int number) { return number == 0 ? "" : std::to_string(number); }
}  // namespace

StudentMatch::StudentMatch(const TestImportContext& context) : criteria_(context) {
  if (context.type == TestImportType::MnDsr) {
    criteria_.matchFirstName = criteria_.matchLastName = false;
    criteria_.matchStudentID = true;
  }
  for (const StudentSummaryRecord& student : MemoryList)
    if (IsActiveGradeStudentInBuilding(student)) byKey_[keyOf(student.LastName, idOf(student))].push_back(&student);
}

const StudentSummaryRecord* StudentMatch::find(const ResultRecord& record) {
  undecided.clear();
  const std::string id = criteria_.matchStudentID ? idOf(record) : "";
  if ((criteria_.matchStudentID && id.empty()) || (criteria_.matchLastName && record.lastName.empty())) return nullptr;
  const auto found = byKey_.find(keyOf(record.lastName, id));
  if (found == byKey_.end()) return nullptr;
  const StudentSummaryRecord* student = among(found->second, record, Str_UpperCopy);
  return student ? student : among(found->second, record, NameLetters);
}

const StudentSummaryRecord* StudentMatch::among(const Students& students, const ResultRecord& record,
                                                Spelling spelled) {
  Students fitting;
  std::ranges::copy_if(students, std::back_inserter(fitting),
                       [&](const StudentSummaryRecord* student) { return fits(*student, record, spelled); });
  Students likely = fitting;
  const bool byBirthDate = criteria_.matchBirthDate && EntryOf(criteria_.type).birthDate != BirthDateInFile::None;
  if (const bool byNameAlone = !criteria_.matchStudentID && !byBirthDate; byNameAlone || likely.size() > 1)
    std::erase_if(likely, [&, most = likely.size() > 1 ? 0 : 1](const StudentSummaryRecord* student) {
      return gradesApart(*student, record) > most;
    });
  if (likely.size() > 1)
    std::erase_if(likely, [&](const StudentSummaryRecord* student) {
      return spelled(student->FirstName) != spelled(record.firstName);
    });
  undecided = likely.size() == 1 ? Students() : std::move(fitting);
  return likely.size() == 1 ? likely[0] : nullptr;
}

std::string StudentMatch::keyOf(std::string_view lastName, std::string_view id) const {
  return NameLetters(criteria_.matchLastName ? lastName : "") + '\n' + std::string(criteria_.matchStudentID ? id : "");
}

bool StudentMatch::fits(const StudentSummaryRecord& student, const ResultRecord& record, Spelling spelled) const {
  const std::size_t letters = criteria_.type == TestImportType::Dibels ? std::string_view::npos : 4;
  if (criteria_.matchBirthDate && !hasBirthDate(student, record, EntryOf(criteria_.type).birthDate)) return false;
  if (criteria_.matchLastName && spelled(student.LastName) != spelled(record.lastName)) return false;
  return !criteria_.matchFirstName ||
         spelled(student.FirstName).substr(0, letters) == spelled(record.firstName).substr(0, letters);
}

// The file has the grade at the time of the test. Students tested in an earlier school year have moved up since. Only
// the SAT's grade is this year's: it is computed from the year of graduation.
int StudentMatch::gradesApart(const StudentSummaryRecord& student, const ResultRecord& record) const {
  using enum TestImportType;
  if (!Str_IsDigits(Str_Trim(record.grade))) return 0;  // no grade to rule the student out
  const bool isOfThisYear = record.date == 0 || criteria_.type == Sat || criteria_.type == SatSubject;
  const int yearsSince = isOfThisYear ? 0 : CurrentSchoolYear - schoolYearOf(record.date);
  return std::abs(student.Grade - Num_FromText(record.grade) - yearsSince);
}

std::string StudentMatch::idOf(const StudentSummaryRecord& student) const {
  if (criteria_.idKind == ImportIDKind::StudentNumber) return numberText(student.StudentID);
  if (criteria_.idKind == ImportIDKind::SocialSecurityNumber) return student.SocialSecurityNumber.str();
  const bool isOwnId = criteria_.idKind == ImportIDKind::IdNumber || StateSelector == Minnesota;
  return (isOwnId ? student.MarssAlternateID : student.GeneralStateID).str();
}

std::string StudentMatch::idOf(const ResultRecord& record) {
  using enum TestImportType;
  constexpr std::size_t minnesotaId = 13, longestId = 14;
  std::string id = record.studentId;
  if (id.find_first_not_of(' ') == id.npos && !id.empty()) return {};
  if (criteria_.type == MnDsr && (id.size() < minnesotaId || id[minnesotaId - 1] == ' ')) return {};
  if (criteria_.idKind == ImportIDKind::StudentNumber) return numberText(Num_FromText(id));
  if (criteria_.idKind != ImportIDKind::SocialSecurityNumber)
    return criteria_.type == Plan ? Str_TrimTrailing(id.substr(0, longestId)) : id.substr(0, longestId);

  const bool ofAct = criteria_.type == Act || criteria_.type == Explore || criteria_.type == Plan;
  if (id.size() == std::size("123-45-6789") - 1) return id.erase(6, 1).erase(3, 1);
  if (id.size() == 9 || (id.size() == 8 && ofAct)) return id;
  if (!ofAct) metUnknownSsnFormat = true;
  return {};
}
}  // namespace testscores
