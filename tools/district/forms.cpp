// Forms that an office has designed: an emergency card, and a letter about missed classes.
#include <algorithm>

#include "form_sheet.h"
#include "forms/student_info/attendance_blocks.h"
#include "forms/student_info/contact_block.h"

namespace {
constexpr int left = 54, right = 558;

FormSheet datedSheet(const School& school, const char* title) {
  FormSheet sheet(StuInfoForms, school, title, left, right);
  sheet.add("<<Current Date>>", {400, 60, right, 74}, AlignedRight);
  return sheet;
}

FormSheet emergencyCard(const School& school) {
  FormSheet sheet = datedSheet(school, "Emergency Card");
  sheet.field("Student", "<<Name (L,FM)>>", {left, 88, 360, 103});
  sheet.field("Grade", "<<Grade>>", {370, 88, right, 103});
  sheet.field("Advisor", "<<Advisor>>", {left, 104, 360, 119});
  sheet.field("Birth Date", "<<Birth Date>>", {370, 104, right, 119});
  sheet.field("Siblings", "<<Siblings>>", {left, 120, right, 135});
  sheet.field("Conditions", "<<Health Hist - Conditions>>", {left, 144, right, 170});
  sheet.field("Medicines", "<<Health Hist - Medicines>>", {left, 170, right, 196});
  sheet.field("Emergency Plan", "<<Health Hist - Med Em Plan>>", {left, 196, right, 222});

  ContactBlockChoices choices;
  for (const ContactBlockField& field : ContactBlockFields) {
    constexpr std::string_view wanted[] = {"Type", "Relation", "Name", "Address", "PhoneHome", "PhoneCell1"};
    choices.fields.push_back(std::ranges::count(wanted, field.name));
  }
  for (FormItem item : ContactBlock(choices, 1)) {
    Rect& r = item.rect;
    r = moved(r, left - 6, 232);
    if (IsBox(StuInfoForms, item)) r = {r.left, r.top, 600, 680};
    if (!IsBox(StuInfoForms, item)) r.right = std::min(r.right, 292);
    sheet.add(item);
  }
  sheet.add("Line", {left, 716, 340, 717});
  sheet.text({left, 718, 340, 733}, "Signature of a parent or guardian");
  return sheet;
}

FormSheet absenceLetter(const School& school) {
  FormSheet sheet = datedSheet(school, "Unexcused Absences");
  sheet.field("Student", "<<Name (First Last)>>", {left, 96, 360, 111});
  sheet.field("Grade", "<<Grade>>", {370, 96, right, 111});
  sheet.text({left, 128, right, 200},
             "Dear parent or guardian,\r\n\r\nOur records show that your child has missed classes without an "
             "excuse: those marked AU below. If you think that they are wrong, or if there is something that we should "
             "know, please call the school office.\r\n\r\nThe number beside a mark is its reason:");
  PeriodAttendanceCriterion missed{
      .ToDay = 90, .NumberValue = 10, .ExcusedChoice = PeriodAttendanceCriterion::Unexcused};
  constexpr std::size_t noneGiven = 0, firstBad = 9, lastBad = 12;
  for (std::size_t n = 0; n < missed.Reasons.size(); ++n)
    missed.Reasons[n] = n == noneGiven || (n >= firstBad && n <= lastBad);
  forms::SetCriterion(sheet.add("<<Per Attend - Absences>>", {left, 236, right, 700}), missed);
  sheet.add("<<Per Attend - Reasons>>", {left, 198, right, 226});
  sheet.add("Mailing Label", {90, 723, 270, 774});
  return sheet;
}
}  // namespace

static bool addForms(Sample& sample) {
  for (const School& school : sample.schools) {
    if (!emergencyCard(school).store(sample, school, "Emergency Card")) return false;
    if (school.highest >= 9 && !absenceLetter(school).store(sample, school, "Absence Letter")) return false;
  }
  return true;
}

const SampleStep step{"forms", {"custom fields", "attendance"}, addForms};
