#include "students/student_printout.h"

#include <algorithm>
#include <array>
#include <string>

#include "grades/gpa/gpa.h"
#include "grades/vocabulary/grade_values.h"
#include "platform/fields.h"
#include "platform/print.h"
#include "reports/file_layout.h"
#include "session/codes/student_codes.h"
#include "session/course_table.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "staff/teachers_rooms.h"
#include "students/student_records.h"
#include "students/student_run.h"
#include "students/student_sheet.h"
#include "students/student_values.h"

namespace {
struct Options {
  int data = 1, who = 1;
  bool operator==(const Options&) const = default;
};
constexpr int AllStudents = 2;

bool askOptions(Options& options) {
  const DlgScope dialog(216);
  Fields<Options> fields({Field_Radio(2401, 3, &Options::data), Field_Radio(2404, 2, &Options::who)});
  fields.Show(options);
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (fields.Accept(hit, options) && (hit == OK || hit == Cancel)) return hit == OK;
  }
}

// What is printed, after the user's rights.
struct Parts {
  bool general, schedules, grades, midterms;
  bool any() const { return general || schedules || grades; }
};

Parts partsOf(StudentData data, bool midterms) {
  const bool courses = data != StudentData::General;
  return {.general = data != StudentData::Schedule && MayRead(Right::StudentGeneralData),
          .schedules = courses && MayRead(Right::Schedules),
          .grades = courses && MayRead(Right::Grades),
          .midterms = midterms};
}

// Reading

std::optional<StudentSheet> readOne(int recordNumber, const Parts& parts) {
  StudentSheet sheet{.student = MemoryList[static_cast<std::size_t>(recordNumber)]};
  SqlErrorList e;
  SqlContacts contacts(e);
  if (parts.general) {
    if (!ReadStudentRecord_GeneralData(recordNumber, sheet.general)) return {};
    sheet.person = contacts.student(sheet.student.StuRefNum);
    sheet.contacts = contactsOf(contacts, sheet.student.StuRefNum);
  }
  if ((parts.schedules || parts.grades) &&
      ReadStudentRecord_ScheduleGrades(recordNumber, false, sheet.schedule) == Access::Failed)
    return {};
  return sheet;
}

std::vector<StudentSheet> readAll(const Parts& parts) {
  const unsigned rows =
      (parts.general ? Rows::General | Rows::Contacts : 0u) | (parts.schedules || parts.grades ? Rows::Schedules : 0u);
  std::vector<StudentSheet> sheets;
  const auto run = StudentRun::load(rows);
  if (!run) return sheets;
  std::vector<int> students;
  for (int n = 1; n < static_cast<int>(MemoryList.size()); ++n)
    if (IsActiveStudentInBuilding(MemoryList[static_cast<std::size_t>(n)])) students.push_back(n);
  std::ranges::sort(students, CompareStudents_Name);
  for (const int n : students) {
    const RunStudent s = run->at(n);
    sheets.push_back({*s.s, *s.g, *s.c, *s.grades, {}});
    if (parts.general) sheets.back().contacts = contactsOf(run->contacts(), s.s->StuRefNum);
  }
  return sheets;
}

// Paper

constexpr double RowHeight = 1.33;  // lines

void nextRow(double rows = 1) { PrintJob.lineY += static_cast<int>(rows * RowHeight * PrintJob.lineHeight); }

void boldText(int x, std::string_view text) {
  Text_SetFace(Bold);
  ReportText_At(x, Align::Left, text);
  Text_SetFace(Plain);
}

struct Pair {
  int labelEnd, value;
};
Pair pairAt(int n) {  // of a label and its value, side by side, from 1
  const int c = PrintJob.charWidth, width = PrintJob.pageWidth, third = (width - PrintJob.leftMargin) / 3;
  const std::array<Pair, 4> pairs{{{15 * c, 16 * c},
                                   {third + 5 * c, third + 6 * c},
                                   {2 * third, 2 * third + c},
                                   {width - (width - 2 * third) / 2, width - (width - 2 * third) / 2 + c}}};
  return pairs[static_cast<std::size_t>(n - 1)];
}

void drawPair(int n, std::string_view label, std::string_view value) {
  const Pair at = pairAt(n);
  ReportText_At(at.labelEnd, Align::Right, label);
  boldText(at.value, value);
}

void drawTitle(std::string_view title) {
  boldText(PrintJob.textLeft, title);
  ReportText_At(PrintJob.pageWidth, Align::Right, "Date printed : " + TodayDateText());
  nextRow(2);
}

void drawGeneral(const StudentSheet& sheet) {
  drawTitle("Student General Data:");
  int row = 1;
  std::vector<SheetValue> values = SheetValues();
  std::ranges::stable_sort(values, {}, &SheetValue::row);
  for (const SheetValue& v : values) {
    if (!*v.label) continue;
    nextRow(v.row - row);
    row = v.row;
    drawPair(v.pair, v.label, v.text(sheet));
  }
  nextRow();
  const Pair comment = pairAt(1);
  ReportText_At(comment.labelEnd, Align::Right, "Comment - ");
  Text_SetFace(Bold);
  for (const std::string& line : Text_WrapToWidth(PrintJob.pageWidth - comment.value, sheet.person.Comments)) {
    ReportText_At(comment.value, Align::Left, line);
    PrintJob.lineY += PrintJob.lineHeight;
  }
  Text_SetFace(Plain);
}

void drawContact(const FoundContact& found) {
  constexpr int linesOfBlock = 7;
  ReportPage_Need(linesOfBlock);
  const auto& [slot, link, c] = found;
  const auto yesNo = [](bool yes) { return yes ? "Y" : "N"; };
  const std::string kind = ContactType().label(link.RecordType);
  const struct {
    const char* label;
    std::string value;
    const char* rightLabel;
    std::string rightValue;
  } lines[] = {{"Name - ", FormatContactName(c), "Phone 1 - ", ContactPhoneText(c.Phones[0])},
               {"Type - ", link.Description.empty() ? kind : kind + " - " + link.Description.str(), "Phone 2 - ",
                ContactPhoneText(c.Phones[1])},
               {"Address - ", c.Address.str(), "Phone 3 - ", ContactPhoneText(c.Phones[2])},
               {"", FormatCityStateZip(c), "Phone 4 - ", ContactPhoneText(c.Phones[3])},
               {"Email - ", c.Email.str(), "In Reports - ", yesNo(link.IsIncludeInReports)},
               {"Password - ", PasswordText(c.SupervisorPassword), "In Mailings - ", yesNo(link.IsIncludeInMailings)}};
  for (const auto& line : lines) {
    drawPair(1, line.label, line.value);
    drawPair(3, line.rightLabel, line.rightValue);
    PrintJob.lineY += PrintJob.lineHeight;
  }
  PrintJob.lineY += PrintJob.lineHeight;
}

void drawContacts(const StudentSheet& sheet) {
  nextRow();
  boldText(PrintJob.textLeft, "Contacts");
  nextRow();
  for (const FoundContact& contact : sheet.contacts) drawContact(contact);
}

// Schedule and grades

struct GradeTitle {
  const char* title;
  TermType term;  // 0: an exam
};
constexpr GradeTitle gradeTitles[] = {{"Q1", Term::Qtr1}, {"Q2", Term::Qtr2}, {"S1", Term::Sem1}, {"Q3", Term::Qtr3},
                                      {"Q4", Term::Qtr4}, {"S2", Term::Sem2}, {"Ex", 0},          {"H1", Term::Hex1},
                                      {"H2", Term::Hex2}, {"T1", Term::Tri1}, {"H3", Term::Hex3}, {"H4", Term::Hex4},
                                      {"T2", Term::Tri2}, {"H5", Term::Hex5}, {"H6", Term::Hex6}, {"T3", Term::Tri3},
                                      {"YR", Term::Year}};
constexpr int exams = 18;  // headings from here on

int gradeX(int n) { return PrintJob.charWidth * (33 + 4 * n); }  // the n-th grade column, from 0

void drawScheduleHeader(const StudentSheet& sheet, const Parts& parts) {
  drawTitle("Student Schedule Data:");
  if (parts.midterms) ReportText_At(PrintJob.textLeft, Align::Left, "Midterm Grades"), nextRow();
  drawPair(1, "Name - ", FormatStudentName_Full(sheet.student));
  drawPair(3, "Student # - ", std::to_string(sheet.student.StudentID));
  drawPair(4, "Grade - ", GradeCodeText(sheet.student.Grade));
  nextRow(2);
  const int c = PrintJob.charWidth;
  Text_SetFace(Bold);
  for (const auto& [x, title] : {std::pair{2 * c, "Tr"}, {5 * c, "Per"}, {9 * c, "Crs"}, {13 * c, "Name"}})
    ReportText_At(x, Align::Left, title);
  if (parts.grades) {
    for (int n = 0; const GradeTitle& title : gradeTitles) ReportText_At(gradeX(n++), Align::Left, title.title);
    ReportText_At(gradeX(static_cast<int>(std::size(gradeTitles))), Align::Left, "CM");
  }
  Text_SetFace(Plain);
  PrintJob.lineY += PrintJob.lineHeight;
}

void drawGrades(const ScheduleSlot& slot, TermType term, const GradeSet& grades) {
  for (const HeadedColumn& column : GradeColumnsForTermType(term, allCourses[static_cast<std::size_t>(slot.course)])) {
    const TermType heading = column.heading >= exams ? TermType{0} : static_cast<TermType>(column.heading);
    const auto title = std::ranges::find(gradeTitles, heading, &GradeTitle::term);
    if (const int grade = gradeIn(grades, column.column); grade && title != std::end(gradeTitles))
      ReportText_At(gradeX(static_cast<int>(title - std::begin(gradeTitles))), Align::Left, GradeValueOf(grade).Name);
  }
  const auto comment = std::find_if(grades.comment.rbegin(), grades.comment.rend(), [](int c) { return c != 0; });
  if (comment != grades.comment.rend())
    ReportText_At(gradeX(static_cast<int>(std::size(gradeTitles))), Align::Left, std::to_string(*comment));
}

void drawCourses(const StudentSheet& sheet, const Parts& parts) {
  struct Line : ScheduleLine {
    const ScheduleSlot* slot;
  };
  std::vector<Line> lines;
  for (const ScheduleSlot& slot : sheet.schedule.slots) {
    if (slot.course <= 0 || slot.course >= CourseCount) continue;
    const auto section = static_cast<std::int16_t>(slot.section);
    lines.push_back({{.Term = GetSectionTermCode(slot.course, section),
                      .Course = slot.course,
                      .Period = static_cast<std::int16_t>(GetSectionPeriod(slot.course, section).value_or(0)),
                      .Section = section},
                     &slot});
  }
  std::ranges::stable_sort(lines, ScheduleLineBefore);
  const int c = PrintJob.charWidth;
  for (const Line& line : lines) {
    ReportPage_Need(1);
    if (parts.schedules) {
      ReportText_At(2 * c, Align::Left, TermShortNamesLower[static_cast<std::size_t>(line.Term)]);
      ReportText_At(5 * c, Align::Left, FormatSectionPeriod(line.Course, line.Section));
    }
    ReportText_At(12 * c, Align::Right, std::to_string(line.Course));
    ReportText_At(13 * c, Align::Left,
                  CourseNameFirstPart(allCourses[static_cast<std::size_t>(line.Course)].CourseName));
    if (parts.grades) drawGrades(*line.slot, line.Term, parts.midterms ? line.slot->midterm : line.slot->first);
    PrintJob.lineY += PrintJob.lineHeight;
  }
}

void drawTotals(const StudentSheet& sheet) {
  constexpr int linesOfTable = 5;
  ReportPage_Need(linesOfTable);
  const int grade = sheet.student.Grade;
  const StuSchedGradesRec& s = sheet.schedule;
  const Gpa year = gpa(s, Counting::ThroughTerm, {.asOf = Term::Year, .gradeLevel = grade});
  const Gpa total = gpa(s, Counting::ThroughTerm, {.asOf = Term::Year, .gradeLevel = grade, .carriedIn = true});
  const double earned = credits(s, Term::Year, grade);
  struct Row {
    const char* title;
    double earned, attempted, points, gpa;
  };
  const Row rows[] = {
      {"Previous:", s.earned, s.attempted, s.gradePoints, s.attempted > 0 ? s.gradePoints / s.attempted : 0},
      {"This Yr:", earned - s.earned, year.attempted, year.points, year.gpa},
      {"Total:", earned, total.attempted, total.points, total.gpa}};
  const int width = (PrintJob.pageWidth - PrintJob.leftMargin) / 5;
  const auto x = [&](int column) { return PrintJob.leftMargin + width * column; };
  PrintJob.lineY += PrintJob.lineHeight;
  for (int column = 2; const char* title : {"Credits Earned", "Credits Attempted", "Grade Points", "Cum GPA"})
    ReportText_At(x(column++), Align::Right, title);
  PrintJob.lineY += PrintJob.lineHeight;
  for (const Row& row : rows) {
    ReportText_At(x(1) - 7 * PrintJob.charWidth, Align::Left, row.title);
    for (int column = 2; const double value : {row.earned, row.attempted, row.points})
      ReportText_At(x(column++), Align::Right, Fmt("%0.3f", value));
    ReportText_At(x(5), Align::Right, row.attempted > 0 ? Fmt("%0.3f", row.gpa) : "-----");
    PrintJob.lineY += PrintJob.lineHeight;
  }
}

void drawSheets(const std::vector<StudentSheet>& sheets, const Parts& parts) {
  for (const StudentSheet& sheet : sheets) {
    if (&sheet != &sheets.front()) ReportLine_Next();
    if (parts.general) drawGeneral(sheet), drawContacts(sheet);
    if (!parts.schedules && !parts.grades) continue;
    if (parts.general) ReportLine_Next();
    drawScheduleHeader(sheet, parts);
    drawCourses(sheet, parts);
    if (parts.grades) drawTotals(sheet);
  }
}

void writeFile(const std::vector<StudentSheet>& sheets) {
  const auto file = AskOutputFile("Student Data", "Save Text file as:");
  if (!file) return;
  FileWriter writer(Join::TabAfterEach, "\r");
  writer.add(SheetHeadings());
  for (const StudentSheet& sheet : sheets) writer.add(SheetColumns(sheet));
  writer.save(*file);
}
}  // namespace

void GeneralData_PrintStudent(int recordNumber, StudentData proposed, bool midterms) {
  Options options{.data = static_cast<int>(proposed)};
  if (!askOptions(options)) return;
  const Parts parts = partsOf(static_cast<StudentData>(options.data), midterms);
  if (!parts.any()) return WarningBox("You may not see these data.");
  if (!LoadAllTeachersAndRooms() || ((parts.schedules || parts.grades) && (!ReadGradeNames() || !LoadCourseData())))
    return;
  std::vector<StudentSheet> sheets;
  if (options.who == AllStudents)
    sheets = readAll(parts);
  else if (auto sheet = readOne(recordNumber, parts))
    sheets.push_back(std::move(*sheet));
  if (sheets.empty()) return;
  const auto page = [&] { drawSheets(sheets, parts); };
  if (PrintJob_Preview(page, {.textFile = parts.general}) == Printed::TextFile) writeFile(sheets);
}
