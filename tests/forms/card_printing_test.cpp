#include <algorithm>

#include "forms/designer/form_grids.h"
#include "forms/form_page.h"
#include "forms/report_cards/class_table.h"
#include "forms/report_cards/report_card_designer.h"
#include "forms/report_cards/report_card_run.h"
#include "forms/standards_cards/standards_card_run.h"
#include "forms/storage/form_templates.h"
#include "grades/report_cards/card_school.h"
#include "students/records/attendance_record.h"
#include "students/records/custom_fields.h"

using namespace forms;
using testing::ElementsAre;

namespace {
constexpr ItemId from = 1102, to = 1103, markingSystem = 2703;

// Vang has English all year, and Algebra. In the first quarter she missed a day, excused. In the second she missed half
// a day, unexcused, and was late twice.
class DesignedCards : public CardSchool {
 protected:
  DesignedCards() {
    TestDatabase_Make({&names::Templates_ReportCardForms, &names::Templates_StandardsBenchmarkForms,
                       &names::StudentLunch, &names::CustomFields_TableDescriptions, &names::CustomFields_TableListing,
                       &names::CustomFields_StudentData});
    for (TableName* table : AllTableNames())
      if (std::string_view(table->base()).starts_with("SB_")) TestDatabase_Make({table});
    StuSchedGradesRec grades = schedule({graded(English, A), graded(Algebra, B), graded(English, C, 2)}, 2, 8);
    grades.slots[0].first.comment[2] = 1;
    enroll("Vang", 10, grades);
    AttendanceRec days;
    days.AttendanceValue[44] = ComposeAttDayCode({AbsE, AbsE});
    days.AttendanceValue[45] = ComposeAttDayCode({AbsU, TdyE});
    days.AttendanceValue[89] = ComposeAttDayCode({TdyU, Pres});
    days.AttendanceValue[90] = ComposeAttDayCode({AbsU, AbsU});
    EXPECT_TRUE(SqlSucceeded(SqlWriteStudent_Attendance(errors, StuRefNumOf(1), days)));
  }

  // Adds each item on its own line.
  static FormItem& add(Form& form, std::string_view kind) {
    const int top = 20 * static_cast<int>(form.items.size() + 1);
    return form.items.emplace_back(FormItem{.kind = std::ranges::find(form.type.kinds, kind, &ItemKind::name)->number,
                                            .rect = {36, top, 500, top + 15}});
  }
  static Form formOf(std::initializer_list<const char*> kinds, const FormType& type = ReportCardForms) {
    Form form(type);
    for (const char* kind : kinds) add(form, kind);
    return form;
  }
  static Form classTable(const ClassFieldChoice& choice = {}) {
    Form form(ReportCardForms);
    form.items = ClassTable(choice, 1);
    std::erase_if(form.items, [](const FormItem& item) { return item.text.has_value(); });
    return form;
  }

  static Document layOut(const Form& form, int number, int quarter = 2, FormsOnPage onPage = FormsOnPage::One,
                         const ReportCardMessagesRec& messages = {}) {
    ReportCardOptions options;
    options.messages = messages;
    options.gradingPeriod = quarter;
    options.students = {.from = number, .to = number};
    EXPECT_TRUE(LoadReportCardTables());
    const ReportCardFormRun run = ReportCardFormRun::load(form, options).value();
    return PrintJob_LayOut([&] { run.draw(form, onPage); });
  }
  static Lines rows(const Form& form, int number, int quarter = 2) {
    return Page_Rows(layOut(form, number, quarter).pages.at(0));
  }

  template <class Drawn>
  static std::vector<Drawn> all(const Page& page) {
    std::vector<Drawn> found;
    for (const auto& item : page.items)
      if (const auto* drawn = std::get_if<Drawn>(&item)) found.push_back(*drawn);
    return found;
  }

  void define(SBKind kind, const SBDefinition& one) {
    EXPECT_TRUE(SqlSucceeded(SqlWriteByParent_SB(errors, kind, one.key, {&one, 1})));
  }
  void defineMathematics() {
    define(SBKind::SubjectArea, {{"01"}, "Mathematics"});
    define(SBKind::BenchmarkGroup, {{.group = "01"}, "All"});
    define(SBKind::ResultDef, {{.area = "01", .symbol = "4"}, "Meets"});
  }
  void addResult(const char* benchmark, const char* instance, const char* symbol, const char* term, int year = 17) {
    const SBResult result{.key = {"01", "01", "01", benchmark, instance, symbol},
                          .comment = "Keen",
                          .term = term,
                          .year = static_cast<std::int16_t>(year),
                          .date = static_cast<Seconds1904>(3'600'000'000u + 86400u * ++results_),
                          .stuRefNum = StuRefNumOf(1)};
    EXPECT_TRUE(SqlSucceeded(SqlInsertResults_SB(errors, {&result, 1}))) << errors.message;
  }
  unsigned results_ = 0;
};
}  // namespace

TEST_F(DesignedCards, WhatWasDesignedIsPrintedWhereItStood) {
  constexpr ItemId choices = 2601, surface = 2702;
  const auto place = [&](std::string_view kind) -> UiScript& {
    const auto offered = FormChoices(Form(ReportCardForms));
    return ui.row(choices, static_cast<int>(std::ranges::find(offered, kind, &FormChoice::name) - offered.begin()))
        .key("Return");
  };
  place("<<Name (L,F)>>");
  place("Text").key("Return").type("Classes").key("Esc").key("Right", 7);
  place("<<Cum GPA>>");
  place("Class").click(1002).click(OK).key("Down", 20);
  ui.check([&] { EXPECT_EQ(ui.rows(surface).at(1), "Classes"); }).click(1061).type(1101, "Card").click(OK).click(OK);
  RunDesignReportCardForms();

  ui.click(1065).click(Cancel).check([&] { EXPECT_EQ(ui.text(2507), "Card"); });
  ui.type(from, "101").type(to, "101").pick(markingSystem, "Quarters").click(2410).click(OK);
  print();
  RunPrintReportCardForms();
  ASSERT_EQ(ui.printed.size(), 1u);
  EXPECT_EQ(Lines(ui.printed[0].end() - 2, ui.printed[0].end()),
            (Lines{"ENGLISH | A | A | A | Excellent work", "ALGEBRA | B | B | B"}));
  EXPECT_EQ(Preferences.GradingPeriod, 2);

  Form form(ReportCardForms);
  form.name = "Card";
  ASSERT_TRUE(ReadTemplate(form));
  const auto texts = all<DrawnText>(layOut(form, 101).pages.at(0));
  const auto placeOf = [&](const char* text) { return std::ranges::find(texts, text, &DrawnText::text)->place; };
  const auto itemOf = [&](int kind, const char* field = "") {
    return std::ranges::find_if(form.items, [&](const FormItem& i) { return i.kind == kind && i.group.field == field; })
        ->rect;
  };
  const Rect name = itemOf(8), printedName = placeOf("Vang, Jo");
  EXPECT_NEAR(printedName.left + 150, (name.left + 2) * 600 / 72., 2) << "from the edge of the paper";
  for (const auto& [text, designed] : {std::pair{"Classes", itemOf(0)},
                                       {" 3.833", itemOf(89)},
                                       {"ENGLISH", itemOf(3, "Course Name")},
                                       {"Excellent work", itemOf(3, "Comment")}}) {
    EXPECT_NEAR(placeOf(text).left - printedName.left, (designed.left - name.left) * 600 / 72., 2) << text;
    EXPECT_NEAR(placeOf(text).top - printedName.top, (designed.top - name.top) * 600 / 72., 2) << text;
  }
}

TEST_F(DesignedCards, FiguresAreThoseOfTheBuiltInCard) {
  Form form = formOf({"<<Current Term (Long)>>", "<<Term GPA Hdr>>", "<<Term GPA>>", "<<Grad Cr>>", "<<Cum GPA>>",
                      "<<Year GPA>>", "<<Cum Attempted Credit>>", "<<Cum Grade Points>>", "<<Class Rank>>"});
  add(form, "Honor Roll Status").text = "On the <<Honor Roll>> list";
  for (FormItem item : AttendanceGrid(ReportCardForms, GridOf::Quarters)) {
    item.rect = moved(item.rect, 36, 300);
    form.items.push_back(item);
  }
  EXPECT_THAT(rows(form, 101), ElementsAre("Quarter 2", "Q2 GPA", " 3.500", " 3.000", " 3.833", " 3.500", " 3.000",
                                           "11.500", "1/1", "On the B list", "Attendance", "Q1 | Q2 | Q3 | Q4 | Total",
                                           "Days Present | 44.0 | 44.5 | 88.5", "Days Absent | 1.0 | 0.5 | 1.5",
                                           "Times Tardy | 0 | 2 | 2"));

  enroll("Young", 8, schedule({}));
  EXPECT_THAT(
      rows(formOf({"<<Name (L,F)>>", "<<Cum GPA Hdr>>", "<<Cum GPA>>", "<<Class Rank Hdr>>", "<<Grad Cr Hdr>>"}), 102),
      ElementsAre("Young, Jo"))
      << "no heading without its figure";
}

TEST_F(DesignedCards, AClassTableHasARowForEachCourse) {
  EXPECT_THAT(rows(classTable(), 101, 3), ElementsAre("ENGLISH | Olson | A | A | A | C", "ALGEBRA | Berg | B | B | B"))
      << "two sections in one row, and no grade of the fourth quarter";
  EXPECT_THAT(rows(classTable({.scheme = HexHexTri}), 101), ElementsAre());
  enroll("Idle", 9, schedule({}));
  EXPECT_THAT(rows(classTable(), 102), ElementsAre());

  enroll("Busy", 9, schedule(std::vector(20, graded(Art, A))));
  Form names = classTable({.teacher = false, .grades = false, .comment = false});
  Lines expected(7, "ART | ART");
  expected.resize(13, "ART");
  EXPECT_EQ(rows(names, 103), expected) << "down the first column, then the second";
  names.items.push_back({.kind = ReportCardForms.group, .rect = {1, 13, 70, 14}, .group = {1, QtrQtrSem, "LINE"}});
  EXPECT_EQ(all<DrawnArea>(layOut(names, 103).pages.at(0)).size(), 20u);

  ASSERT_EQ(WriteTemplate(classTable(), "Narrow", false), Stored::Yes);
  ui.type(from, "101").type(to, "103").click(OK).answer("those of Busy, Jo").click(Cancel);
  RunPrintReportCardForms();
}

TEST_F(DesignedCards, SemestersOfSixWeeksHaveATableOfTheirOwn) {
  run("UPDATE " + SqlName(names::Courses) + " SET IsSubTerm3Gr=1 WHERE CourseNum=1");
  ScheduleSlot fall = graded(English, A), spring = graded(English, B, 2);
  fall.first.subTerm = {A, AMinus, BPlus};
  fall.first.exam = BMinus;
  spring.first.subTerm = {C, D, F};
  enroll("Hicks", 10, schedule({spring, graded(Algebra, C), fall}));
  EXPECT_THAT(rows(classTable({.scheme = HexHexHexSem}), 102, 4),
              ElementsAre("ENGLISH | Olson | A | A- | B+ | B- | A | C | D | F | B"));
  EXPECT_THAT(rows(classTable(), 102, 4), ElementsAre("ALGEBRA | Berg | C | C | C"));
}

TEST_F(DesignedCards, CustomFieldsHaveTheLengthThatTheBuildingGaveThem) {
  const CustomFieldSet fields({{.CustomFieldNum = 12, .Length = 20}, {.CustomFieldNum = 4, .Length = 3}},
                              {{12, 1001, "Laptop 7"}, {4, 1001, "Yes, in May"}, {4, 1002, "No"}});
  Form form(ReportCardForms);
  form.customFields = &fields;
  for (const int number : {4, 12, 5}) add(form, CustomFieldKind).customField = number;
  EXPECT_THAT(rows(form, 101), ElementsAre("Yes", "Laptop 7"));
}

TEST_F(DesignedCards, ALongValueIsCutOnlyWhereNothingElseHelps) {
  enroll("Van der Meulen", 9, schedule({}));
  const Lines wrapped = {"Van der", "Meulen, Jo"};
  const struct {
    const char* what;
    int width, frame;
    Rect neighbour;
    Lines printed;
  } cases[] = {{"it runs on below", 55, 0, {91, 49, 200, 60}, wrapped},
               {"as far as the next item", 55, 0, {36, 62, 200, 70}, wrapped},
               {"smaller above a neighbour", 70, 0, {36, 48, 200, 60}, {"Van der Meulen, Jo"}},
               {"smaller in its frame", 70, 1, {}, {"Van der Meulen, Jo"}},
               {"cut in a rectangle", 40, 0, {30, 30, 200, 49}, {"Van der M..."}}};
  for (const auto& c : cases) {
    Form form = formOf({"<<Name (L,F)>>", "Rectangle"});
    form.items[0].rect = {36, 36, 36 + c.width, 48};
    form.items[0].frame = c.frame;
    form.items[1].rect = c.neighbour;
    EXPECT_EQ(rows(form, 102), c.printed) << c.what;
  }
}

TEST_F(DesignedCards, TwoOnAPageEachWithItsAddress) {
  giveParents(1, {"Mai", "Tou", "Yer"});
  const auto pages = layOut(formOf({"Mailing Label"}), 101, 2, FormsOnPage::Two).pages;
  ASSERT_EQ(pages.size(), 2u);
  const auto texts = all<DrawnText>(pages[0]);
  ASSERT_EQ(texts.size(), 6u);
  EXPECT_EQ(texts[3].text, "Tou Vang");
  EXPECT_NEAR(texts[3].place.top - texts[0].place.top, 5.5 * 600, 1);
  EXPECT_EQ(Page_Rows(pages[1]).at(0), "Yer Vang");
}

TEST_F(DesignedCards, MessagesStandOneBelowTheOther) {
  ReportCardMessagesRec texts{{true, "Welcome"}};
  texts.forAGrade[10] = {true, "Drive safely"};
  ASSERT_TRUE(SqlSucceeded(SqlWriteAll_ReportCardMessages(errors, texts)));
  ui.check([&] { EXPECT_FALSE(ui.enabled(OK)) << "there is no form"; }).click(Cancel);
  RunPrintReportCardForms();
  ASSERT_EQ(WriteTemplate(formOf({"<<Messages>>"}), "Card", false), Stored::Yes);
  ui.type(from, "101").type(to, "101").click(OK);
  print();
  RunPrintReportCardForms();
  EXPECT_THAT(ui.printed, ElementsAre(Lines{"Welcome", "Drive safely"}));

  Form form = formOf({"<<Messages>>"});
  for (const auto& [height, below] : {std::pair{15, 15}, {60, 10}}) {
    form.items[0].rect.bottom = form.items[0].rect.top + height;
    const auto lines = all<DrawnText>(layOut(form, 101, 2, FormsOnPage::One, texts).pages.at(0));
    EXPECT_NEAR(lines.at(1).place.top - lines.at(0).place.top, below * 600 / 72, 20) << "within a higher item";
  }
}

TEST_F(DesignedCards, WhatATallFormOrATableOfOtherTermsCannotDoIsToldBefore) {
  giveParents(1, {"Mai", "Tou"});
  Form form = classTable({.scheme = HexHexTri});
  for (FormItem& item : form.items) item.rect = moved(item.rect, 36, 300);
  ASSERT_EQ(WriteTemplate(form, "Card", false), Stored::Yes);
  ui.type(from, "101").type(to, "101").click(2402).click(OK);
  ui.answer("Some courses are left out, for example ENGLISH").answer("a page of its own");
  print();
  RunPrintReportCardForms();
  EXPECT_EQ(ui.printed.size(), 2u);
}

TEST_F(DesignedCards, ResultsInAClassTableAreThoseOfItsCourses) {
  addResult("01", "C001", "2", "Q2");
  addResult("01", "C001", "4", "Q2");
  addResult("01", "C001", "1", "Q1");
  addResult("02", "C002", "1", "Q2");
  addResult("01", "C002", "3", "Q2", 16);
  Form form = classTable({.teacher = false, .grades = false, .comment = false});
  const auto column = [&](const char* field, int left, const char* term) {
    form.items.push_back({.kind = ReportCardForms.group,
                          .rect = {left, 1, left + 60, 14},
                          .group = {1, QtrQtrSem, field},
                          .sb = {{"01", "01", "01", "01"}, term}});
  };
  column("BEN_COMMENT", 200, "Q2");
  column("BEN_RESULT", 100, "Q2");
  EXPECT_THAT(rows(form, 101), ElementsAre("ENGLISH | 4 | Keen", "ALGEBRA"));

  form.items.back().sb.style = SBItemReference::AsCheckbox;
  constexpr std::size_t empty = 4, ticked = 6;  // lines
  EXPECT_EQ(all<DrawnLine>(layOut(form, 101).pages.at(0)).size(), ticked + empty);
  form.items.back().sb.term = "Q3";
  EXPECT_EQ(all<DrawnLine>(layOut(form, 101, 3).pages.at(0)).size(), empty) << "Algebra has ended";

  DistrictNumber = 1001;
  EXPECT_THAT(rows(formOf({"<<Year GPA Hdr>>", "<<Year GPA>>"}), 101), ElementsAre("Yr GPA", " 2.500"));
}

TEST_F(DesignedCards, AttendanceOfAPeriodNeedsItsEndingDayAndThoseBefore) {
  defineMathematics();
  Form form = formOf({"<<Name (L,F)>>"}, SnBForms);
  for (const char* term : {"Q1", "Q2", "Yr"}) add(form, "<<Attendance>>").attendance = {'A', 'B', term};
  ASSERT_EQ(WriteTemplate(form, "Card", false), Stored::Yes);
  const struct {
    EndingDayNumbers days;
    Lines printed;
  } cases[] = {{{}, {}},
               {{0, 0, 0, 90}, {}},
               {{0, 45}, {"1.0"}},
               {{0, 45, 0, 90}, {"1.0", "0.5"}},
               {{0, 45, 0, 90, 0, 135, 0, 180}, {"1.0", "0.5", "2.5"}}};
  for (const auto& each : cases) {
    ASSERT_TRUE(SqlSucceeded(SqlWriteAll_EndingDays(errors, each.days)));
    ui.printed.clear();
    ui.click(1063).doubleClick(2601).type(1101, "101").type(1102, "101").click(OK);
    if (each.printed.empty()) ui.answer("Grades > Reports > Report Cards, choose each period that is over");
    print();
    PrintSBTranscriptsCommand();
    Lines card = {"Vang, Jo"};
    card.insert(card.end(), each.printed.begin(), each.printed.end());
    EXPECT_THAT(ui.printed, ElementsAre(card));
  }
}

TEST_F(DesignedCards, AStandardsCard) {
  const SBKey counts{"01", "01", "01", "01"};
  defineMathematics();
  define(SBKind::Benchmark, {counts, "Counts"});
  addResult("01", "G010", "2", "Q1");
  addResult("01", "C001", "4", "Q2");
  giveParents(1, {"Mai", "Tou"});
  Form form = formOf({"<<Name (L,F)>>"}, SnBForms);
  add(form, "<<Benchmark>>").sb = {counts};
  add(form, "<<Standard>>").sb = {{"01", "99"}, "", true};
  add(form, "<<Benchmark Result>>").sb = {counts};
  add(form, "<<Benchmark Result>>").sb = {{"01", "01", "01", "01", "G010"}};
  add(form, "<<Benchmark Comment>>").sb = {counts, "Q1"};
  add(form, "<<Attendance>>").attendance = {'A', 'U', "Q3"};
  add(form, "<<Course Name>>").courses = {{Art}};
  add(form, "<<Course Name>>").courses = {{Art, Algebra}};
  add(form, "<<Course Teacher>>").courses = {{Art, Algebra}};
  add(form, "<<Course Grade>>").courses = {{English}, "Q3"};
  add(form, "<<Course Grade>>").courses = {{Art}, "Q1"};
  add(form, "<<Course Comment>>").courses = {{English}, "S1"};
  ASSERT_EQ(WriteTemplate(form, "Card", false), Stored::Yes);

  ui.click(1063).doubleClick(2601).type(1101, "101").type(1102, "101").click(OK);
  print();
  PrintSBTranscriptsCommand();
  const Lines card = {"Vang, Jo", "Counts", "??",      "4",    "2", "Keen",
                      "1.0",      "ART",    "ALGEBRA", "Berg", "C", "Excellent work"};
  EXPECT_THAT(ui.printed, ElementsAre(card, card));
}
