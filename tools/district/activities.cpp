// Teams and clubs, and who has been in them, for older students since they came to the school.
#include <map>

#include "sample.h"
#include "sql/tables/Sql_Activities.h"

namespace {
struct Activity {
  const char *id, *name;
  int lowest, highest;  // grades
  char sex;             // 0: both
  int percent;          // of those students
  bool sport;
};
constexpr Activity activities[] = {{"FB", "Football", 7, 12, 'M', 24, true},
                                   {"VB", "Volleyball", 7, 12, 'F', 20, true},
                                   {"XC", "Cross Country", 7, 12, 0, 6, true},
                                   {"GBB", "Girls Basketball", 7, 12, 'F', 15, true},
                                   {"BBB", "Boys Basketball", 7, 12, 'M', 16, true},
                                   {"WR", "Wrestling", 7, 12, 'M', 10, true},
                                   {"TR", "Track and Field", 7, 12, 0, 14, true},
                                   {"SB", "Softball", 7, 12, 'F', 12, true},
                                   {"BS", "Baseball", 7, 12, 'M', 13, true},
                                   {"GLF", "Golf", 9, 12, 0, 5, true},
                                   {"BND", "Band", 5, 12, 0, 22, false},
                                   {"CHR", "Choir", 4, 12, 0, 20, false},
                                   {"DRM", "Drama", 9, 12, 0, 9, false},
                                   {"SPE", "Speech", 8, 12, 0, 5, false},
                                   {"FFA", "FFA", 9, 12, 0, 14, false},
                                   {"NHS", "National Honor Society", 10, 12, 0, 12, false},
                                   {"YB", "Yearbook", 9, 12, 0, 5, false},
                                   {"SC", "Student Council", 4, 12, 0, 5, false},
                                   {"MC", "Math Club", 4, 8, 0, 7, false},
                                   {"SP", "Safety Patrol", 5, 6, 0, 15, false}};

struct Award {
  const char *id, *name;
  int percent;  // of the members in grades 9 to 12
};
constexpr Award awards[] = {{"LTR", "Letter", 45},        {"CPT", "Captain", 5}, {"MVP", "Most Valuable", 2},
                            {"ACF", "All-Conference", 6}, {"OFF", "Officer", 9}, {"SUP", "Superior Rating", 10}};
constexpr bool fits(const Activity& activity, std::size_t award) { return activity.sport ? award < 4 : award > 3; }

using Rosters = std::map<std::pair<std::string_view, std::int16_t>, std::vector<StudentActivityRec>>;

void join(Sample& sample, const School& school, const StudentsRow& s, const Activity& activity, Rosters& rosters) {
  Random& random = sample.random;
  const int first = std::max(activity.lowest, school.lowest);
  for (int grade = s.Grade; grade >= first; --grade) {
    const auto year = static_cast<std::int16_t>(sample.order.year - (s.Grade - grade));
    StudentActivityRec record{
        .StuRefNum = s.StuRefNum, .Year = year, .ActivityID = activity.id, .Grade = Fmt("%d", grade)};
    for (std::size_t n = 0; n < std::size(awards); ++n)
      if (grade >= 9 && fits(activity, n) && random.percent(awards[n].percent))
        record.CommendationIDs.push_back(awards[n].id);
    if (activity.sport && random.percent(4)) record.Comment = "Injured, did not finish the season";
    rosters[{activity.id, year}].push_back(record);
    if (random.percent(25)) return;  // began in this grade
  }
}

bool writeDefinitions(Sample& sample, const School& school, const std::vector<const Activity*>& offered) {
  const std::vector<std::string> teachers = Sample_TeachersOf(sample, school);
  std::vector<ActivityDef> defs;
  std::vector<CommendationDef> commendations;
  for (const Award& award : awards) commendations.push_back({award.id, award.name});
  for (const Activity* activity : offered) {
    defs.push_back({activity->id, activity->name, {}});
    for (std::size_t n = 0; n < std::size(awards); ++n)
      if (fits(*activity, n)) defs.back().CommendationIDs.push_back(awards[n].id);
  }
  for (int year = sample.order.year - (school.highest - school.lowest); year <= sample.order.year; ++year) {
    const auto july = [&](int of) { return Date_RecordToSeconds({static_cast<std::int16_t>(of), 7, 1}); };
    std::vector<ActivityYearDef> active;
    for (const Activity* activity : offered) {
      active.push_back({activity->id, sample.random.of(teachers), static_cast<std::int16_t>(year)});
      if (!activity->sport) continue;
      active.back().PhysicalDate = july(year - 2);  // an exam is good for three seasons
      active.back().ParentPermDate = july(year);
    }
    if (!SqlSucceeded(SqlWriteYear_Activities_YearSpecificDefs(sample.errors, static_cast<std::int16_t>(year), active)))
      return false;
  }
  return SqlSucceeded(SqlWriteAll_Activities_Defs(sample.errors, defs)) &&
         SqlSucceeded(SqlWriteAll_Activities_Commendations(sample.errors, commendations));
}
}  // namespace

static bool addActivities(Sample& sample) {
  AllOrNothing writing;
  for (const School& school : sample.schools) {
    RegisterBuildingTables(school.number, sample.order.year);
    std::vector<const Activity*> offered;
    for (const Activity& activity : activities)
      if (activity.lowest <= school.highest && activity.highest >= school.lowest) offered.push_back(&activity);
    if (!writeDefinitions(sample, school, offered)) return false;
    Rosters rosters;
    for (const int student : Sample_StudentsOf(sample, school)) {
      const StudentsRow& s = sample.students[static_cast<std::size_t>(student)];
      for (const Activity* activity : offered)
        if (s.Grade >= activity->lowest && s.Grade <= activity->highest &&
            (!activity->sex || activity->sex == s.Gender) && sample.random.percent(activity->percent))
          join(sample, school, s, *activity, rosters);
    }
    for (const auto& [roster, records] : rosters)
      if (!SqlSucceeded(SqlWriteRoster_Activities_Student(sample.errors, roster.first, roster.second, records)))
        return false;
  }
  return SqlSucceeded(writing.commit(sample.errors));
}

const SampleStep step{"activities", {"enrollment"}, addActivities};
