#include "forms/student_info/stu_info_page.h"

#include "forms/form_page.h"
#include "forms/student_info/attendance_blocks.h"
#include "forms/student_info/contact_fields.h"
#include "platform/print.h"
#include "students/custom_fields.h"

namespace {
std::string customFieldText(const Form& form, int number, std::uint32_t stuRefNum) {
  const int entry = form.customFields ? form.customFields->entryOf(number) : -1;
  if (entry < 0) return "";
  return std::string(form.customFields->value(entry, stuRefNum));
}

std::string valueOf(const Form& form, const FormItem& item, const FormValues* values) {
  const ItemKind* kind = FindKind(form.type, item.kind);
  if (kind->fixed) return kind->fixed();
  if (!values) return "";
  if (item.kind == form.type.customField)
    return customFieldText(form, item.customField, values->student.summary->StuRefNum);
  return kind->value ? kind->value(*values) : "";
}

// A part of a contact block, and its repeats for further contacts.
void drawContactPart(const Form& form, const FormItem& item, const Rect& outer, const Rect& text,
                     const FormValues* values) {
  if (IsBox(form.type, item)) return;
  const bool line = !Str_CompareNoCase(item.group.field, "LINE"), words = IsTextItem(form.type, item);
  const auto contacts =
      values && !line && !words ? forms::ContactsShown(*values, item.group.type) : std::vector<FoundContact>{};
  const auto draw = [&](int n, const Rect& at) {
    if (line)
      Rect_Fill(at, PenBlack);
    else if (words)
      drawWords(item, at, item.text.value_or(""));
    else if (n < std::ssize(contacts))
      drawValue(item, at, forms::ContactFieldText(item.group.field, contacts[static_cast<std::size_t>(n)]));
  };
  draw(0, line ? outer : text);
  forRepeats(form, item.group, line ? outer : text, PrintJob.pixelsPerInchX / FormUnitsPerInch, draw);
}
}  // namespace

void drawStudentForm(const Form& form, const FormValues* values) {
  const FormType& type = form.type;
  drawForm(form, PrintJob.pageRect, [&](const FormItem& item, const Rect& outer, const Rect& text) {
    if (item.kind == type.line)
      Rect_Fill(outer, PenBlack);
    else if (item.kind == type.rectangle)
      Rect_Frame(outer);
    else if (item.kind == type.group)
      drawContactPart(form, item, outer, text, values);
    else if (item.kind == type.mailingLabel)
      drawMailingLabel(
          item, text, PrintJob.pageRect,
          values ? addressOf(values->recipient) : AddressLines{"Primary Contact Name", "Address", "City, State  Zip"});
    else if (IsTextItem(type, item))
      drawWords(item, text, SurfaceText(form, item));
    else if (values && forms::IsPeriodSummary(item))
      forms::drawPeriodSummary(item, text, *values);
    else if (values && item.kind == forms::ReasonsLegendKind)
      forms::drawReasonsLegend(text, *values->run);
    else
      drawValue(item, text, Str_TrimTrailing(valueOf(form, item, values)));
  });
}
