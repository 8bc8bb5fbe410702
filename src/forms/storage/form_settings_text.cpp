#include "forms/storage/form_settings_text.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <map>
#include <utility>

#include "forms/storage/form_reading.h"
#include "forms/storage/stored_values.h"
#include "platform/alerts.h"
#include "platform/log_font_text.h"
#include "session/session.h"
#include "sql/tables/Sql_ReportSettings.h"
#include "students/records/custom_fields.h"

using namespace forms;

namespace {
constexpr char recordEnd = '\x1C', headerEnd = '\r';

std::string record(const char* type, std::string content) {
  std::ranges::replace(content, recordEnd, ' ');
  return type + ("\t" + content) + recordEnd;
}

// Readers treat several bars as one, so an empty value is stored as a space.
std::string field(const std::string& value) { return value.empty() ? "| " : "|" + value; }

// Here, a custom field's name has its position in the year's order, not its number.
std::string nameOf(const Form& form, const FormItem& item) {
  if (item.kind != form.type.customField) return FindKind(form.type, item.kind)->name;
  return Fmt(CustomFieldKind, (form.customFields ? form.customFields->entryOf(item.customField) : -1) + 1);
}
std::string nameOfField(const Form& form, const std::string& name) {
  if (!name.starts_with(CustomFieldPrefix)) return name;
  const int entry = NumberOf(name.substr(CustomFieldPrefix.size())) - 1;
  const bool inUse = form.customFields && entry >= 0 && entry < form.customFields->inUse();
  return Fmt(CustomFieldKind, inUse ? form.customFields->field(entry).CustomFieldNum : 0);
}

std::string storedFields(const FormItem& item, const StoredKind& kind) {
  std::string text;
  const auto& numbers = item.courses.numbers;
  if (kind.courses) text += "|" + std::to_string(numbers.empty() ? 0 : numbers.front());
  for (const StoredValue& value : kind.line) text += field(value.code(item));
  for (std::size_t n = 1; n < numbers.size(); ++n) text += "|" + std::to_string(numbers[n]);
  return text;
}

// What follows position and looks: a tag, and the values of the item's kind.
std::string extras(const FormType& type, const FormItem& item) {
  if (item.kind == type.mailingLabel) return "mailLabel|";
  if (FindKind(type, item.kind)->text)
    return !item.text ? "" : (item.kind == type.text ? "text|" : "HonorRollAndText|") + *item.text;
  const StoredKind* stored = FindStored(type, item);
  if (item.kind != type.group) return stored ? std::string(stored->tag) + storedFields(item, *stored) : "";
  return Fmt("contact|%d", item.group.id) + field(item.group.field) +
         (stored ? storedFields(item, *stored) : Fmt("|%d", item.group.type) + field(item.text.value_or("None")));
}

std::string placeAndLooks(const Form& form, const FormItem& item) {
  const auto inches = [](int units) { return static_cast<double>(units) / FormUnitsPerInch; };
  return nameOf(form, item) +
         Fmt("|%.4f|%.4f|%.4f|%.4f|%d|%d|", inches(item.rect.top), inches(item.rect.left), inches(item.rect.height()),
             inches(item.rect.width()), item.value1, item.value2) +
         LogFontToText(item.font) + Fmt("|%d|%d|%d|", item.pointSize, item.alignment, item.frame);
}

std::string records(const Form& form, const FormItem& item) {
  const std::string start = placeAndLooks(form, item);
  const SummaryKind* summary = FindSummary(form.type, item.kind);
  if (!summary)
    return record(item.kind == form.type.mailingLabel ? "mailLabel" : "LabelPick", start + extras(form.type, item));
  std::string text;
  for (std::size_t part = 0; part < SummaryParts; ++part)
    if (const std::string& value = item.summary[part]; !value.empty())
      text += record("LabelPick", start + summary->tag + field(SummaryKeys[part]) + field(value) + "|None");
  return text;
}

// The values of a record, one after another.
class Fields {
 public:
  explicit Fields(std::string_view text) : rest_(text) {}
  bool more() const { return rest_.find_first_not_of('|') != std::string_view::npos; }
  std::string next() {  // a space stands for an empty value
    rest_.remove_prefix(std::min(rest_.find_first_not_of('|'), rest_.size()));
    const std::string value(rest_.substr(0, rest_.find('|')));
    rest_.remove_prefix(value.size());
    return value == " " ? "" : value;
  }
  int number() { return NumberOf(next()); }
  int units() {  // from inches
    const double inches = std::strtod(next().c_str(), nullptr);
    return std::abs(inches) < 400 ? static_cast<int>(std::lround(inches * FormUnitsPerInch)) : 0;
  }
  std::string words() {  // the last value: all that follows, bars too
    const std::string_view all = rest_.substr(std::min<std::size_t>(rest_.size(), 1));
    return all == " " ? "" : std::string(all);
  }

 private:
  std::string_view rest_;
};

class SettingsReader {
 public:
  SettingsReader(Form& form, bool sameBuilding) : form_(form), type_(form.type), items_(form, sameBuilding) {}

  void readRecord(std::string_view type, std::string_view content) {
    if (type == "LabelPick" || (type == "mailLabel" && type_.mailingLabel >= 0))
      readItem(Fields(content), type == "mailLabel");
    else if (type == "MacPageSetup")
      form_.macPageSetup = content;
    else if (type == "WinPageSetup")
      form_.winPageSetup = content;
    else
      WarningBox("Unknown record type in Report Settings file.");
  }

  void finish() {
    std::vector<FormItem>& items = items_.items();
    for (FormItem& item : items) {
      if (FindSummary(type_, item.kind)) completeSummary(item);
      if (item.kind == type_.group && FindStored(type_, item)) takeGroupType(items, item);
    }
    items_.finish(form_);
  }

 private:
  void readItem(Fields fields, bool mailingLabel) {
    FormItem item;
    const std::string name = fields.next();
    const int top = fields.units(), left = fields.units(), height = fields.units(), width = fields.units();
    item.rect = {left, top, left + width, top + height};
    item.value1 = fields.number();
    item.value2 = fields.number();
    item.font = TextToLogFont(fields.next());
    item.pointSize = fields.number();
    item.alignment = fields.number();
    if (!fields.more()) return;  // the record was cut off
    item.frame = fields.number();
    if (mailingLabel)
      item.kind = type_.mailingLabel;
    else if (!items_.identify(item, nameOfField(form_, name)))
      return;
    if (readExtras(item, fields)) items_.add(std::move(item));
  }

  // False: the record is a value of another item.
  bool readExtras(FormItem& item, Fields& fields) {
    const std::string tag = fields.next();
    if (FindSummary(type_, item.kind)) return readSummary(item, fields);
    if (FindKind(type_, item.kind)->text) {
      if (std::string words = fields.words(); !words.empty()) item.text = std::move(words);
      return true;
    }
    if (item.kind == type_.group) {
      item.group.id = fields.number();
      item.group.field = fields.next();
    }
    if (const StoredKind* stored = FindStored(type_, item)) {
      readStored(item, *stored, fields);
    } else if (item.kind == type_.group) {
      item.group.type = fields.number();
      if (IsTextItem(type_, item)) item.text = fields.words();
    }
    return true;
  }

  static void readStored(FormItem& item, const StoredKind& kind, Fields& fields) {
    if (kind.courses) AddCourse(item.courses, fields.number());
    for (const StoredValue& value : kind.line) value.setCode(item, fields.next());
    while (kind.courses && fields.more()) AddCourse(item.courses, fields.number());
  }

  // The n-th box of a kind takes the n-th value of each other key, wherever they are.
  bool readSummary(FormItem& item, Fields& fields) {
    const std::string key = fields.next(), value = fields.next();
    const auto part = static_cast<std::size_t>(std::ranges::find(SummaryKeys, key) - SummaryKeys.begin());
    if (part == SummaryFlags) item.summary[SummaryFlags] = value;
    if (part != SummaryFlags && part < SummaryParts) values_[{item.kind, part}].push_back(value);
    return part == SummaryFlags;
  }
  void completeSummary(FormItem& item) {
    const std::size_t box = boxes_[item.kind]++;
    for (std::size_t part = SummaryFlags + 1; part < SummaryParts; ++part)
      if (const auto& values = values_[{item.kind, part}]; box < values.size()) item.summary[part] = values[box];
  }

  // Records of standards and benchmarks lack the group type.
  void takeGroupType(const std::vector<FormItem>& items, FormItem& item) const {
    const auto first = std::ranges::find_if(items, [&](const FormItem& other) {
      return other.kind == type_.group && other.group.id == item.group.id && !FindStored(type_, other);
    });
    if (first != items.end()) item.group.type = first->group.type;
  }

  Form& form_;
  const FormType& type_;
  FormReading items_;
  std::map<std::pair<int, std::size_t>, std::vector<std::string>> values_;  // by kind and part
  std::map<int, std::size_t> boxes_;
};
}  // namespace

std::string Form_ToSettingsText(const Form& form) {
  std::string text = LoggedInBuildingText + ReportSettingsTypeText(form.type.settingsKind, -1) + "\tV1.0" + headerEnd;
  for (const FormItem& item : form.items)
    if (item.kind >= 0) text += records(form, item);
  if (!form.macPageSetup.empty()) text += record("MacPageSetup", form.macPageSetup);
  if (!form.winPageSetup.empty()) text += record("WinPageSetup", form.winPageSetup);
  return text;
}

bool Form_FromSettingsText(Form& form, std::string_view text, bool sameBuilding) {
  const std::size_t header = text.find(headerEnd);
  if (header == std::string_view::npos) {
    WarningBox("Unable to read the header record for this Reports Settings file.");
    return false;
  }
  SettingsReader reader(form, sameBuilding);
  for (text.remove_prefix(header + 1); text.find(recordEnd) != text.npos;) {  // skips a record that was cut off
    const std::string_view line = text.substr(0, text.find(recordEnd));
    if (const std::size_t tab = line.find('\t'); tab != std::string_view::npos)
      reader.readRecord(line.substr(0, tab), line.substr(tab + 1));
    text.remove_prefix(line.size() + 1);
  }
  reader.finish();
  return true;
}
