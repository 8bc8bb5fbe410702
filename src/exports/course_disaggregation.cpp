#include "exports/course_disaggregation.h"

#include "exports/export_files.h"
#include "exports/school_classes.h"
#include "reports/table_report.h"
#include "scheduling/loads/load_print_options.h"
#include "scheduling/loads/sex_count.h"
#include "session/codes/student_codes.h"
#include "session/course_table.h"
#include "staff/teachers_rooms.h"
#include "state/iowa/race_translation.h"
#include "students/runs/student_run.h"

namespace exports {
namespace {
struct RaceColumn {
  std::string letter, heading;  // on paper, in the file
  std::function<bool(const RunStudent&)> has;
};
struct RaceColumns {
  std::vector<RaceColumn> columns;
  std::vector<const char*> legend;
};

RaceColumns byAnswers() {
  const auto yes = [](std::uint8_t StudentContactRef::*answer) {
    return [answer](const RunStudent& s) { return IsYesCode(s.contacts->*answer); };
  };
  return {{{"H", "Hispanic-Latino", yes(&StudentContactRef::EthnicityHispanic)},
           {"I", "AmericanIndian", yes(&StudentContactRef::EthnicityIndian)},
           {"A", "Asian", yes(&StudentContactRef::EthnicityAsian)},
           {"B", "Black", yes(&StudentContactRef::EthnicityBlack)},
           {"P", "PacificIslander", yes(&StudentContactRef::EthnicityPacificIslander)},
           {"W", "White", yes(&StudentContactRef::EthnicityWhite)}},
          {"H - Hispanic-Latino", "I - American Indian or Alaskan Native", "A - Asian", "B - Black - African American",
           "P - Hawaiian or Pacific Islander", "W - White"}};
}

RaceColumns byLegacyCodes(const RaceLetters& letters) {
  RaceColumns races{{},
                    {"I - American Indian or Alaskan Native", "A - Asian or Pacific Islander", "H - Hispanic-Latino",
                     "B - Black - African American", "C - Caucasian"}};
  for (int code = 1; const char letter : letters) {
    races.columns.push_back({{letter}, {letter}, [code](const RunStudent& s) { return s.summary->Race == code; }});
    ++code;
  }
  return races;
}

struct Counts {
  int course = 0;
  scheduling::SexCount students;
  std::array<int, 6> races{};
  int iep = 0, free = 0, reduced = 0;
};

// A student counts once for each section.
std::vector<Counts> count(const StudentRun& run, const LoadPrintOptions& options, const RaceColumns& races) {
  std::vector<Counts> byCourse(CourseCount);
  for (const RunStudent& student : scheduling::members(run, options.fromGrade, options.toGrade)) {
    for (const auto [course, section] : classesOf(*student.grades)) {
      if (!IsSectionActive(course, section) || !TermsOverlap(options.term, GetSectionTermCode(course, section)))
        continue;
      Counts& counts = byCourse[course];
      counts.course = course;
      counts.students.add(*student.summary);
      for (std::size_t n = 0; n < races.columns.size(); ++n) counts.races[n] += races.columns[n].has(student);
      counts.iep += student.general->IepValue == 1 || student.general->IepValue == 2;
      counts.free += student.lunch->LunchStatus == 'F';
      counts.reduced += student.lunch->LunchStatus == 'R';
    }
  }
  std::vector<Counts> taken;
  for (const int course : scheduling::coursesInOrder(options.sort))
    if (byCourse[course].course) taken.push_back(byCourse[course]);
  return taken;
}

enum class Output { Paper, File };
std::vector<ListColumn<Counts>> columnsFor(Output output, const RaceColumns& races) {
  const bool paper = output == Output::Paper;
  std::vector<ListColumn<Counts>> columns{
      {paper ? "#" : "Number", 4, Align::Right, [](const Counts& c) { return num(c.course); }},
      {paper ? "Course Name" : "Name", 24, Align::Left,
       [](const Counts& c) { return allCourses[c.course].CourseName.str(); }},
      {paper ? "Tot" : "Total", 5, Align::Right, [](const Counts& c) { return Fmt("%3d", c.students.both()); }}};
  const auto add = [&](std::string title, std::function<int(const Counts&)> figure) {
    columns.push_back({std::move(title), 5, Align::Right, [figure](const Counts& c) { return num(figure(c)); }});
  };
  add("Male", [](const Counts& c) { return c.students.male; });
  add(paper ? "Fem" : "Female", [](const Counts& c) { return c.students.female; });
  for (std::size_t n = 0; n < races.columns.size(); ++n)
    add(paper ? races.columns[n].letter : races.columns[n].heading, [n](const Counts& c) { return c.races[n]; });
  add("IEP", &Counts::iep);
  if (!MayRead(Right::Sensitive)) return columns;  // in a small class, a count reveals who it is
  if (paper) {
    add("Free", &Counts::free);
    add("Reduced", &Counts::reduced);
  } else {
    add("F/R", [](const Counts& c) { return c.free + c.reduced; });
  }
  return columns;
}

std::vector<ReportLine> titlesBeside(const std::vector<const char*>& legend, const LoadPrintOptions& options) {
  constexpr int legendAt = 66;
  std::vector<std::string> titles{Fmt("Course Disaggregation Data for %s.", TermNames[options.term]), "",
                                  Fmt("Grade levels %d through %d.", options.fromGrade, options.toGrade)};
  titles.resize(legend.size());
  std::vector<ReportLine> lines;
  for (std::size_t n = 0; n < legend.size(); ++n)
    lines.push_back({ReportText{titles[n]}, ReportText{legend[n], legendAt}});
  return lines;
}

void CourseDisaggregationData(const LoadPrintOptions& options) {
  RaceColumns races = byAnswers();
  if (options.LegacyRaceCodes) {
    const std::optional<RaceLetters> letters = SRIPreferencesDialog();
    if (!letters) return;
    races = byLegacyCodes(*letters);
  }
  const auto run = StudentRun::load(Rows::General | Rows::Contacts | Rows::Lunch | Rows::Schedules);
  if (!run) return;
  const std::vector<Counts> courses = count(*run, options, races);
  const auto ExportCourseDisaggregation = [&] {
    WriteTextFile(columnsFor(Output::File, races), courses, "Course_Disaggregation_Export.tab", "\r",
                  ErrorCreatingTextFile);
  };
  TableReport<Counts> report(columnsFor(Output::Paper, races),
                             {.name = "Course Disaggregation Data",
                              .titles = titlesBeside(races.legend, options),
                              .none = "No student in these grades has a class in this term.",
                              .textFile = ExportCourseDisaggregation});
  report.add(courses);
  report.preview();
}
}  // namespace
}  // namespace exports

void CourseDisaggregationCommand() {
  if (!exports::mayExport({Right::Schedules, Right::StudentGeneralData})) return;
  const auto options = CourseDisaggregationOptionsDialog();
  if (options && LoadForCourseReport()) exports::CourseDisaggregationData(*options);
}
