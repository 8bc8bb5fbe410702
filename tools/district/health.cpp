// The health office: screenings, conditions, immunizations, and the papers of athletes.
#include <algorithm>
#include <set>

#include "sample.h"
#include "sql/tables/Sql_Activities.h"
#include "sql/tables/Sql_HealthHistory.h"

namespace {
enum Type : std::uint8_t {
  Vision = 1,
  Hearing = 3,
  Physical = 8,
  Permission = 13,
  EmergencyPlan = 15,
  Condition = 21,
  Medicine = 22,
  Exemption = 23
};
constexpr Seconds1904 day = 86'400;

struct Illness {
  int perThousand, category, condition, medicine;
  const char* comment;
  const char* plan = nullptr;  // what to do in an emergency
};
constexpr Illness illnesses[] = {
    {110, 12, 1204, 0, "Wears glasses"},
    {75, 3, 301, 4, "Inhaler in the office"},
    {55, 4, 402, 6, "Takes medicine at noon"},
    {30, 2, 204, 8, "Peanuts and tree nuts", "EpiPen in the office. Call 911, then the parents"},
    {12, 2, 201, 8, "Bee stings", "EpiPen in the backpack and in the office"},
    {15, 19, 1904, 11, "Migraine, rests in a dark room"},
    {5, 9, 901, 7, "Checks blood sugar before lunch", "Juice when below 70. Never leave alone"},
    {6, 21, 2102, 12, "Last seizure two years ago", "Time it. Call 911 after five minutes"},
    {8, 11, 1104, 0, "Sits in the front row"}};

struct Vaccine {
  const char* name;
  std::vector<int> months;  // the age at each dose
};
const Vaccine vaccines[] = {{"Hepatitis B", {0, 2, 6}},   {"DTaP", {2, 4, 6, 15, 54}},
                            {"Polio", {2, 4, 6, 54}},     {"MMR", {12, 54}},
                            {"Varicella", {12, 54}},      {"Tdap", {134}},
                            {"Meningococcal", {135, 195}}};

struct Office {
  std::vector<HealthHistoryRec> history;
  std::vector<ImmunizationRec> immunizations;
  std::vector<HealthNoteRec> notes;
};

FixedText<2> gradeText(int grade) { return grade == 0 ? "KG" : Fmt("%02d", grade); }
Seconds1904 birthday(const StudentsRow& s) { return Date_RecordToSeconds({s.BirthYear, s.BirthMonth, s.BirthDate}); }

void screen(Sample& sample, const StudentsRow& s, Seconds1904 since, Office& office) {
  static constexpr const char* sight[] = {"20/20", "20/20", "20/25", "20/30", "20/40", "20/60"};
  Random& random = sample.random;
  for (const int grade : {0, 1, 3, 5, 7, 10}) {
    const int year = sample.order.year - (s.Grade - grade);
    const Seconds1904 date =
        Date_RecordToSeconds({static_cast<std::int16_t>(year), 10, static_cast<std::int16_t>(random.from(2, 20))});
    if (grade > s.Grade || date < since || random.percent(3)) continue;
    HealthHistoryRec vision{.StuRefNum = s.StuRefNum, .RecordType = Vision, .Date = date, .Grade = gradeText(grade)};
    vision.FieldA = random.commonOf(sight);
    vision.FieldB = random.commonOf(sight);
    if (vision.FieldA == "20/60" || vision.FieldB == "20/60") vision.Comment = "Referred to an eye doctor";
    office.history.push_back(vision);
    const bool again = random.percent(3);
    office.history.push_back({.StuRefNum = s.StuRefNum,
                              .RecordType = Hearing,
                              .FieldA = "Pass",
                              .FieldB = again ? "Rescreen" : "Pass",
                              .Date = date,
                              .Grade = gradeText(grade)});
  }
}

void diagnose(Sample& sample, const StudentsRow& s, Seconds1904 since, Office& office) {
  const auto add = [&](Type type, const std::string& a, const std::string& b, const char* comment) {
    office.history.push_back({.StuRefNum = s.StuRefNum,
                              .RecordType = type,
                              .FieldA = a,
                              .FieldB = b,
                              .Date = since,
                              .Grade = gradeText(s.Grade),
                              .Comment = comment});
  };
  for (const Illness& illness : illnesses) {
    if (sample.random.below(1000) >= illness.perThousand) continue;
    add(Condition, Fmt("%d", illness.category), Fmt("%d", illness.condition), illness.comment);
    if (illness.medicine) add(Medicine, Fmt("%d", illness.medicine), "", "");
    if (illness.plan) add(EmergencyPlan, "", "", illness.plan);
  }
}

void immunize(Sample& sample, const StudentsRow& s, Office& office) {
  Random& random = sample.random;
  if (random.percent(2)) {
    office.history.push_back({.StuRefNum = s.StuRefNum,
                              .RecordType = Exemption,
                              .FieldA = "1",
                              .Date = sample.days[0],
                              .Grade = gradeText(s.Grade)});
    return;
  }
  const bool behind = random.percent(4);
  for (const Vaccine& vaccine : vaccines)
    for (std::int16_t dose = 1; const int months : vaccine.months) {
      const Seconds1904 date =
          birthday(s) + (static_cast<Seconds1904>(months) * 61 / 2 + static_cast<Seconds1904>(random.below(25))) * day;
      if (date < sample.days[0] && !(behind && months > 12))
        office.immunizations.push_back({s.StuRefNum, vaccine.name, dose, date, ""});
      ++dose;
    }
}

// Students in a sport this year should have a physical exam and the parents' permission. Some are late.
bool athletes(Sample& sample, Office& office) {
  std::vector<ActivityYearDef> active;
  if (!SqlSucceeded(SqlFetchAll_Activities_YearSpecificDefs(sample.errors, active))) return false;
  std::set<std::uint32_t> students;
  for (const ActivityYearDef& activity : active) {
    if (activity.SchoolYear != sample.order.year || !activity.PhysicalDate) continue;
    std::vector<StudentActivityRec> roster;
    if (!SqlSucceeded(SqlFetchByActivityIDAndYear_Activities_Student(sample.errors, roster, activity.ActivityID,
                                                                     activity.SchoolYear)))
      return false;
    for (const StudentActivityRec& member : roster) students.insert(member.StuRefNum);
  }
  const auto summer = [&](int year) {
    return Date_RecordToSeconds(
        {static_cast<std::int16_t>(year), 7, static_cast<std::int16_t>(sample.random.from(5, 31))});
  };
  for (const std::uint32_t student : students) {
    if (!sample.random.percent(4))
      office.history.push_back(
          {.StuRefNum = student, .RecordType = Physical, .Date = summer(sample.order.year - sample.random.below(4))});
    if (!sample.random.percent(6))
      office.history.push_back({.StuRefNum = student, .RecordType = Permission, .Date = summer(sample.order.year)});
  }
  return true;
}

void visit(Sample& sample, const StudentsRow& s, Stay stay, Office& office) {
  static constexpr const char* notes[] = {
      "Headache. Rested for 20 minutes, back to class.", "Temperature 101.2. Mother picked the student up.",
      "Scraped knee at recess. Washed and bandaged.",    "Stomach ache. Had not eaten breakfast.",
      "Nosebleed, stopped after ten minutes.",           "Twisted ankle in gym class. Ice, parents were called."};
  while (sample.random.percent(9))
    office.notes.push_back(
        {s.StuRefNum, Sample_Time(sample, sample.random.from(stay.first, stay.last), 8, 15), sample.random.of(notes)});
}
}  // namespace

static bool addHealth(Sample& sample) {
  Office office;
  for (std::size_t n = 1; n < sample.students.size(); ++n) {
    const StudentsRow& s = sample.students[n];
    const Seconds1904 since = sample.contacts[n].EntryDateDistrict;
    screen(sample, s, since, office);
    diagnose(sample, s, since, office);
    immunize(sample, s, office);
    visit(sample, s, sample.stays[n], office);
  }
  for (const School& school : sample.schools) {
    RegisterBuildingTables(school.number, sample.order.year);
    if (!athletes(sample, office)) return false;
  }
  return SqlSucceeded(SqlInsert_HealthHistory(sample.errors, office.history)) &&
         SqlSucceeded(SqlInsert_Immunizations(sample.errors, office.immunizations)) &&
         SqlSucceeded(SqlInsert_HealthNotes(sample.errors, office.notes));
}

const SampleStep step{"health", {"enrollment"}, addHealth};
