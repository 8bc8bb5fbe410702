// The courses of a school, as many classes of each as its students need, and what their grades are worth.
#include <algorithm>
#include <array>
#include <span>

#include "sample.h"
#include "session/course_table.h"
#include "sql/names.h"
#include "sql/tables/Sql_SysInfo.h"
#include "sql/tables/Sql_SysInfo_Grades.h"

namespace {
enum Subject : std::uint8_t {
  General,
  English,
  Math,
  Science,
  Social,
  PhyEd,
  Music,
  Art,
  Language,
  Business,
  Shop,
  Home
};

struct Offer {
  const char *name, *longName;  // ending in a space: one for each grade
  Subject subject;
  std::uint8_t scale = GradingScale::Regular;
};
// What students choose from for one of their periods. One course lasts all year, two last a semester each, and four a
// quarter each. Blocks with the same choice are alternatives: `share` of a grade takes this one.
struct Choice {
  int choice;  // 0: an elective
  int lowest, highest, share;
  std::vector<Offer> offers;
  int size = 25;  // students in a class
};
const Choice catalogue[] = {
    {1, 0, 5, 1, {{"READING ", "Reading, Grade ", General}}},
    {2, 0, 5, 1, {{"LANGUAGE ARTS ", "Language Arts, Grade ", General}}},
    {3, 0, 5, 1, {{"MATH ", "Mathematics, Grade ", General}}},
    {4, 0, 5, 1, {{"SCIENCE ", "Science, Grade ", General}}},
    {5, 0, 5, 1, {{"SOCIAL ST ", "Social Studies, Grade ", General}}},
    {6, 0, 5, 1, {{"MUSIC ", "Music, Grade ", Music}}},
    {7, 0, 5, 1, {{"PHY ED ", "Physical Education, Grade ", PhyEd}}},

    {1, 6, 8, 1, {{"ENGLISH ", "English ", English}}},
    {2, 6, 7, 1, {{"MATH ", "Mathematics ", Math}}},
    {2, 8, 8, 70, {{"PRE-ALGEBRA", "Pre-Algebra", Math}}},
    {2, 8, 8, 30, {{"ALGEBRA 8", "Algebra in Grade 8", Math}}},
    {3, 6, 6, 1, {{"EARTH SCIENCE", "Earth Science", Science}}},
    {3, 7, 7, 1, {{"LIFE SCIENCE", "Life Science", Science}}},
    {3, 8, 8, 1, {{"PHYSICAL SCI 8", "Physical Science 8", Science}}},
    {4, 6, 6, 1, {{"STATE HISTORY", "State History", Social}}},
    {4, 7, 7, 1, {{"US HISTORY 7", "United States History 7", Social}}},
    {4, 8, 8, 1, {{"GEOGRAPHY", "World Geography", Social}}},
    {5, 6, 8, 1, {{"PHY ED ", "Physical Education ", PhyEd}, {"HEALTH ", "Health ", PhyEd}}},
    {6, 6, 8, 40, {{"BAND 6-8", "Middle School Band", Music}}, 90},
    {6, 6, 8, 30, {{"CHOIR 6-8", "Middle School Choir", Music}}, 90},
    {6, 6, 8, 30, {{"GEN MUSIC ", "General Music ", Music}, {"DRAMA ", "Drama ", English}}},
    {7,
     6,
     8,
     1,
     {{"ART ", "Art ", Art},
      {"FOODS ", "Foods ", Home},
      {"TECH ED ", "Technology Education ", Shop},
      {"KEYBOARDING ", "Keyboarding ", Business}}},

    {1, 9, 10, 1, {{"ENGLISH ", "English ", English}}},
    {1, 11, 11, 80, {{"ENGLISH 11", "American Literature", English}}},
    {1, 12, 12, 75, {{"ENGLISH 12", "British Literature", English}}},
    {1, 11, 12, 25, {{"AP ENGLISH", "AP English Literature", English, GradingScale::Raised}}},
    {2, 9, 9, 65, {{"ALGEBRA I", "Algebra I", Math}}},
    {2, 9, 10, 45, {{"GEOMETRY", "Geometry", Math}}},
    {2, 10, 11, 45, {{"ALGEBRA II", "Algebra II", Math}}},
    {2, 11, 12, 25, {{"PRECALCULUS", "Precalculus", Math}}},
    {2, 12, 12, 15, {{"AP CALCULUS", "AP Calculus AB", Math, GradingScale::Raised}}},
    {2, 11, 12, 30, {{"STATISTICS", "Statistics", Math}, {"PERSONAL FIN", "Personal Finance", Business}}},
    {3, 9, 9, 1, {{"PHYSICAL SCI", "Physical Science", Science}}},
    {3, 10, 10, 1, {{"BIOLOGY", "Biology", Science}}},
    {3, 11, 12, 50, {{"CHEMISTRY", "Chemistry", Science}}},
    {3, 12, 12, 25, {{"PHYSICS", "Physics", Science}}},
    {3, 11, 12, 25, {{"ANATOMY", "Anatomy", Science}, {"ENVIRONMENT SCI", "Environmental Science", Science}}},
    {4, 9, 9, 1, {{"CIVICS", "Civics", Social}}},
    {4, 10, 10, 1, {{"US HISTORY#10", "United States History", Social}}},
    {4, 11, 11, 1, {{"WORLD HISTORY", "World History", Social}}},
    {4, 12, 12, 1, {{"GOVERNMENT", "American Government", Social}, {"ECONOMICS", "Economics", Social}}},
    {5, 9, 10, 1, {{"PHY ED ", "Physical Education ", PhyEd}, {"HEALTH ", "Health ", PhyEd}}},
    {0, 9, 12, 25, {{"BAND", "Concert Band", Music}}, 90},
    {0, 9, 12, 20, {{"CHOIR", "Concert Choir", Music}}, 90},
    {0, 9, 10, 35, {{"SPANISH I", "Spanish I", Language}}},
    {0, 10, 11, 20, {{"SPANISH II", "Spanish II", Language}}},
    {0, 11, 12, 10, {{"SPANISH III", "Spanish III", Language}}},
    {0, 10, 12, 12, {{"ACCOUNTING", "Accounting", Business}}},
    {0, 9, 12, 25, {{"DRAWING", "Drawing", Art}, {"FOODS I", "Foods and Nutrition I", Home}}},
    {0, 10, 12, 15, {{"CERAMICS", "Ceramics", Art}, {"WEB DESIGN", "Web Page Design", Business}}},
    {0, 9, 12, 25, {{"WOODWORKING", "Woodworking", Shop}, {"COMPUTER APPS", "Computer Applications", Business}}},
    {0, 10, 12, 15, {{"WELDING", "Welding", Shop}, {"SMALL ENGINES", "Small Engines", Shop}}},
    {0, 11, 12, 20, {{"PSYCHOLOGY", "Psychology", Social}, {"SPEECH", "Speech", English}}},
    {0, 11, 12, 20, {{"WEIGHTS", "Weight Training", PhyEd}, {"CHILD DEVELOP", "Child Development", Home}}}};

struct Block {
  Choice choice;
  std::int16_t course;  // number of the first
};

// Every building numbers its own courses from 1 on, and those of the next higher schools from 101 and 201 on. So a
// number means a different course in each building.
std::vector<Block> blocks(const School& school) {
  std::vector<Block> all;
  std::array<std::int16_t, 3> next = {1, 101, 201};
  const int lower = school.lowest < 6 ? 0 : school.lowest < 9 ? 100 : 200;  // numbers that lower schools would take
  for (std::int16_t& number : next) number = static_cast<std::int16_t>(number - lower);
  for (const Choice& choice : catalogue) {
    std::int16_t& number = next[choice.lowest < 6 ? 0 : choice.lowest < 9 ? 1 : 2];
    const bool eachGrade = std::string_view(choice.offers[0].name).ends_with(' ');
    for (int grade = choice.lowest; grade <= choice.highest; ++grade) {
      all.push_back({choice, number});
      if (eachGrade) all.back().choice.lowest = all.back().choice.highest = grade;
      number = static_cast<std::int16_t>(number + choice.offers.size());
      if (!eachGrade) break;
    }
  }
  return all;
}

// Who teaches what, and when everybody is free.
class Staff {
 public:
  explicit Staff(int teachers) : teachers_(static_cast<std::size_t>(teachers)) {}

  // Finds a free teacher of the subject, or one without classes. In a large school the teacher may not be free. Those
  // who teach General classes have no other class.
  int find(Subject subject, int period, std::uint16_t when) {
    const auto cost = [&](const Teacher& t) {
      const bool busy = (t.busy[static_cast<std::size_t>(period)] & when) != 0;
      return (busy ? 10000 : 0) +
             (t.classes == 0                               ? 200
              : t.subject == subject && subject != General ? 0
                                                           : 1000) +
             t.classes;
    };
    const auto best = std::ranges::min_element(teachers_, {}, cost);
    take(static_cast<int>(best - teachers_.begin()) + 1, subject, period, when);
    return static_cast<int>(best - teachers_.begin()) + 1;
  }
  void take(int teacher, Subject subject, int period, std::uint16_t when) {
    Teacher& t = teachers_[static_cast<std::size_t>(teacher - 1)];
    if (t.classes++ == 0) t.subject = subject;
    t.busy[static_cast<std::size_t>(period)] |= when;
  }

 private:
  struct Teacher {
    Subject subject = General;
    int classes = 0;
    std::array<std::uint16_t, 10> busy{};
  };
  std::vector<Teacher> teachers_;
};

std::uint8_t roomOf(Subject subject, int teacher) {
  const int special = subject == PhyEd ? 1 : subject == Music ? 3 : subject == Art ? 4 : 0;
  return static_cast<std::uint8_t>(special ? special : teacher + 6);
}

NewCoursesStruct courseOf(const Choice& choice, const Offer& offer) {
  const std::string grade = !std::string_view(offer.name).ends_with(' ') ? ""
                            : choice.lowest == 0                         ? "K"
                                                                         : std::to_string(choice.lowest);
  const bool high = choice.lowest >= 9, elementary = choice.highest < 6;
  NewCoursesStruct c;
  c.StoredName = offer.name + grade;
  c.LongCourseName = offer.longName + grade;
  c.Weight = 1.0F / static_cast<float>(choice.offers.size());
  c.GradCreditVal = high ? 4 : 0;  // from grade 9 on
  c.GpaVal = high ? 5 : elementary ? 0 : 1;
  c.IsHonorRoll = !elementary;
  c.IsReportCard = true;
  c.IsSubTerm1Gr = c.IsSubTerm2Gr = choice.offers.size() < 4;
  c.IsTermGrade = !elementary;
  c.IsTermExam = high;
  for (int g = choice.lowest; g <= choice.highest; ++g) c.GradeLevelFlag |= static_cast<std::int16_t>(1 << g);
  c.GradingScale = offer.scale;
  static constexpr TermType families[] = {Term::Year, Term::Year, Term::Sem1, 0, Term::Qtr1};
  c.CourseTermType = static_cast<std::uint8_t>(families[choice.offers.size()]);
  return c;
}

class Registration {
 public:
  Registration(Sample& sample, const School& school, int teachers)
      : sample_(sample), school_(school), staff_(teachers), courses_(CourseCount), blocks_(blocks(school)) {}

  SchoolCourses make() {
    SchoolCourses made;
    for (const Block& b : blocks_) made.blocks.push_back({b.choice.lowest, b.choice.highest, b.choice.choice == 0, {}});
    made.requests.resize(sample_.students.size());
    std::vector<int> demand(blocks_.size());
    for (std::size_t n = 1; n < sample_.students.size(); ++n)
      if (sample_.students[n].DbBuildingNumber == school_.number)
        for (const std::size_t block : made.requests[n] = ask(sample_.students[n].Grade)) ++demand[block];
    for (std::size_t n = 0; n < blocks_.size(); ++n) offer(blocks_[n], made.blocks[n], demand[n]);
    return made;
  }
  const std::vector<NewCoursesStruct>& courses() const { return courses_; }

 private:
  static constexpr int Periods = 7;

  // One block of each choice, and electives for the periods that are left.
  std::vector<std::size_t> ask(int grade) {
    std::vector<std::size_t> asked;
    for (int choice = 1; static_cast<int>(asked.size()) < Periods; ++choice) {
      std::vector<std::size_t> fitting;  // each as often as its share
      for (std::size_t n = 0; n < blocks_.size(); ++n) {
        const Choice& c = blocks_[n].choice;
        if (grade >= c.lowest && grade <= c.highest && c.choice == (choice <= Periods ? choice : 0) &&
            std::ranges::find(asked, n) == asked.end())
          fitting.insert(fitting.end(), static_cast<std::size_t>(c.share), n);
      }
      if (!fitting.empty())
        asked.push_back(sample_.random.of(fitting));
      else if (choice > Periods)
        break;
    }
    return asked;
  }

  void offer(const Block& block, CourseBlock& made, int students) {
    if (students == 0) return;
    const std::size_t parts = block.choice.offers.size();
    const int size = block.choice.size, classes = std::clamp((students + size - 1) / size, 1, parts == 1 ? 30 : 60);
    for (std::size_t n = 0; n < parts; ++n)
      courses_[static_cast<std::size_t>(block.course) + n] = courseOf(block.choice, block.choice.offers[n]);
    for (int n = 0; n < classes; ++n) {
      CourseClass c{.period = periodFor(block.choice, n, students / classes + 1)};
      static constexpr std::array<TermType, 4> terms[] = {
          {}, {Term::Sem1, Term::Sem2}, {Term::Sem1, Term::Sem2}, {}, {Term::Qtr1, Term::Qtr2, Term::Qtr3, Term::Qtr4}};
      for (std::size_t k = 0; k < std::max<std::size_t>(parts, 2); ++k) {
        // The second class begins with the second course, and so on.
        const std::size_t course = (k + static_cast<std::size_t>(n)) % parts;
        c.sections.push_back(open(block, course, terms[parts][k], c, n));
      }
      made.classes.push_back(c);
    }
  }

  // Elementary classes stay together: each subject has a different period.
  int periodFor(const Choice& choice, int n, int seats) {
    if (choice.highest < 6) return (choice.choice + choice.lowest + n) % Periods + 1;
    const auto load = [&](int period) {
      int sum = 0;
      for (int g = choice.lowest; g <= choice.highest; ++g) sum += seats_[static_cast<std::size_t>(g)][period];
      return sum;
    };
    int best = 1;
    for (int period = 2; period <= Periods; ++period)
      if (load(period) < load(best)) best = period;
    for (int g = choice.lowest; g <= choice.highest; ++g)
      seats_[static_cast<std::size_t>(g)][best] += seats / (choice.highest - choice.lowest + 1) + 1;
    return best;
  }

  CourseClass::Section open(const Block& block, std::size_t course, TermType term, CourseClass& c, int n) {
    const Choice& choice = block.choice;
    const Subject subject = choice.offers[course].subject;
    const auto number = static_cast<std::int16_t>(block.course + static_cast<int>(course));
    auto& sections = courses_[static_cast<std::size_t>(number)].Sections;
    const auto free = std::ranges::find(sections, false, &CourseSectionRec::IsInUse);
    int teacher = c.sections.empty() || choice.offers.size() > 1 ? 0 : c.teacher;  // one for the whole year
    int& homeroom = homerooms_[{choice.lowest, n}];
    if (choice.highest < 6 && subject == General) teacher = homeroom;
    const std::uint16_t when = TermMask(term);
    if (teacher)
      staff_.take(teacher, subject, c.period, when);
    else
      teacher = staff_.find(subject, c.period, when);
    if (choice.highest < 6 && subject == General) homeroom = teacher;
    if (c.sections.empty()) c.teacher = teacher;
    *free = {.IsInUse = true,
             .SectionID = static_cast<std::uint8_t>(free - sections.begin() + 1),
             .TermCode = static_cast<std::uint8_t>(term),
             .Period = static_cast<std::uint8_t>(c.period),
             .DaysMet = 1,
             .Teacher = static_cast<std::uint8_t>(teacher),
             .Room = roomOf(subject, teacher),
             .Capacity = static_cast<std::uint8_t>(choice.size + 10),
             .EligibleTerms = static_cast<std::uint8_t>(1 << TermOrdinalInFamily(term)),
             .EligiblePeriods = 0b11111110};
    return {number, free->SectionID};
  }

  Sample& sample_;
  const School& school_;
  Staff staff_;
  std::vector<NewCoursesStruct> courses_;
  const std::vector<Block> blocks_;
  std::array<std::array<int, Periods + 1>, 13> seats_{};  // by grade and period
  std::map<std::pair<int, int>, int> homerooms_;          // teachers by grade and class
};

GradeValueTable gradeValues() {
  GradeValueTable grades{};
  static constexpr struct {
    const char* name;
    float value;
  } letters[] = {{"F", 0},       {"D-", 0.667F}, {"D", 1},       {"D+", 1.333F}, {"C-", 1.667F},
                 {"C", 2},       {"C+", 2.333F}, {"B-", 2.667F}, {"B", 3},       {"B+", 3.333F},
                 {"A-", 3.667F}, {"A", 4},       {"A+", 4}};
  grades[1].Name = "I ";
  for (std::size_t n = 2; const auto& [name, value] : letters)
    grades[n++] = {.Name = name,
                   .Value = value,
                   .IsCredit = value > 0,
                   .IsInGPA = true,
                   .RaisedValue = value > 0 ? value + 1 : 0,
                   .LoweredValue = std::max(value - 1, 0.0F)};
  grades[15] = {.Name = "P", .IsCredit = true};
  for (std::size_t n = 16; const char* name : {"O", "S", "N"}) grades[n++].Name = name;  // in elementary schools
  for (GradeValueRow& grade : grades) grade.Name = (grade.Name.str() + "  ").substr(0, 2);
  return grades;
}

StudentCommentTexts comments() {
  static constexpr const char* texts[] = {"Excellent work",
                                          "A pleasure to have in class",
                                          "Good participation",
                                          "Shows improvement",
                                          "Works hard",
                                          "Needs to study for tests",
                                          "Missing assignments",
                                          "Work is often late",
                                          "Talks too much in class",
                                          "Please arrange a conference"};
  StudentCommentTexts comments;
  std::ranges::copy(texts, comments.begin() + 1);
  return comments;
}
}  // namespace

static bool addCourses(Sample& sample) {
  SqlErrorList& e = sample.errors;
  const GradeValueTable grades = gradeValues();
  const StudentCommentTexts texts = comments();
  for (const School& school : sample.schools) {
    RegisterSysInfoTables(school.number, sample.order.year);
    RegisterBuildingTables(school.number, sample.order.year);
    TeacherRoomTables staff;
    if (!SqlSucceeded(SqlLoadAll_SysInfo_Teachers(e, staff, 0))) return false;
    const auto teachers = std::ranges::count_if(staff.TeacherNames, [](const auto& name) { return !name.empty(); });
    Registration registration(sample, school, static_cast<int>(teachers));
    sample.courses[school.number] = registration.make();
    if (!SqlSucceeded(SqlWriteAll_Courses(e, registration.courses())) ||
        !SqlSucceeded(SqlWriteAll_CourseSections(e, registration.courses())) ||
        !SqlSucceeded(SqlWriteAll_SysInfo_GradeValues(e, grades)) ||
        !SqlSucceeded(SqlWriteAll_SysInfo_Comments(e, texts)))
      return false;
  }
  return true;
}

const SampleStep step{"courses", {"enrollment"}, addCourses};
