// Report cards that the schools have designed: one with classes and grades, and one with
// standards and benchmarks for each band of grades.
#include "form_sheet.h"
#include "forms/designer/form_grids.h"
#include "forms/report_cards/class_table.h"
#include "session/course_table.h"
#include "sql/names.h"
#include "standards/sb_definitions.h"

namespace {
constexpr int left = 40, right = 572;
constexpr const char* quarters[] = {"Q1", "Q2", "Q3", "Q4"};

FormSheet studentSheet(const FormType& type, const School& school, const char* title, const char* gradeKind) {
  FormSheet sheet(type, school, title, left, right);
  sheet.add("<<School Year>>", {480, 58, right, 74}, AlignedRight).pointSize = 11;
  sheet.field("Student", "<<Name (L,FM)>>", {left, 86, 380, 101}, 52);
  sheet.field("Advisor", "<<Advisor>>", {left, 101, 380, 116}, 52);
  sheet.field("Grade", gradeKind, {440, 86, right, 101}, 62);
  sheet.field("Student ID", "<<Student ID>>", {440, 101, right, 116}, 62);
  return sheet;
}

void addClassTable(FormSheet& sheet, int top, std::initializer_list<const char*> grades) {
  constexpr int rowHeight = 16, rows = 14;
  const int row = top + 20;
  const auto field = [&](const std::string& name, const Rect& at, int alignment = AlignedLeft) -> FormItem& {
    return sheet.add(
        {.kind = ReportCardForms.group, .rect = at, .alignment = alignment, .group = {1, forms::QtrQtrSem, name}});
  };
  const auto column = [&](const std::string& heading, const std::string& name, int x, int width) -> FormItem& {
    sheet.bold({x, top + 3, x + width, top + 17}, heading);
    return field(name, {x, row + 2, x + width, row + 2 + rowHeight});
  };
  sheet.add("Rectangle", {left, top, right, row});
  field("BOX", {left, row, right, row + 4 + rows * (rowHeight + 1)}).frame = 1;
  column("Course", "Course Name", left + 4, 108);
  column("Teacher", "Teacher", 152, 92);
  int x = 244;
  for (const std::string name : grades) {
    const bool exam = name.ends_with("Ex"), semester = name.starts_with('S') && !exam;
    column(exam ? "Ex" : name, name + "Grade", x, 21).font.weight = semester ? 700 : 0;
    x += semester ? 27 : 22;
  }
  column("Comment", "Comment", x, right - 2 - x).pointSize = 8;
}

// A value, and a heading that prints only with it.
void addFigure(FormSheet& sheet, const std::string& kind, int x, int top) {
  sheet.add("<<" + kind + " Hdr>>", {x, top, x + 62, top + 15}).font.weight = 700;
  sheet.add("<<" + kind + ">>", {x + 62, top, x + 112, top + 15});
}

void addAverages(FormSheet& sheet, const School& school) {
  sheet.add("Rectangle", {left, 400, 333, 486});
  sheet.text({left, 403, 333, 418}, "Averages and Credits", AlignedCenter);
  addFigure(sheet, "Term GPA", 52, 425);
  addFigure(sheet, "Year GPA", 52, 443);
  addFigure(sheet, "Cum GPA", 52, 461);
  addFigure(sheet, "Grad Cr", 205, 425);
  if (school.highest >= 9) addFigure(sheet, "Class Rank", 205, 443);
  sheet
      .text({left, 490, right, 504},
            "Q quarter     Ex semester exam     S semester     I incomplete     P pass     * a grade is still missing")
      .pointSize = 7;
  FormItem& honors = sheet.add("Honor Roll Status", {left, 514, right, 531});
  honors.text = "Congratulations, you have attained the <<Honor Roll>> Honor Roll.";
  honors.font.weight = 700;
}

void addKeyOfMarks(FormSheet& sheet) {
  sheet.add("Rectangle", {left, 400, 333, 486});
  sheet.text({left, 403, 333, 418}, "Marks", AlignedCenter);
  for (int top = 425; const auto& [mark, meaning] :
                      {std::pair{"O", "Outstanding"}, {"S", "Satisfactory"}, {"N", "Needs improvement"}}) {
    sheet.bold({52, top, 72, top + 15}, mark);
    sheet.text({72, top, 320, top + 15}, meaning);
    top += 18;
  }
}

FormSheet reportCard(const School& school) {
  FormSheet sheet = studentSheet(ReportCardForms, school, "Report Card", "<<Grade Level>>");
  sheet.add("<<Current Term (Long)>>", {380, 36, right, 56}, AlignedRight).pointSize = 14;
  if (school.highest <= 5) {  // no exams, averages or honor roll
    addClassTable(sheet, 126, {"Q1", "Q2", "Q3", "Q4"});
    addKeyOfMarks(sheet);
  } else {
    addClassTable(sheet, 126, {"Q1", "Q2", "S1Ex", "S1", "Q3", "Q4", "S2Ex", "S2"});
    addAverages(sheet, school);
  }
  for (FormItem item : forms::AttendanceGrid(ReportCardForms, forms::GridOf::Quarters)) {
    item.rect = moved(item.rect, 345, 400);
    sheet.add(item);
  }
  sheet.add("<<Messages>>", {left, 548, right, 564});
  sheet.add("Line", {left, 630, 300, 631});
  sheet.text({left, 632, 300, 646}, "Signature of a parent or guardian").pointSize = 8;
  sheet.add("<<Current Date>>", {400, 632, right, 646}, AlignedRight).pointSize = 8;
  sheet.add("Mailing Label", {90, 723, 270, 774});
  return sheet;
}

constexpr int lineHeight = 13, firstMark = 340, markWidth = 22, commentLeft = firstMark + 4 * markWidth + 6;

Rect markAt(int quarter, int top, int first = firstMark) {
  return {first + quarter * markWidth, top, first + (quarter + 1) * markWidth, top + lineHeight};
}

// Four framed cells. `complete` gives each one its quarter.
void addMarks(FormSheet& sheet, const char* kind, int top, int first, auto&& complete) {
  for (int quarter = 0; const char* term : quarters) {
    FormItem& cell = sheet.add(kind, markAt(quarter++, top, first), AlignedCenter);
    cell.frame = 1;
    complete(cell, term);
  }
}
void addQuarters(FormSheet& sheet, int top, int first) {
  for (int quarter = 0; const char* term : quarters)
    sheet.bold(markAt(quarter++, top, first), term, AlignedCenter).pointSize = 8;
}

int addArea(FormSheet& sheet, const SBDefinitions& definitions, const SBDefinition& area, const SBId& group, int top) {
  sheet.bold({left, top - 1, firstMark, top + lineHeight}, area.text.str()).pointSize = 10;
  addQuarters(sheet, top, firstMark);
  sheet.bold({commentLeft, top, right, top + lineHeight}, "Comment").pointSize = 8;
  sheet.add("Line", {left, top + lineHeight, right, top + lineHeight + 1});
  top += lineHeight + 2;
  const auto small = [&](const char* kind, int from, int to, const SBItemReference& sb) -> FormItem& {
    FormItem& item = sheet.add(kind, {from, top + 1, to, top + lineHeight + 1});
    item.pointSize = 8;
    item.sb = sb;
    return item;
  };
  for (const SBDefinition& standard : definitions.list(SBKind::Standard, area.key)) {
    small("<<Standard>>", left, firstMark, {standard.key, "", true}).font.weight = 700;
    top += lineHeight;
    for (const SBDefinition& benchmark :
         definitions.list(SBKind::Benchmark, {area.key.area, standard.key.standard, group})) {
      small("<<Benchmark>>", left + 12, firstMark, {benchmark.key});
      small("<<Benchmark Comment>>", commentLeft, right, {benchmark.key});
      addMarks(sheet, "<<Benchmark Result>>", top, firstMark, [&](FormItem& cell, const char* term) {
        cell.sb = {benchmark.key, term};
      });
      top += lineHeight;
    }
  }
  return top + 10;
}

void addSpecialsAndAttendance(FormSheet& sheet, int top) {
  constexpr int specials = 150, attendance = right - 4 * markWidth;
  sheet.bold({left, top - 1, specials, top + lineHeight}, "Specials").pointSize = 10;
  sheet.bold({firstMark, top - 1, attendance, top + lineHeight}, "Attendance").pointSize = 10;
  addQuarters(sheet, top, specials);
  addQuarters(sheet, top, attendance);
  const struct {
    const char *subject, *courses, *counted;
    char figure;
  } rows[] = {{"Music", "MUSIC ", "Days Absent", 'A'}, {"Physical Education", "PHY ED ", "Times Tardy", 'T'}};
  for (const auto& row : rows) {
    top += lineHeight;
    std::vector<int> numbers;  // one for each grade
    for (int course = 1; course < CourseCount; ++course)
      if (allCourses[course].CourseName.view().starts_with(row.courses)) numbers.push_back(course);
    sheet.text({left, top + 1, specials, top + lineHeight + 1}, row.subject).pointSize = 8;
    addMarks(sheet, "<<Course Grade>>", top, specials, [&](FormItem& cell, const char* term) {
      cell.courses = {numbers, term};
    });
    sheet.text({firstMark, top + 1, attendance, top + lineHeight + 1}, row.counted).pointSize = 8;
    addMarks(sheet, "<<Attendance>>", top, attendance, [&](FormItem& cell, const char* term) {
      cell.attendance = {row.figure, 'B', term};
    });
  }
  sheet
      .text({left, top + lineHeight + 3, firstMark, top + 2 * lineHeight + 3},
            "O outstanding     S satisfactory     N needs improvement")
      .pointSize = 7;
}

FormSheet standardsCard(const School& school, const SBDefinitions& definitions, const SBDefinition& group) {
  FormSheet sheet = studentSheet(SnBForms, school, ("Report Card, " + group.text.str()).c_str(), "<<Grade>>");
  const auto areas = definitions.list(SBKind::SubjectArea);
  std::string key;
  for (const SBDefinition& symbol : definitions.list(SBKind::ResultDef, areas.front().key))
    Str_AppendTo(key, "          ", symbol.key.symbol.str() + "  " + symbol.text.str());
  sheet.add("Rectangle", {left, 122, right, 139});
  sheet.text({left, 124, right, 138}, key, AlignedCenter);
  int top = 150;
  for (const SBDefinition& area : areas) top = addArea(sheet, definitions, area, group.key.group, top);
  if (group.key.group != "6-12") addSpecialsAndAttendance(sheet, top);  // older students have them on the other card
  sheet.add("Line", {left, 738, 300, 739});
  sheet.text({left, 740, 300, 754}, "Signature of a parent or guardian").pointSize = 8;
  return sheet;
}

bool addStandardsCards(Sample& sample, const School& school) {
  RegisterBuildingTables(school.number, sample.order.year);
  const auto definitions = LoadCourseData() ? LoadSBDefinitions() : std::nullopt;
  if (!definitions) return false;
  for (const SBDefinition& group : definitions->list(SBKind::BenchmarkGroup))
    if (!standardsCard(school, *definitions, group)
             .store(sample, school, "Grades " + group.key.group.str() + ", School"))
      return false;
  return true;
}
}  // namespace

static bool addCardForms(Sample& sample) {
  for (const School& school : sample.schools) {
    if (!reportCard(school).store(sample, school, "Report Card")) return false;
    if (!addStandardsCards(sample, school)) return false;
  }
  return true;
}

const SampleStep step{"card forms", {"standards", "courses"}, addCardForms};
