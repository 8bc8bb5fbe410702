#include "state/minnesota/course_codes/course_codes.h"

#include <algorithm>
#include <bit>

#include "platform/alerts.h"
#include "platform/files.h"
#include "session/admin_info.h"
#include "session/course_table.h"
#include "session/settings_folder.h"
#include "sql/ensure.h"
#include "sql/queries.h"
#include "state/minnesota/course_codes/state_code_lists.h"

namespace {
constexpr int highestCode = 999'999, highestCourse = 99;

std::vector<int> codesOf(std::string_view list) {
  std::vector<int> codes;
  for (const std::string& run : Str_Split(list, ' ')) {
    const std::vector<std::string> ends = Str_Split(run, '-');
    for (int code = Num_FromText(ends.front()); code <= Num_FromText(ends.back()); ++code) codes.push_back(code);
  }
  return codes;
}

// Reads lines of one or two codes, each with its text. Skips a first line of headings.
std::vector<std::vector<std::string>> readDistrictsFile(const char* name, std::initializer_list<int> highestCodes) {
  std::string bytes;
  const OSErrorCode error = File_ReadText(DistrictSettingsFolder() / name, bytes);
  if (error != noErr && error != notFound) WarningBox(Fmt("%s can't be read, and is not used.", name));
  std::vector<std::vector<std::string>> rows;
  TextReader reader(error == noErr ? bytes : "");
  std::vector<std::string> fields;
  for (int line = 1; reader.row(fields, ','); ++line) {
    for (std::string& field : fields) field = Str_Trim(field);
    if ((line == 1 && !Str_IsDigits(fields[0])) || std::ranges::all_of(fields, &std::string::empty)) continue;
    bool isSound = fields.size() == 2 * highestCodes.size();
    for (std::size_t column = 0; const int highest : highestCodes) {
      isSound = isSound && Str_IsDigits(fields[column]) && Num_FromText(fields[column]) <= highest;
      column += 2;
    }
    if (!isSound) {
      WarningBox(Fmt("%s is not used: line %d must have %s, with commas between them.", name, line,
                     highestCodes.size() == 1 ? "a code and its description"
                                              : "a program code, its name, a course code and its description"));
      return {};
    }
    rows.push_back(fields);
  }
  return rows;
}

template <class Code>
std::string textOf(const std::map<Code, std::string>& texts, Code code) {
  const auto found = texts.find(code);
  return found == texts.end() ? CodeNotDefinedText : found->second;
}

template <class Codes>
bool readCodes(TableName& table, Rc (*fetch)(SqlErrorList&, Codes&), Codes& codes, const char* failure) {
  SqlErrorList errors;
  bool exists = false;
  const std::string own = CodesOfBuilding(table);
  Rc rc = SqlFindTable(errors, own, exists);
  if (SqlSucceeded(rc)) {
    const TableName::Switch there(table, exists ? own : table.text());
    rc = fetch(errors, codes);
  }
  return SqlSucceededOrTold(rc, errors, failure);
}
}  // namespace

std::string CodesOfBuilding(const TableName& codes) {
  return MakeYearBuildingTableName(codes.base(), CurrentSchoolYear, LoggedInBuilding());
}

bool MakeCodesOfBuilding(const TableName& codes) {
  const std::string own = CodesOfBuilding(codes);
  SqlErrorList errors;
  bool exists = false;
  if (SqlSucceeded(SqlFindTable(errors, own, exists)) &&
      (exists || SqlSucceeded(SqlExecDefault(errors, "CREATE TABLE " + SqlName(own) +
                                                         " (PRIMARY KEY(CourseNum)) ENGINE=InnoDB SELECT * FROM " +
                                                         SqlName(codes)))))
    return true;
  if (TableExists(own)) return true;  // another user was faster
  DisplaySqlError("", errors);
  return false;
}

bool ReadStarCodes(StarCodeTable& codes) {
  return readCodes(names::StarCodes, SqlFetchAll_StarCodes, codes, "Error reading the assignment codes.");
}
bool ReadPerkinsCodes(PerkinsCodeTable& codes) {
  return readCodes(names::PerkinsCodes, SqlFetchAll_PerkinsCodes, codes, "Error reading the Perkins codes.");
}

int SectionMeetingDays(int course, int section) {
  return std::popcount(GetSectionDaysMet(course, section) & ((1u << std::clamp<int>(CycleDayCount, 0, 16)) - 1));
}

CourseCodeTexts::CourseCodeTexts()
    : assignments_{{0, NoCodeText},
                   {110, "DIRECTOR, SECONDARY LOCAL VOC PROGRAM"},
                   {61000, "HQ-ESL, TEACHING ENGLISH"},
                   {62000, "NOT HQ-ESL, TEACHING ENGLISH"},
                   {195000, "HQ-EBD, TEACHING ENGLISH"},
                   {196119, "NOT HQ-MOD SEV MENTAL IMP, TEACHING ARTS"},
                   {899999, "RESERVE TEACHER"},
                   {990900, "DEAN OF STUDENTS"}},
      programs_{{0, NoCodeText},
                {23, "Other/Transition-Disabled"},
                {110, "District Career & Technical Education Ad"},
                {10001, "Agricultural Exploration"},
                {19095, "Teacher-Coordinator, Agricultural Youth A"},
                {19901, "Agricultural Combined Program"},
                {90101, "Family and Consumer Science"},
                {300700, "Transportation Careers"}},
      courses_{{0, ""},
               {MakePerkinsCode(23, 1), "Seminar Class"},
               {MakePerkinsCode(23, 2), "Work Experience"},
               {MakePerkinsCode(110, 1), "Administrative"},
               {MakePerkinsCode(19095, 86), "SAE - Supervised Agricultural Experience"},
               {MakePerkinsCode(90101, 61), "Consumer Housing/Home Management I"},
               {MakePerkinsCode(300700, 0), "Academic"}} {
  for (const int code : codesOf(star::AssignmentCodes)) assignments_.try_emplace(code);
  for (const perkins::Program& program : perkins::Programs) {
    const int code = Num_FromText(program.code);
    programs_.try_emplace(code);
    for (const int course : codesOf(program.courses)) courses_.try_emplace(MakePerkinsCode(code, course));
  }
  for (const auto& row : readDistrictsFile("StarCodes.csv", {highestCode})) assignments_[Num_FromText(row[0])] = row[1];
  for (const auto& row : readDistrictsFile("PerkinsCodes.csv", {highestCode, highestCourse})) {
    programs_[Num_FromText(row[0])] = row[1];
    courses_[MakePerkinsCode(Num_FromText(row[0]), Num_FromText(row[2]))] = row[3];
  }
}

std::string CourseCodeTexts::LookUpStarAssignDescription(int code) const { return textOf(assignments_, code); }

std::string CourseCodeTexts::LookUpPerkinsProgramName(std::uint32_t packed) const {
  return textOf(programs_, PerkinsProgramCode(packed));
}

std::string CourseCodeTexts::LookUpPerkinsCourseDescription(std::uint32_t packed) const {
  return textOf(courses_, packed);
}

int LowestPerkinsGrade(int program) {
  static const std::vector<int> fromGrade8 = codesOf(perkins::ReportedFromGrade8),
                                fromGrade10 = codesOf(perkins::ReportedFromGrade10);
  constexpr int noGrade = 13;
  return std::ranges::count(fromGrade8, program) ? 8 : std::ranges::count(fromGrade10, program) ? 10 : noGrade;
}
