#include "sample.h"
#include "sql/tables/Sql_EnrollmentHistoryV3.h"

static bool addEnrollment(Sample& sample) {
  Random& random = sample.random;
  const int last = static_cast<int>(sample.days.size()) - 1;
  const auto date = [&](int day) { return sample.days[static_cast<std::size_t>(day)]; };
  sample.stays.assign(sample.students.size(), {0, last});
  ByStuRefNum<EnrollmentHistoryRecord> histories;
  for (std::size_t n = 1; n < sample.students.size(); ++n) {
    const StudentsRow& s = sample.students[n];
    Stay& stay = sample.stays[n];
    if (random.percent(4)) stay.first = random.from(3, last - 30);
    if (!s.IsMember) stay.last = random.from(stay.first + 10, last - 5);
    EnrollmentHistoryRecord here{.ResidentDistrict = s.ResidentDistrict,
                                 .ResidentCounty = s.County,
                                 .FTE = s.FTE,
                                 .EntryCode = 1,
                                 .EntryDate = date(stay.first)};
    if (!s.IsMember) {
      here.ExitCode = 1;  // to another school
      here.ExitDate = date(stay.last);
    }
    auto& history = histories[s.StuRefNum];
    if (s.IsMember && stay.first == 0 && random.percent(1)) {  // went away and came back
      EnrollmentHistoryRecord earlier = here;
      earlier.ExitCode = 1;
      earlier.ExitDate = date(random.from(10, 40));
      here.EntryDate = date(random.from(60, 120));
      history.push_back(earlier);
    }
    history.push_back(here);
  }
  return SqlSucceeded(SqlWriteStudents_EnrollmentHistoryV3(sample.errors, histories));
}

const SampleStep step{"enrollment", {"students"}, addEnrollment};
