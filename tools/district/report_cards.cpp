// Formatting options and messages of report cards, and a few teachers' progress reports in the folder "Grades Drop".
#include "grades/report_cards/format_options.h"
#include "progress_file.h"
#include "sample.h"
#include "session/course_table.h"
#include "sql/names.h"

namespace {
constexpr int teachersWithFiles = 3, reportDay = 24;

ReportCardMessagesRec messages() {
  ReportCardMessagesRec made{{true, "Conferences are next Thursday from 4 to 8 pm.  We look forward to seeing you."}};
  made.forAGrade[0] = {true, "Please read with your child for ten minutes every day."};
  made.forAGrade[8] = {true, "Registration for the high school begins in March."};
  made.forAGrade[12] = {true, "Seniors: order your cap and gown in the office."};
  return made;
}

std::string assignments(Sample& sample) {
  constexpr const char* names[] = {"Reading log", "Worksheet 1", "Chapter 1 quiz", "Group project", "Unit test"};
  constexpr int points = 20;
  std::string lines;
  int sum = 0;
  for (int day = 4; const char* name : names) {
    const int score = sample.random.from(13, points);
    sum += score;
    lines += Fmt(" \t \t%s\t1\t%d\t%s\t%d\t%d%%\r", name, points, Date_ToText(sample.days[day]).c_str(), score,
                 100 * score / points);
    day += 4;
  }
  const char letter = "DCBA"[std::clamp(sum / 10 - 6, 0, 3)];
  return Fmt(" \rPresent Grade : %d%% %c\r \r \t \tAssignment\tWeight\tPts Poss\tDate\tScore\tPercent\r", sum, letter) +
         lines;
}

bool addProgressFiles(Sample& sample, const School& school, const SchedGradesByStuRefNum& schedules) {
  if (!LoadCourseData()) return false;
  std::map<int, std::vector<ProgressBody>> byTeacher;
  for (const int student : Sample_StudentsOf(sample, school)) {
    const auto schedule = schedules.find(sample.students[student].StuRefNum);
    if (schedule == schedules.end()) continue;
    for (const ScheduleSlot& slot : schedule->second.slots) {
      const int teacher = GetSectionTeacher(slot.course, slot.section).value_or(0);
      if (teacher < 1 || teacher > teachersWithFiles || byTeacher[teacher].size() == 1000 ||
          !TermEndsBy(Term::Sem1, GetSectionTermCode(slot.course, slot.section)))
        continue;
      const char* flags = sample.random.percent(70) ? "10" : "01";
      byTeacher[teacher].push_back({student,
                                    Fmt("V2\t%d\t%d\t%d\tQuarter 1\t0\t0\t%s", student, teacher, slot.course, flags),
                                    assignments(sample)});
    }
  }
  const fs::path folder = sample.order.settings / "Grades Drop";
  std::error_code ignored;  // writing then fails, and says why
  fs::create_directories(folder, ignored);
  return std::ranges::all_of(byTeacher, [&](const auto& each) {
    return File_ReportOSError(
        File_Replace(folder / Fmt("%03d%02dQuarter 1.pr7", school.number, each.first),
                     ProgressFile_Bytes(sample.days[reportDay],
                                        {"Works well in class", "Needs to hand in work on time"}, each.second)));
  });
}

bool addReportCards(Sample& sample) {
  SqlErrorList& e = sample.errors;
  const RCFormatOptions format = DefaultRCFormatOptions();
  SchedGradesByStuRefNum schedules;
  if (!SqlSucceeded(LoadFileIntoMem_ScheduleGrades(e, schedules, ScheduleColumns::Tally))) return false;
  for (const School& school : sample.schools) {
    RegisterSysInfoTables(school.number, sample.order.year);
    RegisterBuildingTables(school.number, sample.order.year);
    if (!SqlSucceeded(SqlWriteAll_SysInfo_RCFormatOptions(e, format)) ||
        !SqlSucceeded(SqlWriteAll_SysInfo_RCFormatOptionsHeaders(e, format.headings)) ||
        !SqlSucceeded(SqlWriteAll_ReportCardMessages(e, messages())) ||
        (!sample.order.settings.empty() && !addProgressFiles(sample, school, schedules)))
      return false;
  }
  return true;
}
}  // namespace

const SampleStep step{"report cards", {"schedules"}, addReportCards};
