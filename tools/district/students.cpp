// Families with their children: a school shows brothers and sisters at one address, not random names.
#include <algorithm>
#include <map>

#include "sample.h"
#include "students/district_defaults.h"

namespace {
struct Child {
  int grade;
  char sex;
  std::string lastName;
  std::uint8_t race, language;
  bool farm, transported, gifted, inactive;
};

std::int32_t schoolOf(Sample& sample, int grade) {
  std::vector<std::int32_t> fitting;
  for (const School& school : sample.schools)
    if (grade >= school.lowest && grade <= school.highest) fitting.push_back(school.number);
  return sample.random.of(fitting);
}

std::vector<Child> makeChildren(Sample& sample) {
  Random& random = sample.random;
  std::vector<Child> children;
  const int count = sample.order.students;
  while (static_cast<int>(children.size()) < count) {
    const std::string name(Sample_LastName(random));
    const auto race = static_cast<std::uint8_t>(random.percent(78) ? 5 : random.from(1, 4));
    const bool farm = random.percent(30);
    const int dice = random.below(100), size = dice < 33 ? 1 : dice < 72 ? 2 : dice < 93 ? 3 : 4;
    int grade = random.from(0, 12);
    for (int n = 0; n < size && static_cast<int>(children.size()) < count; ++n) {
      children.push_back({grade, random.percent(50) ? 'F' : 'M', name, race, static_cast<std::uint8_t>(race == 5 ? 0 : random.percent(30)),
                          farm, farm || random.percent(35), random.percent(6), random.percent(3)});
      grade += random.percent(8) ? 0 : random.from(1, 4);  // sometimes twins
      if (grade > 12) grade -= 13;
    }
  }
  return children;
}

StudentsRow makeStudent(Sample& sample, const Child& child, int recordNumber) {
  Random& random = sample.random;
  const int year = sample.order.year;
  StudentsRow s;
  s.QELRecordNumber = recordNumber;
  NewStudentRefNum(recordNumber, s.StuRefNum);
  s.StudentID = 10'000 + recordNumber;
  s.IsInUse = true;
  s.IsMember = !child.inactive;
  s.LastName = child.lastName;
  s.Grade = static_cast<std::uint8_t>(child.grade);
  s.Gender = child.sex;
  // Five years old on September 1 of the year in which kindergarten begins.
  const int month = random.from(1, 12), first = year - 5 - child.grade;
  s.BirthYear = static_cast<std::int16_t>(month >= 9 ? first - 1 : first);
  s.BirthMonth = static_cast<std::uint8_t>(month);
  s.BirthDate = static_cast<std::uint8_t>(random.from(1, 28));
  s.FirstName = Sample_FirstName(random, child.sex, s.BirthYear);
  do s.MiddleName = Sample_FirstName(random, child.sex, s.BirthYear);
  while (s.MiddleName == s.FirstName);
  s.Race = child.race;
  s.DbBuildingNumber = schoolOf(sample, child.grade);
  s.GeneralStateID = Fmt("%d%07d", sample.place.districtNumber % 1000, 1'000'000 + recordNumber * 37 % 8'999'999);
  s.MarssAlternateID = s.GeneralStateID;
  s.County = static_cast<std::uint8_t>(sample.place.districtNumber % 87 + 1);
  s.EnrollmentType = 1;
  s.ResidentStatus = 0;
  s.Transported = child.transported ? 1 : 0;
  s.BusNumber = static_cast<std::uint8_t>(child.transported ? random.from(1, 14) : 0);
  s.IsRanked = child.grade >= 9;
  s.IsGifted = child.gifted;
  if (child.grade >= 6) {
    s.LockerNumber = Fmt("%d", 100 + recordNumber % 900);
    s.LockerCombination = Fmt("%02d%02d%02d", random.below(40), random.below(40), random.below(40));
  }
  s.ResidentDistrict = s.AttendingDistrict = sample.place.districtNumber;
  s.BuildingNumber = s.DbBuildingNumber * 10;
  s.MN_TitleOneParticipation = 'N';
  s.MN_MigrantIndicator = 'N';
  s.MN_EconomicIndicator = static_cast<std::uint8_t>(random.percent(24) ? 1 : random.percent(9) ? 2 : 0);
  s.IsSpecialEducation = random.percent(13);
  s.IepValue = s.IsSpecialEducation ? 1 : 0;
  s.FTE = 100;
  return s;
}
}  // namespace

bool Sample_Students(Sample& sample) {
  std::vector<Child> children = makeChildren(sample);
  std::vector<StudentsRow> rows;
  for (const Child& child : children) rows.push_back(makeStudent(sample, child, static_cast<int>(rows.size()) + 1));
  sample.students.assign(1, {});
  sample.students.insert(sample.students.end(), rows.begin(), rows.end());
  return SqlSucceeded(StudentsTable.insert(sample.errors, rows));
}
