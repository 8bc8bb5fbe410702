#include "testscores/import/student_match.h"

#include <algorithm>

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
  lastFittedSeveral = false;
  const std::string id = criteria_.matchStudentID ? idOf(record) : "";
  if ((criteria_.matchStudentID && id.empty()) || (criteria_.matchLastName && record.lastName.empty())) return nullptr;
  const auto found = byKey_.find(keyOf(record.lastName, id));
  if (found == byKey_.end()) return nullptr;
  const auto fits = [&](const StudentSummaryRecord* student) { return fitsOtherwise(*student, record); };
  lastFittedSeveral = std::ranges::count_if(found->second, fits) > 1;
  const auto first = std::ranges::find_if(found->second, fits);
  return first == found->second.end() ? nullptr : *first;
}

std::string StudentMatch::keyOf(std::string_view lastName, std::string_view id) const {
  return Str_UpperCopy(criteria_.matchLastName ? lastName : "") + '\n' +
         std::string(criteria_.matchStudentID ? id : "");
}

bool StudentMatch::fitsOtherwise(const StudentSummaryRecord& student, const ResultRecord& record) const {
  const std::size_t letters = criteria_.type == TestImportType::Dibels ? std::string_view::npos : 4;
  if (criteria_.matchFirstName && Str_CompareNoCase(student.FirstName, record.firstName, letters) != 0) return false;
  return !criteria_.matchBirthDate || hasBirthDate(student, record, EntryOf(criteria_.type).birthDate);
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
