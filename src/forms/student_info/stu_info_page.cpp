#include "forms/student_info/stu_info_page.h"

#include <algorithm>

#include "forms/form_page.h"
#include "forms/student_info/attendance_blocks.h"
#include "forms/student_info/contact_fields.h"
#include "platform/print.h"

namespace {
// A part of a contact block, and its repeats for further contacts.
void drawContactPart(const Form& form, const FormItem& item, const Rect& outer, const Rect& text,
                     const FormValues* values) {
  if (IsBox(form.type, item)) return;
  const bool line = IsLine(form.type, item), words = IsTextItem(form.type, item);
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
  drawForm(form, PrintJob.pageRect, [&](const FormItem& item, const Rect& outer, const Rect& text) {
    if (item.kind == form.type.group)
      drawContactPart(form, item, outer, text, values);
    else if (values && forms::IsPeriodSummary(item))
      forms::drawPeriodSummary(item, text, *values);
    else if (values && item.kind == forms::ReasonsLegendKind)
      forms::drawReasonsLegend(text, *values->run);
    else
      drawItem(form, item, outer, text, PrintJob.pageRect, values);
  });
}

bool HasRoomForContacts(const Form& form, const FormValues& values) {
  return std::ranges::all_of(form.items, [&](const FormItem& item) {
    if (!IsBox(form.type, item)) return true;
    const Repeats room = repeats(form, item.group);
    return std::ssize(forms::ContactsShown(values, item.group.type)) <= room.rows * room.columns;
  });
}
