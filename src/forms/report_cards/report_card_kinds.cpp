// Report cards with a table of classes and grades.
#include "forms/card_items.h"
#include "forms/form_items.h"
#include "forms/form_values.h"
#include "forms/kind_rules.h"
#include "forms/report_cards/class_table.h"
#include "forms/student_fields.h"
#include "grades/report_cards/card_run.h"

using namespace forms;

namespace {
using V = const FormValues&;
const CardFigures& figures(V v) { return v.card->grades->figures; }
std::string rankHeading(V v) { return figures(v).rankText().empty() ? "" : "Rank"; }

std::string GetTermName(TermType period) {
  const int number = TermOrdinalInFamily(period) + 1;
  if (period >= Term::Hex1) return Fmt("Hex %d", number);
  return Fmt(period >= Term::Tri1 ? "Trimester %d" : period >= Term::Qtr1 ? "Quarter %d" : "Semester %d", number);
}

// clang-format off
constexpr ItemKind kinds[] = {
    {.number = 0, .width = 10, .name = "Text", .text = "Text..."},
    {1, 30, "Line"},
    {2, 10, "Rectangle"},
    {23, 17, "<<Advisor>>", {}, field::advisor},
    {24, 20, "<<Advisor Email>>", {}, field::advisorEmail},
    {14, 12, "<<Birth Date>>", {}, field::birthDate},
    {15, 25, "<<Birthplace>>", {}, field::birthplace},
    {16, 25, "<<Birth Country>>", "<<Country>>", field::birthCountry},
    {21, 5, "<<Building #>>", "<<Bldg #>>", field::building},
    {13, 3, "<<Bus #>>", "<<Bus>>", field::bus},
    {25, 7, "<<County>>", {}, field::county},
    {28, 4, "<<Ethnicity>>", "<<Eth>>", field::ethnicity},
    {10, 2, "<<Grade Level>>", "<<Gr>>", field::gradeLevel},
    {34, 12, "<<Graduation Date>>", "<<Grad Date>>", field::graduationDate},
    {.number = 30, .width = 20, .name = "<<Home Lang (Num)>>", .label = "<<Hm Lng (Num)>>",
     .value = field::homeLanguage, .offered = inMinnesota},
    {.number = 18, .width = 15, .name = "<<ID #>>",
     .value = field::alternateId, .known = withTwoIds},
    {12, 6, "<<Locker>>", {}, field::locker},
    {.number = 35, .width = 9, .name = "<<Lunch Status>>", .label = "<<Lunch>>",
     .value = field::lunchStatus, .right = Right::Sensitive},
    {8, 33, "<<Name (L,F)>>", {}, field::nameLastFirst},
    {9, 40, "<<Name (L,FM)>>", {}, field::nameLastFirstMiddle},
    {.number = 31, .width = 20, .name = "<<Prim Lang (Num)>>", .label = "<<Pri Lng (Num)>>",
     .value = field::languageNumber, .offered = inIowa},
    {.number = 32, .width = 22, .name = "<<Prim Lang (Alpha)>>", .label = "<<Pri Lng (Alpha)>>",
     .value = field::languageName, .offered = inIowa},
    {26, 4, "<<Resident>>", "<<Res>>", field::resident},
    {22, 9, "<<Resident Dist>>", "<<Res Dist>>", field::residentDistrict},
    {11, 2, "<<Sex>>", {}, field::sex},
    {17, 10, "<<Soc Sec #>>", {}, field::socialSecurity},
    {7, 10, "<<Student ID>>", "<<Stu ID>>", field::studentId},
    {.number = 19, .width = 15, .name = "<<State ID>>",
     .value = field::alternateId, .known = withOneId},
    {.number = 20, .width = 15, .name = "<<State ID>>",
     .value = field::stateId, .known = withTwoIds},
    {33, 20, "<<Student Comment>>", {}, field::comment},
    {27, 5, "<<Transported>>", "<<Tran>>", field::transported},
    {.number = 6, .width = 16, .name = "<<Current Date>>", .fixed = TodayDateText},
    {81, 10, "<<Current Term (Long)>>", "<<Quarter X>>", [](V v) { return GetTermName(v.card->term); }},
    {82, 5, "<<Current Term (Med)>>", "<<Qtr X>>", [](V v) { return std::string(TermNames[v.card->term]); }},
    {83, 2, "<<Current Term (Short)>>", "<<QX>>", [](V v) { return std::string(TermShortNames[v.card->term]); }},
    {.number = 5, .width = 10, .name = "<<School Year>>", .fixed = field::schoolYear},
    {102, 6, "<<Cum Attempted Credit>>", "<<C AttCr>>", [](V v) { return Fmt("%6.3f", figures(v).totals.attempted); }},
    {88, 7, "<<Cum GPA Hdr>>", "Cum GPA", [](V v) { return figures(v).cumulative.heading; }},
    {89, 6, "<<Cum GPA>>", "<<C GPA>>", [](V v) { return figures(v).cumulative.text(); }},
    {103, 7, "<<Cum Grade Points>>", "<<C GrPts>>", [](V v) { return Fmt("%6.3f", figures(v).totals.points); }},
    {90, 7, "<<Grad Cr Hdr>>", "Gr Cred", [](V v) { return figures(v).credits.heading; }},
    {91, 6, "<<Grad Cr>>", "<<Gr Cr>>", [](V v) { return figures(v).credits.text(); }},
    {.number = 80, .width = 50, .name = "Honor Roll Status", .label = "Honor Roll",
     .text = "Congratulations, you have attained the <<Honor Roll>> Honor Roll."},
    {97, 60, "<<Messages>>"},
    {92, 4, "<<Class Rank Hdr>>", "Rank", rankHeading},
    {93, 6, "<<Class Rank>>", "<<1/100>>", [](V v) { return figures(v).rankText(); }},
    {84, 6, "<<Term GPA Hdr>>", "QX GPA", [](V v) { return figures(v).term.heading; }},
    {85, 6, "<<Term GPA>>", "<<T GPA>>", [](V v) { return figures(v).term.text(); }},
    {86, 6, "<<Year GPA Hdr>>", "Yr GPA", [](V v) { return figures(v).year.heading; }},
    {87, 6, "<<Year GPA>>", "<<Y GPA>>", [](V v) { return figures(v).year.text(); }},
    {.number = 3, .width = 20, .name = "Class", .surface = ClassItem_SurfaceText,
     .whose = ClassResult_Owner},
    {.number = 104, .width = 60, .name = "<<Class Separator>>", .flat = true},
    {.number = 98, .width = 2, .name = "<<Class Benchmark Result>>", .label = "<<Benchmark Result>>",
     .right = Right::StandardsAndBenchmarks},
    {.number = 99, .width = 30, .name = "<<Class Benchmark Comment>>", .label = "<<Benchmark Comment>>",
     .right = Right::StandardsAndBenchmarks},
    {.number = 100, .width = 2, .name = "<<Class Standard Result>>", .label = "<<Standard Result>>",
     .right = Right::StandardsAndBenchmarks},
    {.number = 101, .width = 30, .name = "<<Class Standard Comment>>", .label = "<<Standard Comment>>",
     .right = Right::StandardsAndBenchmarks},
    {.number = 94, .width = 2, .name = "<<Attendance>>", .surface = AttendanceLabel, .whose = AttendanceCounted, .step = StepAttendance,
     .chosen = AttendanceCellText},
    {95, 25, "Attendance Grid Qtrs"},
    {96, 25, "Attendance Grid Tris"},
    {36, 20, "<<Siblings>>", {}, SiblingsText},
    {.number = 4, .width = 20, .name = "Mailing Label", .offered = never},
    {29, 20, "Ethnicity Grid"},
    {.number = 37, .width = 20, .name = "<<Health - Allergies>>", .label = "Prints nothing: Allergies",
     .right = Right::Health},
    {.number = 38, .width = 20, .name = "<<Health - Conditions>>", .label = "Prints nothing: Conditions",
     .right = Right::Health},
    {.number = 39, .width = 20, .name = "<<Health - Medications>>", .label = "Prints nothing: Medications",
     .right = Right::Health},
    {40, 30, CustomFieldKind},
};
// clang-format on
}  // namespace

const FormType ReportCardForms{.title = "Design Report Card Form - %s",
                               .root = "ReportCardForm",
                               .table = TemplateTable::ReportCardForms,
                               .settingsKind = 6,
                               .sizeSlot = 47,
                               .kinds = kinds,
                               .text = 0,
                               .line = 1,
                               .rectangle = 2,
                               .mailingLabel = 4,
                               .group = 3,
                               .customField = 40,
                               .attendance = 94,
                               .mostCustomFields = 40,
                               .gapX = 0.1,
                               .gapY = 0.01,
                               .repeatedTypes = 3,
                               .mostRepeats = 1000,
                               .exchangesEdges = false};
