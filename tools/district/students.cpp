// Families with their children: a school shows brothers and sisters at one address, not random names.
#include <algorithm>

#include "sample.h"
#include "sql/tables/Sql_Contacts.h"
#include "students/records/district_defaults.h"

namespace {
struct Child {
  int family;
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
  for (int family = 0; static_cast<int>(children.size()) < count; ++family) {
    const std::string name(Sample_LastName(random));
    const auto race = static_cast<std::uint8_t>(random.percent(78) ? 5 : random.from(1, 4));
    const bool farm = random.percent(30);
    const int dice = random.below(100), size = dice < 33 ? 1 : dice < 72 ? 2 : dice < 93 ? 3 : 4;
    int grade = random.from(0, 12);
    for (int n = 0; n < size && static_cast<int>(children.size()) < count; ++n) {
      children.push_back({family, grade, random.percent(50) ? 'F' : 'M', name, race,
                          static_cast<std::uint8_t>(race == 5 ? 0 : random.percent(30)), farm,
                          farm || random.percent(35), random.percent(6), random.percent(3)});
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
  if (sample.order.state == Minnesota) {
    constexpr const char* homeLanguages[] = {"011", "011", "020", "045", "069", "011"};  // by race
    s.MarssAlternateID = Fmt("%04d%09d", sample.place.districtNumber, s.StudentID);
    s.NativeLanguage = homeLanguages[child.family % 3 ? 0 : child.race];
  }
  s.County = static_cast<std::uint8_t>(sample.place.districtNumber % 87 + 1);
  s.EnrollmentType = 1;
  s.ResidentStatus = 0;
  s.Transported = child.transported ? 1 : 0;
  s.BusNumber = static_cast<std::int16_t>(child.transported ? random.from(1, 14) : 0);
  s.IsRanked = child.grade >= 9;
  s.IsGifted = child.gifted;
  if (child.grade >= 6) {
    s.LockerNumber = Fmt("%d", 100 + recordNumber % 900);
    s.LockerCombination = Fmt("%02d%02d%02d", random.below(40), random.below(40), random.below(40));
  }
  s.ResidentDistrict = s.AttendingDistrict = sample.place.districtNumber;
  s.BuildingNumber = s.DbBuildingNumber;  // as the program gives it to a new student
  s.MN_TitleOneParticipation = 'N';
  s.MN_MigrantIndicator = 'N';
  const int freeMeals = sample.order.state == Minnesota ? 2 : 1, reducedMeals = 3 - freeMeals;
  s.MN_EconomicIndicator = static_cast<std::uint8_t>(random.percent(24)  ? freeMeals
                                                     : random.percent(9) ? reducedMeals
                                                                         : 0);
  s.IsSpecialEducation = random.percent(13);
  s.IepValue = s.IsSpecialEducation ? 1 : 0;
  s.FTE = 100;
  return s;
}
struct Household {
  std::vector<ContactSlot> links;  // the same for all children
};

class Families {
 public:
  explicit Families(Sample& sample) : sample_(sample) {
    static constexpr const char* doctors[][2] = {
        {"Karen", "Lindqvist"}, {"Rajesh", "Patel"}, {"Thomas", "Weber"}, {"Elena", "Ruiz"}};
    for (const auto& [first, last] : doctors) {
      ContactRecord doctor = home("400 Clinic Dr", false);
      doctor.Title = "Dr.";
      doctor.FirstName = first;
      doctor.LastName = last;
      doctor.Phones[0] = {20, Sample_Phone(sample_.random, sample_.place), "Clinic"};
      doctors_.push_back(add(doctor));
    }
  }

  Household make(const Child& child) {
    Random& random = sample_.random;
    const bool alone = random.percent(22), apart = !alone && random.percent(12);
    const ContactRecord house = home(Sample_Street(random, child.farm), true);
    ContactRecord mother =
        adult(house, 'F', random.percent(88) ? child.lastName : std::string(Sample_LastName(random)));
    ContactRecord father = adult(apart ? home(Sample_Street(random, false), true) : house, 'M', child.lastName);
    Household household;
    if (alone && random.percent(20)) std::swap(mother, father);
    const char* first = mother.Title == "Mr." ? "Father" : "Mother";
    household.links.push_back(link(add(mother), 1, first));
    if (!alone) household.links.push_back(link(add(father), 2, "Father"));
    const ContactRecord relative =
        adult(home(Sample_Street(random, random.percent(30)), true), random.percent(65) ? 'F' : 'M',
              std::string(random.percent(60) ? std::string_view(child.lastName) : Sample_LastName(random)));
    household.links.push_back(link(add(relative), 3, relative.Title == "Mr." ? "Grandfather" : "Grandmother"));
    household.links.push_back(link(random.of(doctors_), 4, "Doctor"));
    if (random.percent(9)) household.links.push_back(link(household.links[0].FamRefNum, 7, "Lunch account"));
    return household;
  }
  const std::vector<ContactRecord>& contacts() const { return contacts_; }
  static ContactSlot link(std::uint32_t contact, std::int16_t type, const char* relation) {
    return {.FamRefNum = contact,
            .IsUsed = true,
            .IsIncludeInReports = type <= 3,
            .IsIncludeInMailings = type == 1,
            .RecordType = type,
            .Description = relation};
  }

 private:
  ContactRecord home(const std::string& street, bool phone) {
    const bool inTown = street.find("County") == std::string::npos || sample_.random.percent(70);
    ContactRecord c;
    c.Address = street;
    c.City = inTown ? sample_.place.town : sample_.place.otherTown;
    c.State = sample_.place.code;
    c.Zip = sample_.place.zip;
    if (phone && sample_.random.percent(45)) c.Phones[0] = {10, Sample_Phone(sample_.random, sample_.place), ""};
    return c;
  }
  ContactRecord adult(ContactRecord c, char sex, const std::string& lastName) {
    c.Title = sex == 'F' ? "Mrs." : "Mr.";
    c.FirstName = Sample_FirstName(sample_.random, sex, 1975);
    c.LastName = lastName;
    const std::size_t cell = c.Phones[0].Number.empty() ? 0 : 1;
    c.Phones[cell] = {30, Sample_Phone(sample_.random, sample_.place), ""};
    if (sample_.random.percent(50)) c.Phones[cell + 1] = {20, Sample_Phone(sample_.random, sample_.place), "Work"};
    if (sample_.random.percent(70)) {
      std::string address =
          Str_RemoveBlanks(c.FirstName.str() + "." + lastName) + Fmt("%d@example.com", sample_.random.below(90) + 10);
      std::erase(address, '\'');
      for (char& letter : address) letter = static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
      c.Email = address;
    }
    return c;
  }
  std::uint32_t add(ContactRecord c) {
    NewStudentRefNum(static_cast<int>(contacts_.size()) + 1, c.FamRefNum);
    contacts_.push_back(c);
    return c.FamRefNum;
  }

  Sample& sample_;
  std::vector<ContactRecord> contacts_;
  std::vector<std::uint32_t> doctors_;
};

StudentContactRef personalData(Sample& sample, const StudentsRow& s, const Household& household) {
  StudentContactRef ref;
  ref.StuRefNum = s.StuRefNum;
  std::ranges::copy(household.links, ref.Slots.begin());
  ref.Birthplace = sample.place.town;
  ref.BirthCountry = "US";
  ref.EthnicityWhite = s.Race == 5 ? 2 : 1;
  ref.EthnicityBlack = s.Race == 4 ? 2 : 1;
  ref.EthnicityHispanic = s.Race == 3 ? 2 : 1;
  ref.EthnicityAsian = s.Race == 2 ? 2 : 1;
  ref.EthnicityIndian = s.Race == 1 ? 2 : 1;
  ref.GradYear = static_cast<std::int16_t>(sample.order.year + 13 - s.Grade);
  ref.EntryDateDistrict =
      Date_RecordToSeconds({static_cast<std::int16_t>(sample.order.year - sample.random.below(s.Grade + 1)), 9, 5});
  return ref;
}

// Family Lunch Data opens on the contact who comes first by name.
void letFirstContactPayForLunches(const std::vector<ContactRecord>& contacts, std::span<StudentContactRef> students) {
  const auto name = [](const ContactRecord& c) { return std::pair(c.LastName.view(), c.FirstName.view()); };
  const std::uint32_t first = std::ranges::min_element(contacts, {}, name)->FamRefNum;
  const auto isRelative = [&](const ContactSlot& link) { return link.FamRefNum == first && link.RecordType <= 3; };
  const auto canPay = [](const ContactSlot& link) { return !link.IsUsed || link.RecordType == 7; };
  for (StudentContactRef& student : students)
    if (std::ranges::any_of(student.Slots, isRelative))
      *std::ranges::find_if(student.Slots, canPay) = Families::link(first, 7, "Lunch account");
}
}  // namespace

static bool addStudents(Sample& sample) {
  const std::vector<Child> children = makeChildren(sample);
  Families families(sample);
  Household household;
  std::vector<StudentsRow> rows;
  std::vector<StudentContactRef> refs;
  for (int family = -1; const Child& child : children) {
    if (child.family != family) household = families.make(child);
    family = child.family;
    rows.push_back(makeStudent(sample, child, static_cast<int>(rows.size()) + 1));
    refs.push_back(personalData(sample, rows.back(), household));
  }
  letFirstContactPayForLunches(families.contacts(), refs);
  sample.students.assign(1, {});
  sample.students.insert(sample.students.end(), rows.begin(), rows.end());
  sample.contacts.assign(1, {});
  sample.contacts.insert(sample.contacts.end(), refs.begin(), refs.end());

  AllOrNothing writing;
  return SqlSucceeded(StudentsTable.insert(sample.errors, rows)) &&
         SqlSucceeded(SqlInsert_Contacts(sample.errors, families.contacts())) &&
         SqlSucceeded(SqlInsert_StudentContactRef(sample.errors, refs)) && SqlSucceeded(writing.commit(sample.errors));
}

const SampleStep step{"students", {"school"}, addStudents};
