#include "activities/reports/activities_query.h"

#include <algorithm>

#include "activities/activity_rules.h"
#include "activities/name_picker.h"
#include "platform/fields.h"
#include "reports/file_layout.h"
#include "reports/table_report.h"
#include "session/session.h"
#include "session/student_index.h"
#include "students/student_values.h"

namespace activities {
namespace {
using Options = ActivitiesQueryOptions;
constexpr const char* nothingMatched = "No records matched this query.";
constexpr const char* complianceTitle = "Physical Exam/Parent Permission Compliance";
constexpr int rightColumn = 60, dateColumn = 88;

struct Row {
  int number;
  std::string name, grade;
  FixedText<4> activityID = {};
  std::string activity = {};
  Compliance compliance = {};
};
using Columns = std::vector<ListColumn<Row>>;

std::string markText(Compliance::Mark mark) {
  return mark == Compliance::Has ? "Yes" : mark == Compliance::Lacks ? "___" : "n/a";
}

const ListColumn<Row> numberColumn{"Student ID", 0, {}, [](const Row&row) { return std::to_string(row.number); }},
    nameColumn{"Student Name", 31, Align::Left, &Row::name}, gradeColumn{"Grade", 6, Align::Left, &Row::grade},
    activityColumn{"Activity", 32, Align::Left, &Row::activity},
    physicalColumn{"Has\nPhysical", 9, Align::Left, [](const Row&row) { return markText(row.compliance.physical); }},
    permissionColumn{"Has\nPermission", 11, Align::Left,
                     [](const Row&row) { return markText(row.compliance.permission); }};

Row rowOf(const StudentSummaryRecord& student, std::string grade) {
  return {student.StudentID, FormatStudentName_LastFirst(student), std::move(grade)};
}

bool sortOrTellOfNone(std::vector<Row>& rows) {
  std::ranges::stable_sort(rows, [](const Row& a, const Row& b) { return Str_CompareNoCase(a.name, b.name) < 0; });
  if (rows.empty()) WarningBox(nothingMatched);
  return !rows.empty();
}

std::optional<HealthHistory> loadHealth() {
  return HealthHistory::load(std::array{HealthType::PhysicalExam, HealthType::ParentPermission});
}

// This year's records of active activities that `takes` accepts; it may add to the row. None: the user knows why.
using Takes = std::function<bool(const StudentActivityRec&, const ActivityYearDef&, Row&)>;
std::optional<std::vector<Row>> selectRecords(const ActivityDefs& activities, const Takes& takes) {
  const std::optional<StudentActivities> records = ReadAllStudentActivities();
  if (!records) return {};
  std::vector<Row> rows;
  for (const StudentActivityRec& record : *records) {
    const int student = record.Year == CurrentSchoolYear ? MemList_FindStudent(record.StuRefNum) : 0;
    const ActivityYearDef* year = student ? activities.inYear(record.ActivityID, CurrentSchoolYear) : nullptr;
    if (!year || !activities.find(record.ActivityID)) continue;
    Row row = rowOf(MemoryList[student], record.Grade.str());
    row.activityID = record.ActivityID;
    row.activity = activities.nameOf(record.ActivityID);
    if (takes(record, *year, row)) rows.push_back(std::move(row));
  }
  if (!sortOrTellOfNone(rows)) return {};
  return rows;
}

void previewByActivity(const std::vector<Row>& rows, const ActivityDefs& activities, const Columns& columns,
                       const std::function<std::vector<ReportLine>(const ActivityDef&)>& titlesOf) {
  TableReport<Row> report(columns, {.name = "Activities Query"});
  for (const ActivityDef& activity : activities.active()) {
    if (!std::ranges::count(rows, activity.ActivityID, &Row::activityID)) continue;
    report.newPage(titlesOf(activity));
    for (const Row& row : rows)
      if (row.activityID == activity.ActivityID) report.add(row);
  }
  report.preview();
}

void preview(const std::vector<Row>& rows, const Columns& columns, ReportDescription description) {
  TableReport<Row> report(columns, std::move(description));
  report.add(rows);
  report.preview();
}

void writeComplianceFile(const std::vector<Row>& rows) {
  const std::optional<fs::path> path = AskOutputFile("Compliance_Query", "Save Text file as:");
  if (!path) return;
  FileWriter file(Join::Tab, "\r");
  file.add({"Student ID", "Student Name", "Grade", "Activity", "Physical", "Permission"});
  for (const Row& row : rows)  // a tab ends each line except the heading
    file.add({numberColumn.text(row), row.name, row.grade, row.activity, physicalColumn.text(row),
              permissionColumn.text(row), ""});
  file.save(*path, IoErrorCreatingTextFile);
}

void RunActivityComplianceQuery(const Options& options, const ActivityDefs& activities) {
  const std::optional<HealthHistory> health = loadHealth();
  if (!health) return;
  const auto rows =
      selectRecords(activities, [&](const StudentActivityRec& record, const ActivityYearDef& year, Row& row) {
        row.compliance = ComplianceOf(*health, record.StuRefNum, year.PhysicalDate, year.ParentPermDate);
        return row.compliance.lacksOne();
      });
  if (!rows) return;
  if (options.sort == Options::ByStudent)
    return preview(*rows, {nameColumn, gradeColumn, activityColumn, physicalColumn, permissionColumn},
                   {.name = "Activities Query",
                    .titles = {complianceTitle + std::string("          Sort by Student Name")},
                    .textFile = [&] { writeComplianceFile(*rows); }});
  previewByActivity(
      *rows, activities, {nameColumn, gradeColumn, physicalColumn, permissionColumn}, [&](const ActivityDef& activity) {
        const ActivityYearDef& year = *activities.inYear(activity.ActivityID, CurrentSchoolYear);
        const auto cutoff = [](Seconds1904 date) {
          return ReportText{date ? Date_ToText(date, true) : "(none)", dateColumn};
        };
        return std::vector<ReportLine>{
            {{complianceTitle, 0}, {activity.ActivityName.str(), rightColumn, Align::Left, Bold}},
            {{"Sort by Activity Name", 0}, {"Physical Exam Cutoff Date:", rightColumn}, cutoff(year.PhysicalDate)},
            {{"Parent Permission Cutoff Date:", rightColumn}, cutoff(year.ParentPermDate)}};
      });
}

void RunCommendationQuery(const Options& options, const ActivityDefs& activities) {
  const auto rows = selectRecords(activities, [&](const StudentActivityRec& record, const ActivityYearDef&, Row&) {
    return std::ranges::count(record.CommendationIDs, options.commendation.CommendationID) > 0;
  });
  if (!rows) return;
  const std::string title =
      "Special Commendation: " + options.commendation.CommendationName.str() + "          Sort by ";
  if (options.sort == Options::ByStudent)
    return preview(*rows, {nameColumn, gradeColumn, activityColumn},
                   {.name = "Activities Query", .titles = {title + "Student Name"}});
  previewByActivity(*rows, activities, {nameColumn, gradeColumn}, [&](const ActivityDef& activity) {
    return std::vector<ReportLine>{
        ReportLine{{title + "Activity Name", 0}, {activity.ActivityName.str(), 0, Align::Right, Bold}}};
  });
}

void RunComplianceQuery(const Options& options) {
  const std::optional<HealthHistory> health = loadHealth();
  if (!health) return;
  const Seconds1904 physical = options.physicalCutoff, permission = options.permissionCutoff;
  std::vector<Row> rows;
  for (const int student : StuIndex_BuildForGrade(AllGrades, true)) {
    Row row = rowOf(MemoryList[student], GradeCodeText(MemoryList[student].Grade));
    row.compliance = ComplianceOf(*health, StuRefNumOf(student), physical, permission);
    if (row.compliance.lacksOne()) rows.push_back(std::move(row));
  }
  if (!sortOrTellOfNone(rows)) return;
  Columns columns{nameColumn, gradeColumn};
  std::vector<ReportLine> titles{!permission ? "Physical Exam Compliance"
                                 : !physical ? "Parent Permission Compliance"
                                             : complianceTitle};
  if (physical) {
    columns.push_back(physicalColumn);
    titles[0].texts.insert(titles[0].texts.end(),
                           {{"Physical cutoff date:", rightColumn}, {Date_ToText(physical, true), dateColumn}});
  }
  if (permission) {
    columns.push_back(permissionColumn);
    titles.push_back({{"Permission cutoff date:", rightColumn}, {Date_ToText(permission, true), dateColumn}});
  }
  preview(rows, columns, {.name = "Compliance Query", .titles = titles});
}

constexpr int form = 300, kindCount = 5;
constexpr ItemId firstKind = 2401, firstSort = 2406, sortGroup = 2503, selectButton = 1061, commendationLabel = 2701;
constexpr ItemId physicalField = 1101, permissionField = 1102;

bool asksPhysical(Options::Kind kind) { return kind == Options::Physical || kind == Options::PhysicalAndPermission; }
bool asksPermission(Options::Kind kind) {
  return kind == Options::Permission || kind == Options::PhysicalAndPermission;
}

void showKind(Options::Kind kind) {
  Radio_Check(firstKind, kind);
  DlgItem_Show(physicalField, asksPhysical(kind));
  DlgItem_Show(permissionField, asksPermission(kind));
  DlgItem_Show(sortGroup, !asksPhysical(kind) && !asksPermission(kind));
}

bool takeCutoff(ItemId field, bool asked, Seconds1904& cutoff) {
  constexpr const char* noDate = "Enter the cutoff date as mm/dd/yy or mm/dd/yyyy.";
  const DateRule rule{.year = CurrentSchoolYear, .blank = false, .rollOver = true};
  cutoff = 0;
  if (!asked || FieldText_Date(field, rule, cutoff) == Typed::Valid) return true;
  DlgItem_Refuse(field, FieldText_DateRefusal(field, rule, noDate));
  return false;
}

bool takeOptions(Options& options) {
  options.sort = static_cast<Options::Sort>(Radio_Get(firstSort, 2));
  if (options.kind == Options::Commendations && options.commendation.CommendationID.empty()) {
    WarningBox(
        "No special commendation is selected.  Click on the Special Commendations button and select a commendation "
        "from the list.");
    return false;
  }
  return takeCutoff(physicalField, asksPhysical(options.kind), options.physicalCutoff) &&
         takeCutoff(permissionField, asksPermission(options.kind), options.permissionCutoff);
}

bool ActivitiesQueryDialog(Options& options, const std::vector<CommendationDef>& commendations) {
  const DlgScope dialog(form);
  Radio_Check(firstSort, options.sort);
  DlgItem_SetTextNoFocus(commendationLabel, "");
  showKind(options.kind);
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return false;
    if (hit == OK && takeOptions(options)) return true;
    if (hit >= firstKind && hit < firstKind + kindCount) {
      options.kind = static_cast<Options::Kind>(Radio_Get(firstKind, kindCount));
      showKind(options.kind);
      if (asksPhysical(options.kind) || asksPermission(options.kind))
        DlgItem_SelectText(asksPhysical(options.kind) ? physicalField : permissionField);
    } else if (hit == selectButton) {
      if (const auto chosen = SelectCommendationDialog(commendations)) {
        options.commendation = *chosen;
        options.kind = Options::Commendations;
        DlgItem_SetTextNoFocus(commendationLabel, chosen->CommendationName);
        showKind(options.kind);
      }
    }
  }
}
}  // namespace
}  // namespace activities

void RunActivitiesQuery(const ActivitiesQueryOptions& options) {
  using namespace activities;
  if (!MemList_Follow()) return;
  if (asksPhysical(options.kind) || asksPermission(options.kind)) return RunComplianceQuery(options);
  if (const std::optional<ActivityDefs> definitions = ActivityDefs::load())
    (options.kind == Options::Commendations ? RunCommendationQuery : RunActivityComplianceQuery)(options, *definitions);
}

void ActivitiesQueryCommand() {
  const auto commendations = MayOpenActivities() ? GetCommendationDefs() : std::nullopt;
  ActivitiesQueryOptions options;
  if (commendations && activities::ActivitiesQueryDialog(options, *commendations)) RunActivitiesQuery(options);
}
