#include "scheduling/course_data/section_columns.h"

#include "platform/dialogs.h"
#include "platform/popups.h"
#include "platform/typed_number.h"
#include "scheduling/course_data/course_edits.h"
#include "scheduling/schedule_slots.h"
#include "session/admin_info.h"
#include "session/codes/code_items.h"
#include "session/codes/iowa_codes.h"
#include "session/codes/minnesota_codes.h"
#include "session/codes/wisconsin_codes.h"

namespace scheduling {
namespace {
using Section = CourseSectionRec;
using Text = std::function<std::string(const Section&)>;
using Store = std::function<std::string(Section&, const std::string& typed)>;
enum MenuId {
  teacherMenu = 1600,
  roomMenu = 1700,
  termMenu = 20200,
  periodMenu = 20300,
  classroomMenu = 22500,
  dualCreditMenu = 22600,
  bilingualMenu = 22700,
  roleMenu = 22800,
  deliveryMenu = 22900,
  instructionMenu = 23000
};
constexpr int longestTyped = 16;

std::string periodText(const Section& s) { return s.Period == NoPeriod ? "-" : std::to_string(s.Period); }
std::string daysText(const Section& s) {
  std::string days;
  for (int day = 0; day < CycleDayCount; ++day) days += s.DaysMet >> day & 1 ? CycleDayLabels[day] : ' ';
  return days;
}
std::string nameAt(const std::array<FixedText<16>, 100>& names, std::size_t number) {
  return number > 0 && number < names.size() ? names[number].str() : "";
}
std::string teacherName(const Section& s) { return nameAt(CurrentAdminInfo->TeacherNames, s.Teacher); }
std::string roomName(const Section& s) { return nameAt(CurrentAdminInfo->RoomNames, s.Room); }
std::string entryText(int menu, int position) {
  const std::vector<std::string>& items = Popup_Menu(menu).items;
  return position >= 1 && position <= static_cast<int>(items.size()) ? items[position - 1] : "";
}

// Adds columns of each kind, from left to right.
class Columns {
 public:
  explicit Columns(ShownCourse& shown) : shown_(shown), course_(shown.now) {}
  std::vector<EditColumn<int>> of(CourseTab);

 private:
  void sections(), constraints(), stateValues(), teachers(), identity();
  void term(), period(), enrollment();

  EditColumn<int>& add(CellLook::Kind kind, std::string title, int chars, Text text, Store store = {}) {
    auto& sections = course_.Sections;
    EditColumn<int> column{{std::move(title), chars, kind == CellLook::Check ? Align::Center : Align::Left,
                            [&sections, text](int id) { return text(sections[id - 1]); }},
                           kind};
    if (store)
      column.store = [&sections, store](int id, const std::string& typed) { return store(sections[id - 1], typed); };
    return columns_.emplace_back(std::move(column));
  }
  void shown(std::string title, int chars, Text text) { add(CellLook::Text, std::move(title), chars, std::move(text)); }
  void gap() {
    shown("", 1, [](const Section&) { return ""; });
  }
  void typed(std::string title, int chars, Text text, Store store) {
    add(CellLook::Text, std::move(title), chars, std::move(text), std::move(store)).longest = longestTyped;
  }
  template <class T>
  void number(std::string title, T Section::*member, int highest, const char* refused) {
    typed(
        std::move(title), 6, [=](const Section& s) { return std::to_string(s.*member); },
        [=](Section& s, const std::string& text) {
          const std::optional<int> value = Num_FromTyped(text, {0, highest});
          if (!value) return refused;
          s.*member = static_cast<T>(*value);
          return "";
        });
  }

  EditColumn<int>& check(std::string title, std::function<bool(const Section&)> isOn,
                         std::function<void(Section&, bool, Ticks)> set) {
    return add(
        CellLook::Check, std::move(title), 2, [=](const Section& s) { return isOn(s) ? "1" : "0"; },
        [=](Section& s, const std::string& on) {
          set(s, on == "1", Dlg_Event().alt ? Ticks::All : Ticks::One);
          return "";
        });
  }
  void flag(std::string title, bool Section::*member) {
    check(std::move(title), member, [=](Section& s, bool on, Ticks) { s.*member = on; });
  }

  void popup(std::string title, int chars, int menu, std::function<int(const Section&)> position,
             std::function<std::string(Section&, int position)> take) {
    EditColumn<int>& column = add(
        CellLook::Menu, std::move(title), chars, [=](const Section& s) { return entryText(menu, position(s)); },
        [=](Section& s, const std::string& taken) { return take(s, Num_FromText(taken)); });
    column.menuId = menu;
    column.offer = [&sections = course_.Sections, position](int id) { return position(sections[id - 1]); };
  }
  void name(std::string title, int menu, std::uint8_t Section::*member) {  // of a teacher or a room
    popup(
        std::move(title), 16, menu, [=](const Section& s) { return s.*member + 1; },
        [=](Section& s, int position) {
          s.*member = position - 1;
          return "";
        });
  }
  template <class T>
  void code(std::string title, int chars, int menu, T Section::*member, const CodeTable& table) {
    const CodeList& list = table();
    std::vector<std::string>& items = Popup_Menu(menu).items;
    items.clear();
    for (int n = 1; n <= static_cast<int>(list.rows.size()); ++n) items.push_back(Combo_Text(list.shown(n)));
    popup(
        std::move(title), chars, menu, [&list, member](const Section& s) { return list.index(s.*member); },
        [&list, member](Section& s, int position) {
          s.*member = static_cast<T>(list.at(position));
          return "";
        });
  }

  ShownCourse& shown_;
  NewCoursesStruct& course_;
  std::vector<EditColumn<int>> columns_;
};

void Columns::term() {
  const TermType family = course_.CourseTermType;
  std::vector<std::string>& items = Popup_Menu(termMenu).items = {" -"};
  for (int n = 0; n < TermFamilyPeriodCount(family); ++n)
    items.push_back(Str_RemoveBlanks(TermNames[TermOfFamily(family, n)]));
  popup(
      "Term", 7, termMenu,
      [](const Section& s) { return IsGradingPeriod(s.TermCode) ? TermOrdinalInFamily(s.TermCode) + 2 : 1; },
      [&course = course_, family](Section& s, int position) {
        return SetSectionTerm(course, s, position == 1 ? Term::None : TermOfFamily(family, position - 2));
      });
}

void Columns::period() {
  std::vector<std::string>& items = Popup_Menu(periodMenu).items = {" -"};
  for (int period = 0; period <= LastPeriodNumber; ++period) items.push_back(std::to_string(period));
  popup(
      "Period", 4, periodMenu, [](const Section& s) { return s.Period == NoPeriod ? 1 : s.Period + 2; },
      [](Section& s, int position) {
        SetSectionPeriod(s, position == 1 ? NoPeriod : position - 2);
        return "";
      });
}

void Columns::enrollment() {
  shown("Enroll.", 9, [&course = shown_](const Section& s) -> std::string {
    if (!course.tally) return "n/a";
    return Fmt("%d/%d", SectionTally_Get(course.number, s.SectionID, *course.tally),
               SectionTally_CountForTerm(course.number, course.now, s.SectionID, *course.tally));
  });
}

void Columns::sections() {
  term();
  period();
  for (int day = 0; day < CycleDayCount; ++day)
    check(
        CycleDayLabels.substr(day, 1), [=](const Section& s) { return s.DaysMet >> day & 1; },
        [=](Section& s, bool on, Ticks ticks) { SetSectionDayMet(s, day, on, ticks); });
  name("Teacher", teacherMenu, &Section::Teacher);
  name("Room", roomMenu, &Section::Room);
  enrollment();
}

void Columns::constraints() {
  const NewCoursesStruct& course = course_;
  for (int n = 0; n < TermFamilyPeriodCount(course.CourseTermType); ++n)
    check(
        TermShortNames[TermOfFamily(course.CourseTermType, n)],
        [=](const Section& s) { return s.EligibleTerms >> n & 1; },
        [&course, n](Section& s, bool on, Ticks ticks) { SetSectionEligibleTerm(course, s, n, on, ticks); })
        .open = [&course](int) { return !IsYearLongCourse(course); };
  gap();
  for (int period = 0; period <= LastPeriodNumber; ++period)
    check(
        std::to_string(period), [=](const Section& s) { return s.EligiblePeriods >> period & 1; },
        [=](Section& s, bool on, Ticks ticks) { SetSectionEligiblePeriod(s, period, on, ticks); });
  gap();
  shown(CycleDayLabels.substr(0, CycleDayCount), CycleDayCount + 1, daysText);
  number("Cap.", &Section::Capacity, 255, "Please enter a capacity limit between 0 and 255.  Enter 0 for no limit.");
  shown("Teacher", 16, teacherName);
  shown("Room", 16, roomName);
}

void Columns::identity() {
  shown("Term", 6, SectionTermName);
  shown("Period", 4, periodText);
  shown("Section", 4, [](const Section& s) { return std::to_string(s.SectionID); });
}

void Columns::stateValues() {
  const Text institution = [](const Section& s) { return s.InstitutionProviding.str(); };
  identity();
  switch (StateSelector) {
    case Iowa:
      typed("Institution Providing", 12, institution, SetSectionInstitution);
      code("Delivery Method", 36, deliveryMenu, &Section::DeliveryMethod, CourseDeliveryMethod);
      typed(
          "FTE", 8, [](const Section& s) { return Num_DecimalText(s.FteForSupplementalWeighting, 3); }, SetSectionFte);
      break;
    case Wisconsin:
      code("Classroom Type", 11, classroomMenu, &Section::ClassroomType, SingleMultiple_WI);
      code("Dual Enroll Cred", 18, dualCreditMenu, &Section::DualEnrollCredit, CollegeCredit_WI);
      code("Bilingual ESL", 17, bilingualMenu, &Section::BilingualEsl, BilingualProgram_WI);
      flag("Dist Ed", &Section::IsDistanceEducation);
      flag("V Online", &Section::IsVirtualOnlineEducation);
      flag("Proj Bs", &Section::IsProjectBased);
      typed(
          "PTEO Dist", 6, [](const Section& s) { return Fmt("%04d", Num_FromText(s.PartTimeOpenEnrollmentDistrict)); },
          [](Section& s, const std::string& text) {
            const std::optional<int> district = Num_FromTyped(text, {0, 9999});
            if (!district) return "Please enter a 4-digit district code.";
            s.PartTimeOpenEnrollmentDistrict = Fmt("%04d", *district);
            return "";
          });
      break;
    case Nebraska:
      typed("Controlling District", 12, institution, SetSectionInstitution);
      code("Dual Credit", 16, dualCreditMenu, &Section::DualEnrollCredit, CollegeCredit_WI);
      break;
    case Minnesota:
      code("Instruction Method", 24, instructionMenu, &Section::DeliveryMethod, InstructionMethod);
      flag("Mark Ind", &Section::IsMarkingIndicator);
      number("Instr Min", &Section::InstructionMinutesPerTerm, 32767,
             "Please enter a number less than or equal to 32767.");
      number("Instr Lng", &Section::InstructionLanguage, 999, "Please enter a number less than 1000.");
      break;
  }
}

void Columns::teachers() {
  static constexpr struct {
    std::uint8_t Section::*teacher, Section::*role;
    bool Section::*ofRecord;
  } all[] = {{&Section::Teacher, &Section::PrimaryTeacherRole, &Section::IsTeacherOfRecord_Primary},
             {&Section::AdditionalTeacher1, &Section::AdditionalTeacherRole1, &Section::IsTeacherOfRecord_AddTeach1},
             {&Section::AdditionalTeacher2, &Section::AdditionalTeacherRole2, &Section::IsTeacherOfRecord_AddTeach2},
             {&Section::AdditionalTeacher3, &Section::AdditionalTeacherRole3, &Section::IsTeacherOfRecord_AddTeach3}};
  identity();
  shown("Teacher", 16, teacherName);
  const int count = StateSelector == Wisconsin || StateSelector == Minnesota ? 4 : 2;
  for (int n = 1; n <= count; ++n) {
    const auto& [teacher, role, ofRecord] = all[n - 1];
    if (n > 1) name(Fmt("Teacher %d", n), teacherMenu, teacher);
    if (StateSelector == Wisconsin)
      code(n == 1 ? "Teacher Role" : Fmt("Tchr %d Role", n), 8, roleMenu, role, TeacherRole_WI);
    if (StateSelector == Minnesota) flag("Tchr of Rec", ofRecord);
  }
}

std::vector<EditColumn<int>> Columns::of(CourseTab tab) {
  gap();  // where a row is selected without opening a cell
  switch (tab) {
    case CourseTab::Sections: sections(); break;
    case CourseTab::Constraints: constraints(); break;
    case CourseTab::StateSection: stateValues(); break;
    case CourseTab::Teachers: teachers(); break;
    case CourseTab::StateCourse: break;
  }
  shown("", 0, [](const Section&) { return ""; });  // takes the rest of the width
  return std::move(columns_);
}
}  // namespace

std::vector<EditColumn<int>> SectionColumns(CourseTab tab, ShownCourse& course) { return Columns(course).of(tab); }
}  // namespace scheduling
