#include "exports/testing/aimsweb_export.h"

#include "exports/export_files.h"
#include "exports/school_classes.h"
#include "exports/testing/tested_students.h"
#include "lists/windows/section_dialog.h"
#include "platform/ask_options.h"
#include "session/codes/code_items.h"
#include "session/codes/student_codes.h"
#include "session/course_table.h"
#include "session/preferences.h"
#include "session/student_index.h"
#include "staff/teachers_rooms.h"
#include "students/runs/student_run.h"

namespace exports {
namespace {
struct AIMSWebOptions {
  IdKind idKind = Preferences.AimsWebIdKind == 2 ? IdKind::StateID : IdKind::StudentID;
  FixedText<50> district = Preferences.AimsWebDistrict, school = Preferences.AimsWebSchool;
  std::array<std::int16_t, 7> GradeZeroMapping = Preferences.AimsWebKindergartenCodes;
  bool operator==(const AIMSWebOptions&) const = default;
};

bool AIMSWebOptionsDialog(AIMSWebOptions& options) {
  using Options = AIMSWebOptions;
  constexpr ItemId firstGroup = 2711;
  const DlgScope dialog(571);
  const CodeList& levels = KindergartenProgramCode();
  for (ItemId box = firstGroup; const int code : options.GradeZeroMapping) {
    Combo_Fill(box, levels);
    Combo_SetSelection(box++, std::max(levels.index(code), 1));
  }
  if (!Dlg_AskOptions<Options>(dialog,
                               {Field_Text(1101, &Options::district), Field_Text(1102, &Options::school),
                                Field_Choice(2701, &Options::idKind, {"Student ID", "State ID"})},
                               options))
    return false;
  for (ItemId box = firstGroup; std::int16_t & code : options.GradeZeroMapping)
    code = static_cast<std::int16_t>(levels.at(Combo_GetSelection(box++)));
  Preferences.AimsWebIdKind = static_cast<std::int16_t>(options.idKind);
  Preferences.AimsWebDistrict = options.district;
  Preferences.AimsWebSchool = options.school;
  Preferences.AimsWebKindergartenCodes = options.GradeZeroMapping;
  return true;
}

struct Row {
  const AIMSWebOptions& options;
  const RunStudent& student;
  SchoolClass schoolClass;
  const StudentSummaryRecord& summary = *student.summary;
  const TeacherDemographic* teacher = GetSectionTeacherIds(schoolClass.course, schoolClass.section);
};

std::string nothing(const Row&) { return ""; }
std::string no(const Row&) { return "No"; }
std::string yesOrNo(bool yes) { return yes ? "Yes" : "No"; }
std::string FormatAIMSWebGrade(const Row& r) {
  if (r.summary.Grade > 0) return num(r.summary.Grade);
  return KindergartenProgramCode().text(r.options.GradeZeroMapping[GradeLevelIndex(r.summary)]);
}
std::string birthDate(const Row& r) {
  return Fmt("%02d/%02d/%04d", r.summary.BirthMonth, r.summary.BirthDate, r.summary.BirthYear);
}
std::string mealStatus(const Row& r) {
  const char status = r.student.lunch->LunchStatus;
  return status == 'P' ? "N" : letter(status, 'N');
}

using enum Pad;
constexpr FileField<Row> fields[] = {
    {1, 0, Cut, [](const Row& r) { return r.options.district.str(); }, "DistrictName"},
    {2, 0, Cut, [](const Row& r) { return r.options.school.str(); }, "SchoolName"},
    {3, 0, Cut, [](const Row& r) { return r.teacher ? r.teacher->FirstName.str() : ""; }, "TeacherFirstName"},
    {4, 0, Cut, nothing, "TeacherMiddleName"},
    {5, 0, Cut, [](const Row& r) { return r.teacher ? r.teacher->LastName.str() : ""; }, "TeacherLastName"},
    {6, 0, Cut, nothing, "TeacherTitle"},
    {7, 0, Cut, nothing, "TeacherPhone"},
    {8, 0, Cut, nothing, "TeacherEmail"},
    {9, 0, Cut, [](const Row& r) { return allCourses[r.schoolClass.course].CourseName.str(); }, "ClassName"},
    {10, 0, Cut, [](const Row& r) { return r.summary.FirstName.str(); }, "StudentFirstName"},
    {11, 0, Cut, [](const Row& r) { return r.summary.MiddleName.str(); }, "StudentMiddleName"},
    {12, 0, Cut, [](const Row& r) { return r.summary.LastName.str(); }, "StudentLastName"},
    {13, 0, Cut, [](const Row& r) { return studentIdText(r.options.idKind, r.summary); }, "UniqueIdentifier"},
    {14, 0, Cut, nothing, "StudentEmail"},
    {15, 0, Cut, FormatAIMSWebGrade, "Grade"},
    {16, 0, Cut, nothing, "EnrollmentGrade"},
    {17, 0, Cut, [](const Row& r) { return std::string(r.summary.Gender == 'M' ? "M" : "F"); }, "Gender"},
    {18, 0, Cut, birthDate, "DOB"},
    {19, 0, Cut, mealStatus, "MealStatus"},
    {20, 0, Cut, [](const Row&) { return std::string("General Ed"); }, "ServiceCode"},
    {21, 0, Cut, [](const Row&) { return std::string("Unknown"); }, "Ethnicity"},
    {22, 0, Cut, no, "IDEA"},
    {23, 0, Cut, [](const Row& r) { return yesOrNo(r.summary.LepPart); }, "ESL"},
    {24, 0, Cut, [](const Row& r) { return yesOrNo(r.student.general->IsHas504Plan); }, "Section504"},
    {25, 0, Cut, [](const Row& r) { return yesOrNo(r.summary.IsGifted); }, "GiftedTalented"},
    {26, 0, Cut, no, "BehavioralDisorder"},
    {27, 0, Cut, no, "Correctional"},
    {28, 0, Cut, no, "SummerSchool"},
    {29, 0, Cut, no, "AfterSchool"},
    {30, 0, Cut, no, "Mobility"},
    {31, 0, Cut, no, "RFEP"},
    {32, 0, Cut, [](const Row& r) { return yesOrNo(r.student.general->IepValue); }, "IEPGoal"},
    {33, 0, Cut, nothing, "InterventionLevel"},
    {34, 0, Cut, nothing, "FederalDisabilityCategory"}};
constexpr FileLayout<Row> layout{34, fields};
static_assert(sound(layout, Join::Tab));

std::string proposedName(std::string district) {
  std::ranges::replace_if(
      district, [](char c) { return std::string_view("/\\:*?\"<>|").find(c) != std::string_view::npos; }, '-');
  return district + "AIMSWebStudents.txt";
}

void ExportAIMSWebStudents(const AIMSWebOptions& options, const std::vector<ListSection>& chosen) {
  const auto run = MemList_Follow() ? StudentRun::load(Rows::General | Rows::Lunch | Rows::Schedules) : std::nullopt;
  if (!run) return;
  const auto path = AskOutputFile(proposedName(options.district.str()), "Create AIMSWeb data file named:");
  if (!path) return;
  FileWriter file(Join::Tab);
  file.add(headerOf(layout));
  for (const RunStudent& student : run->students(Who::Building))
    for (const SchoolClass taken : classesOf(*student.grades))
      if (IsSectionActive(taken.course, taken.section) &&
          std::ranges::count(chosen, ListSection(taken.course, taken.section)))
        file.add(layout, {options, student, taken});
  if (File_Replace(*path, file.text()) != noErr) WarningBox("An error occurred opening the AIMSWeb data file.");
}
}  // namespace
}  // namespace exports

void ExportAIMSWebData() {
  using namespace exports;
  if (!mayExport({Right::StudentGeneralData, Right::Schedules, Right::Sensitive})) return;
  AIMSWebOptions options;
  CourseSectionSelection classes;
  if (AIMSWebOptionsDialog(options) && LoadCourseData() && LoadAllTeachersAndRooms() &&
      CourseSectionInfoDialog(classes, SectionsNeeded::AtLeastOne))
    ExportAIMSWebStudents(options, classes.sections);
}
