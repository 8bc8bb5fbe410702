// Forms that an office has designed: a card for emergencies, and a letter about missed classes.
#include <algorithm>

#include "forms/storage/form_document.h"
#include "forms/student_info/attendance_blocks.h"
#include "forms/student_info/contact_block.h"
#include "sample.h"

namespace {
constexpr int left = 54, right = 558;

class Sheet {
 public:
  Sheet(const School& school, const char* title) {
    FormItem& name = add(0, {left, 36, right, 56}, school.name);
    name.font.weight = 700, name.pointSize = 14;
    add(0, {left, 58, 400, 74}, title).pointSize = 11;
    add(kind("<<Current Date>>"), {400, 60, right, 74}).alignment = AlignedRight;
    add(StuInfoForms.line, {left, 78, right, 79});
  }

  FormItem& add(int number, const Rect& at, std::optional<std::string> text = {}) {
    return form.items.emplace_back(
        FormItem{.kind = number, .rect = at, .font = {.faceName = "Arial"}, .text = std::move(text)});
  }
  void field(const char* label, const char* name, const Rect& at) {
    add(0, {at.left, at.top, at.left + 84, at.top + 15}, label).font.weight = 700;
    add(kind(name), {at.left + 84, at.top, at.right, at.bottom});
  }
  static int kind(std::string_view name) {
    return std::ranges::find(StuInfoForms.kinds, name, &ItemKind::name)->number;
  }

  Form form{StuInfoForms};
};

Form emergencyCard(const School& school) {
  Sheet sheet(school, "Emergency Card");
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
    const int closer = item.rect.top > 140 ? 72 : item.rect.top > 90 ? 36 : 0;  // the rows that were not chosen
    Rect& r = item.rect;
    r = moved(r, left - 6, 232 - closer);
    if (IsBox(StuInfoForms, item)) r.right = 600, r.bottom = 680;
    if (!IsBox(StuInfoForms, item)) r.right = std::min(r.right, 292);
    item.font.faceName = "Arial";
    sheet.form.items.push_back(item);
  }
  sheet.add(StuInfoForms.line, {left, 716, 340, 717});
  sheet.add(0, {left, 718, 340, 733}, "Signature of a parent or guardian");
  return sheet.form;
}

Form absenceLetter(const School& school) {
  Sheet sheet(school, "Unexcused Absences");
  sheet.field("Student", "<<Name (First Last)>>", {left, 96, 360, 111});
  sheet.field("Grade", "<<Grade>>", {370, 96, right, 111});
  sheet.add(0, {left, 128, right, 200},
            "Dear parent or guardian,\r\n\r\nOur records show that your child has missed classes without an "
            "excuse: those marked AU below. If you think that they are wrong, or if there is something that we should "
            "know, please call the "
            "school office.");
  PeriodAttendanceCriterion missed{
      .ToDay = 90, .NumberValue = 10, .ExcusedChoice = PeriodAttendanceCriterion::Unexcused};
  for (std::size_t n = 0; n < missed.Reasons.size(); ++n) missed.Reasons[n] = n >= 9 && n <= 12;  // nobody's good ones
  forms::SetCriterion(sheet.add(Sheet::kind("<<Per Attend - Absences>>"), {left, 200, right, 470}), missed);
  sheet.add(forms::ReasonsLegendKind, {left, 480, right, 574});
  sheet.add(StuInfoForms.mailingLabel, {90, 723, 270, 774});
  return sheet.form;
}
}  // namespace

static bool addForms(Sample& sample) {
  for (const School& school : sample.schools) {
    const auto store = [&](const char* name, const Form& form) {  // a name is one building's alone
      return SqlSucceeded(SqlSave_Templates(sample.errors, StuInfoForms.table,
                                            {Fmt("%s %d", name, school.number), school.number}, Form_ToXml(form),
                                            false));
    };
    if (!store("Emergency Card", emergencyCard(school)) ||
        (school.highest >= 9 && !store("Absence Letter", absenceLetter(school))))
      return false;
  }
  return true;
}

const SampleStep step{"forms", {"custom fields", "attendance"}, addForms};
