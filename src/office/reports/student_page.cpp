#include "office/reports/student_page.h"

#include <algorithm>
#include <array>
#include <map>

#include "grades/gpa/gpa.h"
#include "grades/vocabulary/grade_values.h"
#include "platform/print.h"
#include "session/codes/student_codes.h"
#include "session/course_table.h"
#include "session/student_index.h"
#include "students/student_values.h"

namespace {
void nextLine(int lines = 1) { PrintJob.lineY += lines * PrintJob.lineHeight; }
void nextRow(int rows = 1) { PrintJob.lineY += rows * (PrintJob.lineHeight + PrintJob.lineHeight * 33 / 100); }

// Text that is too wide for its space is set smaller, on the same baseline, so that nothing is cut off.
void drawWithin(int left, int right, std::string_view text, Face face) {
  constexpr int body = 10 * PageSetup{}.bodyPoints;
  Text_SetFace(face);
  const int width = Text_PixelWidth(text);
  if (width <= right - left) {
    ReportText_At(left, Align::Left, text);
  } else {
    Text_SetFontSet("Arial", body * (right - left) / width - 1);
    Text_SetFace(face);
    Text_Draw(left, PrintJob.lineY + PrintJob.ascent - Text_GetMetrics().ascent, text);
    Text_SetFontSet("Arial", body);
  }
  Text_SetFace(Plain);
}

struct Pair {
  int place;  // from 1 to 4
  std::string_view label;
  std::string value;
};

int labelEnd(int place) {  // the value begins one character further right
  const int c = PrintJob.charWidth, width = PrintJob.pageWidth, third = (width - PrintJob.leftMargin) / 3;
  return std::array{15 * c, third + 5 * c, 2 * third,
                    width - (width - 2 * third) / 2}[static_cast<std::size_t>(place - 1)];
}

void drawRow(std::vector<Pair> pairs) {
  std::ranges::sort(pairs, std::greater(), &Pair::place);
  for (int right = PrintJob.pageWidth; const Pair& pair : pairs) {  // each value may use the space up to the next label
    const int x = labelEnd(pair.place);
    ReportText_At(x, Align::Right, pair.label);
    drawWithin(x + PrintJob.charWidth, right, pair.value, Bold);
    right = x - Text_PixelWidth(pair.label) - PrintJob.charWidth;
  }
}

void drawHeading(std::string_view text) { drawWithin(labelEnd(1), PrintJob.pageWidth, text, Bold); }

void drawTitle(std::string_view title) {
  drawHeading(title);
  ReportText_At(PrintJob.pageWidth - 7 * PrintJob.charWidth, Align::Right, "Date printed : " + TodayDateText());
}

void GeneralData_PrintNameLine(const StudentSummaryRecord& student) {
  drawRow({{1, "Name - ", FormatStudentName_Full(student)},
           {3, "Student # - ", std::to_string(student.StudentID)},
           {4, "Grade - ", GradeCodeText(student.Grade)}});
  nextLine(2);
}

// True: the lines did not fit, and a new page has begun.
bool breaksPage(int lines) {
  const int page = PrintJob.page;
  ReportPage_Need(lines);
  return PrintJob.page != page;
}

// General data and contacts

void drawComment(std::string_view comment) {
  const int left = labelEnd(1) + PrintJob.charWidth;
  ReportText_At(labelEnd(1), Align::Right, "Comment - ");
  Text_SetFace(Bold);
  std::vector<std::string> lines = Text_WrapToWidth(PrintJob.pageWidth - left, comment);
  if (lines.empty()) lines.emplace_back();
  for (const std::string& line : lines) {
    ReportPage_Need(1);
    drawWithin(left, PrintJob.pageWidth, line, Bold);
    nextLine();
  }
}

void drawGeneral(const StudentSheet& sheet) {
  drawTitle("Student General Data:");
  nextLine(2);
  std::map<int, std::vector<Pair>> rows;
  for (const SheetValue& v : SheetValues())
    if (*v.label) rows[v.row].push_back({v.pair, v.label, v.text(sheet)});
  for (auto& [row, pairs] : rows) {
    drawRow(std::move(pairs));
    nextRow();
  }
  drawComment(sheet.person.Comments);
}

void GeneralData_PrintContactBlock(const FoundContact& found) {
  const auto& [slot, link, c] = found;
  const std::string kind = ContactType().label(link.RecordType);
  const auto line = [](const char* label, std::string value, const char* rightLabel, std::string rightValue) {
    drawRow({{1, label, std::move(value)}, {3, rightLabel, std::move(rightValue)}});
    nextLine();
  };
  line("Name - ", FormatContactName(c), "Phone 1 - ", ContactPhoneText(c.Phones[0]));
  line("Type - ", link.Description.empty() ? kind : kind + " - " + link.Description.str(), "Phone 2 - ",
       ContactPhoneText(c.Phones[1]));
  line("Address - ", c.Address.str(), "Phone 3 - ", ContactPhoneText(c.Phones[2]));
  line("", FormatCityStateZip(c), "Phone 4 - ", ContactPhoneText(c.Phones[3]));
  line("Email - ", c.Email.str(), "In Reports - ", yOrN(link.IsIncludeInReports));
  line("Password - ", PasswordText(c.SupervisorPassword), "In Mailings - ", yOrN(link.IsIncludeInMailings));
  nextLine();
}

// Each further page names the student.
void GeneralData_PrintContacts(const StudentSheet& sheet) {
  constexpr int linesOfBlock = 7;
  const auto heading = [] {
    drawHeading("Contacts");
    nextRow();
  };
  nextLine();
  if (breaksPage(2 + linesOfBlock)) GeneralData_PrintNameLine(sheet.student);
  heading();
  for (const FoundContact& contact : sheet.contacts) {
    if (breaksPage(linesOfBlock)) {
      GeneralData_PrintNameLine(sheet.student);
      heading();
    }
    GeneralData_PrintContactBlock(contact);
  }
  if (sheet.contacts.empty()) nextLine();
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
constexpr int exams = 18;  // exam headings begin here

// In characters: where the first three columns end, and where the others begin.
constexpr int termEnd = 2, periodEnd = 6, courseEnd = 10, nameAt = 12, gradesAt = 29, gradeWidth = 4;
int at(int characters) { return characters * PrintJob.charWidth; }
int commentAt() { return PrintJob.pageWidth - at(6); }

void GeneralData_PrintScheduleHeader(const StudentSheet& sheet, const SheetParts& parts) {
  drawTitle("Student Schedule Data:");
  if (parts.grades && parts.midterms) ReportText_At(PrintJob.pageWidth / 2, Align::Center, "Midterm Grades");
  nextLine(2);
  GeneralData_PrintNameLine(sheet.student);
  Text_SetFace(Bold);
  for (const auto& [end, title] : {std::pair{termEnd, "Tr"}, {periodEnd, "Per"}, {courseEnd, "Crs"}})
    ReportText_At(at(end), Align::Right, title);
  ReportText_At(at(nameAt), Align::Left, "Name");
  if (parts.grades) {
    for (int n = 0; const GradeTitle& title : gradeTitles)
      ReportText_At(at(gradesAt + gradeWidth * n++), Align::Left, title.title);
    ReportText_At(commentAt(), Align::Left, "CM");
  }
  Text_SetFace(Plain);
  nextLine();
}

struct CourseLine : ScheduleLine {
  const ScheduleSlot* slot;
};

std::vector<CourseLine> courseLines(const StuSchedGradesRec& schedule) {
  std::vector<CourseLine> lines;
  for (const ScheduleSlot& slot : schedule.slots) {
    if (!IsCourseNumber(slot.course)) continue;
    const auto section = static_cast<std::int16_t>(slot.section);
    lines.push_back({{.Term = GetSectionTermCode(slot.course, section),
                      .Course = slot.course,
                      .Period = static_cast<std::int16_t>(GetSectionPeriod(slot.course, section).value_or(0)),
                      .Section = section},
                     &slot});
  }
  std::ranges::stable_sort(lines, ScheduleLineBefore);
  return lines;
}

void drawGrades(const NewCoursesStruct& course, TermType term, const GradeSet& grades) {
  for (const HeadedColumn& column : GradeColumnsForTermType(term, course)) {
    const TermType heading = column.heading >= exams ? TermType{0} : static_cast<TermType>(column.heading);
    const auto title = std::ranges::find(gradeTitles, heading, &GradeTitle::term);
    const int left = at(gradesAt + gradeWidth * static_cast<int>(title - std::begin(gradeTitles)));
    if (const int grade = gradeIn(grades, column.column); grade && title != std::end(gradeTitles))
      drawWithin(left, left + at(gradeWidth) - at(1) / 2, GradeValueOf(grade).Name, Plain);
  }
  const auto comment = std::find_if(grades.comment.rbegin(), grades.comment.rend(), [](int c) { return c != 0; });
  if (comment != grades.comment.rend()) ReportText_At(commentAt(), Align::Left, std::to_string(*comment));
}

void drawCourse(const CourseLine& line, const SheetParts& parts) {
  const NewCoursesStruct& course = allCourses[static_cast<std::size_t>(line.Course)];
  if (parts.schedules) {
    const auto& terms = isYearLong(line.Term, course) ? TermShortNamesLower : TermShortNames;
    ReportText_At(0, Align::Left, terms[static_cast<std::size_t>(line.Term)]);
    ReportText_At(at(periodEnd), Align::Right, FormatSectionPeriod(line.Course, line.Section));
  }
  ReportText_At(at(courseEnd), Align::Right, std::to_string(line.Course));
  drawWithin(at(nameAt), at(gradesAt) - at(1) / 2, course.CourseName, Plain);
  if (parts.grades) drawGrades(course, line.Term, parts.midterms ? line.slot->midterm : line.slot->first);
  nextLine();
}

void drawTotals(const StudentSheet& sheet) {
  constexpr TermType yearEnd = Term::Qtr4;  // grades count through a part of the year, and Year is not one
  const int grade = sheet.student.Grade;
  const StuSchedGradesRec& s = sheet.schedule;
  const Gpa year = gpa(s, Counting::ThroughTerm, {.asOf = yearEnd, .gradeLevel = grade});
  const Gpa total = gpa(s, Counting::ThroughTerm, {.asOf = yearEnd, .gradeLevel = grade, .carriedIn = true});
  const double earned = credits(s, yearEnd, grade);
  struct Row {
    const char* title;
    double earned, attempted, points, gpa;
  };
  const Row rows[] = {
      {"Previous:", s.earned, s.attempted, s.gradePoints, s.attempted > 0 ? s.gradePoints / s.attempted : 0},
      {"This Yr:", earned - s.earned, year.attempted, year.points, year.gpa},
      {"Total:", earned, total.attempted, total.points, total.gpa}};
  const int width = (PrintJob.pageWidth - PrintJob.leftMargin) / 5;
  const auto x = [&](int column) { return PrintJob.leftMargin + width * column - at(7); };
  nextLine();
  for (int column = 2; const char* title : {"Credits Earned", "Credits Attempted", "Grade Points", "Cum GPA"})
    ReportText_At(x(column++), Align::Right, title);
  nextLine();
  for (const Row& row : rows) {
    ReportText_At(x(1), Align::Right, row.title);
    for (int column = 2; const double value : {row.earned, row.attempted, row.points})
      ReportText_At(x(column++), Align::Right, Fmt("%0.3f", value));
    ReportText_At(x(5), Align::Right, row.attempted > 0 ? Fmt("%0.3f", row.gpa) : "-----");
    nextLine();
  }
}

// Draws below the general data if everything fits there.
void drawSchedule(const StudentSheet& sheet, const SheetParts& parts) {
  constexpr int linesOfHeader = 5, linesOfTotals = 5;
  const std::vector<CourseLine> lines = courseLines(sheet.schedule);
  ReportPage_Need(linesOfHeader + static_cast<int>(lines.size()) + (parts.grades ? linesOfTotals : 0));
  GeneralData_PrintScheduleHeader(sheet, parts);
  for (const CourseLine& line : lines) {
    if (breaksPage(1)) GeneralData_PrintScheduleHeader(sheet, parts);
    drawCourse(line, parts);
  }
  if (!parts.grades) return;
  if (breaksPage(linesOfTotals)) GeneralData_PrintNameLine(sheet.student);
  drawTotals(sheet);
}
}  // namespace

void GeneralData_PrintPage(std::span<const StudentSheet> sheets, const SheetParts& parts) {
  for (const StudentSheet& sheet : sheets) {
    if (&sheet != &sheets.front()) ReportLine_Next();
    if (parts.general) {
      drawGeneral(sheet);
      GeneralData_PrintContacts(sheet);
    }
    if (parts.courses()) drawSchedule(sheet, parts);
  }
}
