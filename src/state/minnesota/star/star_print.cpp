#include "state/minnesota/star/star_print.h"

#include "platform/alerts.h"
#include "reports/table_report.h"
#include "session/course_table.h"
#include "sql/ensure.h"
#include "staff/assignment_courses.h"

namespace star {
namespace {
using enum Align;
const ReportDescription description{.name = "Print STAR Data"};

std::string fullName(const StaffPerson& person) { return nameOf(person) + " " + person.StaffMiddleName.str(); }
std::string raceCode(const StaffPerson& person) { return {StaffRaceCode(person)}; }
std::string teacherNumber(const LicensedStaffRec& person) {
  return person.QELTeacher ? std::to_string(person.QELTeacherNum) : "";
}

template <class Row>
ListColumn<Row> column(const char* title, auto member) {
  if constexpr (std::integral<std::remove_cvref_t<decltype(std::declval<Row>().*member)>>)
    return {title, 3, Right, [=](const Row& row) { return std::to_string(row.*member); }};
  else
    return {title, 3, Center, [=](const Row& row) { return (row.*member).str(); }};
}

Report licensedPages(const Staff& staff) {
  using Row = LicensedPerson;
  TableReport<Row> report({{"#", 2, Right, teacherNumber},
                           {"Staff Name", 26, Left, fullName},
                           column<Row>("Folder #", &Row::FileFolderNum),
                           column<Row>("Gnd", &Row::Gender),
                           column<Row>("Birth date", &Row::Birthdate),
                           {"Eth", 3, Center, raceCode},
                           column<Row>("NLS", &Row::NewLicStaffNum),
                           column<Row>("I/T", &Row::InacTerminateNum),
                           column<Row>("Salary", &Row::BaseSalaryNum),
                           column<Row>("Edu", &Row::HighEducLvlNum),
                           column<Row>("Dys", &Row::WeeksWorkedNum),
                           column<Row>("Sup", &Row::YrsSuperNum),
                           column<Row>("Pri", &Row::YrsPrincNum),
                           column<Row>("Tch", &Row::YrsClassTeacherNum),
                           column<Row>("Oth", &Row::YrsOtherNum),
                           column<Row>("Out", &Row::OutOfDistAssg),
                           column<Row>("F/P", &Row::FullOrPartTime)},
                          description);
  report.newPage();
  report.add(staff.licensed);
  return report;
}

struct AssignmentRow : StaffAssignmentRec {
  int number = 0;
  std::string course = {};
};

std::string sourceCourse(const AssignmentRow& row) {
  if (!IsCourseNumber(row.FromCourseNum)) return "";
  const std::string course = row.course.empty() ? Fmt("Course %d", row.FromCourseNum) : row.course;
  return Fmt("   (%s  Per %d)", course.c_str(), row.FromPeriodNum);
}

Report assignmentPages(const Staff& staff) {
  using Row = AssignmentRow;
  const auto nothing = [](const Row&) { return ""; };
  TableReport<Row> report({{"#", 2, Right, nothing},
                           {"Staff Name", 28, Left, sourceCourse, "", LongText::Wrap},
                           {"Folder #", 7, Right, nothing},
                           column<Row>("#", &Row::number),
                           column<Row>("Dist", &Row::DistOfServNum),
                           column<Row>("Type", &Row::DistOfServType),
                           column<Row>("Sch", &Row::SchoolNumber),
                           column<Row>("Assign Code", &Row::AssignCode),
                           column<Row>("Grade", &Row::GradeLevel),
                           column<Row>("Mode", &Row::TeachingMode),
                           column<Row>("P/Wk", &Row::PeriodsPerWeek),
                           column<Row>("Per Len", &Row::PeriodLength),
                           column<Row>("#Pupils", &Row::NumberOfPupils)},
                          description);
  report.newPage();
  AssignmentCourses courses;
  for (const LicensedPerson& person : staff.licensed) {
    report.together([&] {
      report.addCells({{teacherNumber(person)}, {fullName(person)}, {std::to_string(person.FileFolderNum)}});
      for (int number = 0; const StaffAssignmentRec& assignment : person.assignments)
        report.add(Row{assignment, ++number, courses.nameOf(assignment)});
    });
  }
  return report;
}

Report nonlicensedPages(const Staff& staff) {
  using Row = NonlicensedStaffRec;
  TableReport<Row> report({{"Staff Name", 30, Left, fullName},
                           column<Row>("Dist", &Row::DistOfContrNum),
                           column<Row>("Type", &Row::DistContrTypNum),
                           column<Row>("Sch", &Row::SchlOfAssignNum),
                           column<Row>("Gnd", &Row::Gender),
                           column<Row>("Birth date", &Row::Birthdate),
                           {"Eth", 3, Center, raceCode},
                           column<Row>("NNS", &Row::NewNonLicStaffNum),
                           column<Row>("Class", &Row::EmployClassNum),
                           column<Row>("Hr/Wk", &Row::HrsPerWkNum),
                           column<Row>("F/P", &Row::FullOrPartTime)},
                          description);
  report.newPage();
  report.add(staff.nonlicensed);
  return report;
}

bool StarPrintTablesExist(Parts parts) {
  const std::pair<bool, const TableName&> tables[] = {{parts.licensed, names::Staff_Licensed},
                                                      {parts.assignments, names::Staff_Assignments},
                                                      {parts.nonlicensed, names::Staff_Nonlicensed}};
  for (const auto& [isChosen, table] : tables) {
    if (!isChosen || TableExists(table.text())) continue;
    WarningBox(Fmt("The database lacks a table for this print.\n\nTable: %s", table.text().c_str()));
    return false;
  }
  return true;
}
}  // namespace

void RunPrintStarData(Parts parts) {
  if ((parts.assignments && !LoadCourseData()) || !StarPrintTablesExist(parts)) return;
  const auto staff = LoadStarStaff(parts, Order::ByName);
  if (!staff) return;
  std::vector<Report> sections;
  if (parts.licensed && !staff->licensed.empty()) sections.push_back(licensedPages(*staff));
  if (parts.assignments && !staff->licensed.empty()) sections.push_back(assignmentPages(*staff));
  if (!staff->nonlicensed.empty()) sections.push_back(nonlicensedPages(*staff));
  if (sections.empty()) sections.emplace_back(description).line("There is no data to print.");
  for (Report& further : std::span(sections).subspan(1)) sections[0].append(std::move(further));
  sections[0].preview();
}
}  // namespace star
