#include "forms/form_items.h"

#include <algorithm>
#include <utility>

#include "students/records/custom_fields.h"

namespace {
std::string customFieldName(const Form& form, int number) {
  const int entry = form.customFields ? form.customFields->entryOf(number) : -1;
  return entry < 0 ? "" : "<<" + form.customFields->field(entry).ColumnName.str() + ">>";
}

void putInOrder(int& low, int& high, bool exchange) {
  if (!exchange) {
    high = std::max(low, high);
    return;
  }
  if (high < low) std::swap(low, high);
  high = std::max(low + 1, high);
}
}  // namespace

const ItemKind* FindKind(const FormType& type, int number) {
  const auto found = std::ranges::find(type.kinds, number, &ItemKind::number);
  return found == type.kinds.end() ? nullptr : &*found;
}

std::vector<FormChoice> FormChoices(const Form& form) {
  std::vector<FormChoice> choices;
  const auto add = [&](const ItemKind& kind, int customField, std::string name) {
    if (!name.empty()) choices.push_back({&kind, customField, std::move(name)});
  };
  for (const ItemKind& kind : form.type.kinds) {
    if (kind.retired || (kind.known && !kind.known()) || (kind.offered && !kind.offered()) || !MayRead(kind.right))
      continue;
    if (kind.number != form.type.customField)
      add(kind, 0, kind.name);
    else if (form.customFields)
      for (int n = 0; n < std::min(form.customFields->inUse(), form.type.mostCustomFields); ++n) {
        const int number = form.customFields->field(n).CustomFieldNum;
        add(kind, number, customFieldName(form, number));
      }
  }
  return choices;
}

std::string SurfaceText(const Form& form, const FormItem& item) {
  const FormType& type = form.type;
  if (item.kind == type.customField) return customFieldName(form, item.customField);
  const ItemKind* kind = FindKind(type, item.kind);
  if (!kind || IsBox(type, item) || IsLine(type, item) || item.kind == type.rectangle) return "";
  if (kind->lookUp) return kind->lookUp(form, item);
  const std::string label = kind->label ? kind->label : kind->name;
  if (IsTextItem(type, item)) return item.text.value_or(kind->text ? label : "");
  return kind->surface ? kind->surface(item) : label;
}

bool IsTextItem(const FormType& type, const FormItem& item) {
  if (item.kind == type.group) return !Str_CompareNoCase(item.group.field, "TXT");
  const ItemKind* kind = FindKind(type, item.kind);
  return kind && kind->text;
}

bool IsBox(const FormType& type, const FormItem& item) {
  return item.kind == type.group && !Str_CompareNoCase(item.group.field, "BOX");
}

bool IsLine(const FormType& type, const FormItem& item) {
  return item.kind == type.line || (item.kind == type.group && !Str_CompareNoCase(item.group.field, "LINE"));
}

bool IsCheckbox(const FormType& type, const FormItem& item) {
  if (item.sb.style != SBItemReference::AsCheckbox) return false;
  if (item.kind == type.group) return Str_UpperCopy(item.group.field).ends_with("_RESULT");
  return FindKind(type, item.kind)->result;
}

// The other programs that open the form keep each value of a summary in a slot of its own.
int SlotsOf(const FormItem& item) {
  if (item.kind < 0) return 0;
  return std::max<int>(1, std::ranges::count_if(item.summary, [](const std::string& s) { return !s.empty(); }));
}

int UsedSlots(const Form& form) {
  int used = 0;
  for (const FormItem& item : form.items) used += SlotsOf(item);
  for (const auto& [place, item] : form.unseen.parts) used += SlotsOf(item);
  return used;
}

Rect PaperRect(const Form& form) {
  const int across = FormUnitsPerInch * 17 / 2, down = FormUnitsPerInch * (form.size == 2 ? 14 : 11);
  return form.orientation == 2 ? Rect{0, 0, down, across} : Rect{0, 0, across, down};
}

Rect PaperInItems(const Form& form) { return moved(PaperRect(form), 0, -FormPrintsBelow); }

void PutEdgesInOrder(Form& form) {
  for (FormItem& item : form.items) {
    putInOrder(item.rect.left, item.rect.right, form.type.exchangesEdges);
    putInOrder(item.rect.top, item.rect.bottom, form.type.exchangesEdges);
  }
}
