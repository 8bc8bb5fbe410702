#include "office/reports/exceptions_report.h"

#include <algorithm>

#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "reports/file_layout.h"
#include "reports/table_report.h"
#include "session/district_rules.h"
#include "session/session.h"
#include "session/student_index.h"
#include "students/runs/student_run.h"
#include "students/student_values.h"

namespace {
constexpr int anyKind = 6;

struct Exception {
  const StudentSummaryRecord* student;
  const char* text;
};

std::optional<int> ExceptionsOptionsDialog() {
  constexpr ItemId kinds = 2401;
  const DlgScope dialog(137);
  Radio_Check(kinds, anyKind);
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return {};
    if (hit == OK) return Radio_Get(kinds, anyKind);
  }
}

std::vector<Exception> exceptionsOf(const StudentRun& run, int chosen) {
  std::vector<Exception> found;
  std::vector<RunStudent> students = run.students(Who::Building);
  std::ranges::sort(students, CompareStudents_Name, &RunStudent::slot);
  for (const RunStudent& student : students) {
    const StudentSummaryRecord& summary = *student.summary;
    const std::pair<bool, const char*> kinds[] = {
        {!summary.IsMember, "Inactive"},
        {!summary.IsRanked, "Not to be ranked"},
        {summary.IsLeftOutOfStateReports,
         StateSelector == Minnesota ? "Not included in MARSS" : "Not included in State Rpt"},
        {summary.IsLeftOutOfAttendance, "Not included in Attendance"},
        {student.general->IsNotInHonorRoll, "Not included in Honor Roll"}};
    for (int kind = 1; const auto& [applies, text] : kinds)
      if ((kind++ == chosen || chosen == anyKind) && applies) found.push_back({&summary, text});
  }
  return found;
}

std::vector<ListColumn<Exception>> columnsWith(const char* numberTitle) {
  return {{numberTitle, 9, Align::Right, [](const Exception& row) { return std::to_string(row.student->StudentID); }},
          {"Name", 32, Align::Left, [](const Exception& row) { return FormatStudentName_LastFirst(*row.student); }},
          {"Grade", 5, Align::Right, [](const Exception& row) { return GradeLevelText(*row.student); }},
          {"Exception", 26, Align::Left, [](const Exception& row) { return row.text; }}};
}

std::string htmlHead() {
  std::string page = R"(<html><head><title>Exceptions</title></head><body bgcolor="white">)"
                     R"(<table border="0" cellpadding="0" cellspacing="2" width="95%"><tr><td width="23%">)";
  Html_Append(page, Fmt("%-30s", DistrictNameText.c_str()));
  page += R"(</td><td width="23%"><div align="left">)";
  Html_Append(page, Fmt("%-25s", BuildingNameText.c_str()));
  page += R"(</div></td><td width="23%"><div align="right">)";
  page += Fmt("%d-%d  %s", CurrentSchoolYear, CurrentSchoolYear + 1, TodayDateText().c_str());
  return page + R"(</div></td><td width="23%"><div align="right">Exceptions Report</div></td></tr></table>)"
                R"(<table border="0" cellpadding="0" cellspacing="2" width="100%"><tr>)"
                R"(<td width="3%"><div align="Left">ID#</div></td><td width="23%">Name</div></td>)"
                R"(<td width="10%"><div align="Left">Grade</div></td>)"
                R"(<td width="10%"><div align="Left">Exception</div></td></tr></table><p>)"
                "\r";
}

void ExceptionsHtmlOutput(const std::vector<Exception>& rows) {
  constexpr std::array percents{3, 23, 10, 10};  // a new column needs one, and a title in htmlHead
  const auto file = AskOutputFile("Exceptions.html", "Save HTML file as:");
  if (!file) return;
  const auto columns = columnsWith("");
  std::string page = htmlHead() + R"(<table border="0" cellpadding="0" cellspacing="2" width="100%">)";
  for (const Exception& row : rows) {
    page += "<tr>";
    for (std::size_t n = 0; n < columns.size(); ++n) {
      page += Fmt(R"(<td width="%d%%"><div align="Left">)", percents[n]);
      Html_Append(page, columns[n].text(row));
      page += "</div></td>";
    }
    page += '\r';
  }
  WriteOutputFile(*file, page + "</tr></table>", "I/O Error.  Error creating HTML file.");
}
}  // namespace

void ExceptionsCommand() {
  const auto kind = ExceptionsOptionsDialog();
  const auto run = kind && MemList_Follow() ? StudentRun::load(Rows::General) : std::nullopt;
  if (!run) return;
  const std::vector<Exception> rows = exceptionsOf(*run, *kind);
  if (rows.empty()) return WarningBox("No students with the selected exceptions.");

  auto columns = columnsWith("ID#");
  if (District_ExceptionsShowResidents())
    columns.push_back(
        {"Resident", 8, Align::Left, [](const Exception& row) { return std::to_string(row.student->ResidentStatus); }});
  const auto textFile = [&] {
    WriteTextFile(columnsWith("Stu ID#"), rows, "Exceptions Text", "\r", IoErrorCreatingTextFile);
  };
  TableReport<Exception> report(
      columns, {.name = "Exceptions", .textFile = textFile, .htmlFile = [&] { ExceptionsHtmlOutput(rows); }});
  report.add(rows);
  report.preview();
}
