// Window: the files that ask for students' state numbers (WSN) and keep them up to date, and the import of the numbers.
#include <algorithm>

#include "platform/ask_options.h"
#include "session/codes/countries.h"
#include "session/codes/ell_homeless_codes.h"
#include "session/preferences.h"
#include "session/student_index.h"
#include "state/state_id_import.h"
#include "state/wisconsin/files/wisconsin_file.h"
#include "state/wisconsin/wisconsin_commands.h"
#include "students/contact_kinds.h"
#include "students/records/attendance_record.h"

namespace wisconsin {
namespace {
constexpr Kind studentLoad{"SSL", SequenceNumber::WSN_Loc, "", "04", "Creating Student Load Transaction file..."};
constexpr Kind exitUpdate{"EUT", SequenceNumber::WSN_Loc, "", "04", "Creating Exit / Update file..."};
constexpr unsigned rowsNeeded = Rows::General | Rows::Contacts | Rows::Attendance;

struct Parent {
  std::string type, firstName, lastName;  // all empty unless both names are known
};
struct Row : Student {
  Seconds1904 exitDate;
  std::array<Parent, 2> parents;
};

std::string ReplaceAmpersands_WI(std::string_view name) {
  std::string text;
  for (const char c : name) text += c == '&' ? std::string("and") : std::string(1, c);
  return text;
}

std::array<Parent, 2> parentsOf(const Student& s, ContactSource& contacts) {
  std::array<Parent, 2> parents;
  const std::vector<FoundContact> found = contactsOf(contacts, s.summary->StuRefNum, PrimaryForReports);
  for (std::size_t n = 0; n < std::min(found.size(), parents.size()); ++n)
    if (const ContactRecord& parent = found[n].contact; !parent.FirstName.empty() && !parent.LastName.empty())
      parents[n] = {"O", ReplaceAmpersands_WI(parent.FirstName), ReplaceAmpersands_WI(parent.LastName)};
  return parents;
}

template <auto Member>
std::string nameOf(const Row& s) {
  return Str_TrimTrailing(valueOf(s, Member));
}

std::string birthCountry(const Row& s) {
  if (BirthState_WI().text(s.contacts->BirthState) != "ZZ") return "Unspecified";
  const std::string country = CountryNameOfCode(s.contacts->BirthCountry);
  const bool isSet = country != CountryNameOfCode("US");  // the default for new students
  return isSet ? country : Str_TrimTrailing(s.contacts->Birthplace);
}

using enum Pad;
constexpr FileField<Row> fields[] = {
    {1, 0, Cut, studentLine},
    {2, 0, Cut, textOf<&Summary::GeneralStateID>},
    {3, 35, Cut, nameOf<&Summary::FirstName>},
    {4, 35, Cut, nameOf<&Summary::MiddleName>},
    {5, 35, Cut, nameOf<&Summary::LastName>},
    {6, 35, Cut, nameOf<&Summary::SuffixName>},
    {7, 0, Cut, birthDateOf},
    {8, 0, Cut, sexOf},
    {10, 0, Cut, [](auto&) { return yOrN(false); }},
    {11, 0, Cut, [](auto& s) { return Preferences.WsnOmitLocalId ? "" : num(s.summary->StudentID); }},
    {13, 0, Cut, dateOf<&Personal::EntryDateSchool>},
    {14, 0, Cut, [](auto& s) { return longDate(s.exitDate); }},
    {16, 0, Cut, birthCountry},
    {17, 0, Cut, codeOf<&Personal::BirthState, BirthState_WI>},
    {22, 0, Cut, [](auto& s) { return s.parents[0].type; }},
    {23, 0, Cut, [](auto& s) { return s.parents[0].firstName; }},
    {25, 0, Cut, [](auto& s) { return s.parents[0].lastName; }},
    {26, 0, Cut, [](auto& s) { return s.parents[1].type; }},
    {27, 0, Cut, [](auto& s) { return s.parents[1].firstName; }},
    {29, 0, Cut, [](auto& s) { return s.parents[1].lastName; }},
    {30, 0, Cut, [](auto& s) { return GetStateRaceEthnicityCodeText(*s.contacts); }},
};
constexpr FileLayout<Row> layout{30, fields};
static_assert(sound(layout, Join::Quoted));

// Without an exit date the state would keep a student enrolled.
void exportStudents(const Kind& kind, const StudentRun& run, const std::vector<Student>& students) {
  const auto calendar = SchoolCalendar::load();
  if (!calendar) return;
  StateFile file(kind, reportedStudents(run));
  for (const std::int32_t building : file.buildings()) {
    file.addBuilding(building);
    for (const Student& s : studentsOf(building, students)) {
      const int lastDay = s.summary->IsMember ? 0 : GetLastMembershipDay(*s.attendance).day;
      if (lastDay && !calendar->date(lastDay)) return tellDayWithoutDate(s, lastDay);
      file.lines.add(layout, {s, calendar->date(lastDay), parentsOf(s, run.contacts())});
    }
  }
  file.save();
}

struct Criteria {
  int incomingGrade = 0;  // 13: none
  bool omitsLocalId = Preferences.WsnOmitLocalId != 0;
  bool operator==(const Criteria&) const = default;
};

bool WSNCaptureCriteriaDialog(const Kind& kind, Criteria& criteria) {
  constexpr ItemId explanationItem = 2501, gradeLabelItem = 2502, gradeItem = 2701;
  const DlgScope dialog(395);
  const bool asksGrade = &kind == &studentLoad;
  Win_SetTitle(dialog,
               asksGrade ? "WSN Student Load File Capture Criteria" : "WSN Exit / Update File Capture Criteria");
  for (const ItemId item : {explanationItem, gradeLabelItem, gradeItem}) DlgItem_Show(item, asksGrade);
  const std::vector<std::string> grades = Str_Split("0|1|2|3|4|5|6|7|8|9|10|11|12|None", '|');
  if (!Dlg_AskOptions<Criteria>(
          dialog,
          {Field_Choice(gradeItem, &Criteria::incomingGrade, grades, 0), Field_Not(1001, &Criteria::omitsLocalId)},
          criteria))
    return false;
  Preferences.WsnOmitLocalId = criteria.omitsLocalId;
  return true;
}

int lowestReportedGrade() {
  int lowest = 12;
  for (const Summary& s : MemoryList)
    if (IsActiveGradeStudentInBuilding(s) && !s.IsLeftOutOfStateReports) lowest = std::min<int>(lowest, s.Grade);
  return lowest;
}

// A comma outside quotes ends a field. Two quotes are an empty field; nothing at all between commas is not a field.
std::vector<std::string> fieldsOfLine(const std::string& line) {
  std::vector<std::string> found(1);
  for (bool quoted = false; const char c : line) {
    quoted ^= c == '"';
    if (c == ',' && !quoted)
      found.emplace_back();
    else
      found.back() += c == '\t' ? ' ' : c;
  }
  std::erase(found, "");
  for (std::string& field : found) {
    if (field.starts_with('"')) field.erase(0, 1);
    if (field.ends_with('"')) field.pop_back();
    for (std::size_t at = 0; (at = field.find("\"\"", at)) != field.npos; ++at)
      field.erase(at, 1);  // a doubled quote means one
  }
  return found;
}

std::vector<ImportedId> readIds(const std::vector<std::string>& lines) {
  enum Column : std::size_t { Type, LocalNumber, District = 3, Wsn = 3, FirstName, LastName = 6, Sex = 9, Least = 14 };
  std::vector<ImportedId> rows;
  bool isOurs = false;
  for (const std::string& line : lines) {
    const std::vector<std::string> columns = fieldsOfLine(line);
    if (columns.size() > District && columns[Type] == "01") isOurs = Num_FromText(columns[District]) == DistrictNumber;
    if (columns.size() >= Least && columns[Type] == "03")
      rows.push_back({columns[LastName], columns[FirstName], columns[Sex][0], Str_Trim(columns[LocalNumber]),
                      Str_Trim(columns[Wsn]), [isOurs](const Summary&) { return isOurs; }});
  }
  return rows;
}
}  // namespace
}  // namespace wisconsin

void ExportWSNStudentLoadFile_WI() {
  using namespace wisconsin;
  if (!beginReport()) return;
  Criteria criteria{lowestReportedGrade()};
  const auto run = WSNCaptureCriteriaDialog(studentLoad, criteria) ? loadStudents(rowsNeeded) : std::nullopt;
  if (!run) return;
  std::vector<Student> students = reportedStudents(*run);
  std::erase_if(students, [&](const Student& s) {
    return s.summary->Grade != criteria.incomingGrade && !s.summary->GeneralStateID.empty();
  });
  exportStudents(studentLoad, *run, students);
}

void ExportWSNExitUpdateFile_WI() {
  using namespace wisconsin;
  if (!beginReport()) return;
  const std::vector<int> chosen = askStudents(Wanted::Reported);
  if (Criteria criteria; chosen.empty() || !WSNCaptureCriteriaDialog(exitUpdate, criteria)) return;
  if (const auto run = loadStudents(rowsNeeded)) exportStudents(exitUpdate, *run, studentsAt(*run, chosen));
}

void ImportWSNIDs_WI() { states::importStateIds({wisconsin::readIds}); }
