#include "forms/storage/form_reading.h"

#include <algorithm>
#include <utility>

#include "forms/storage/stored_values.h"
#include "platform/alerts.h"
#include "students/records/custom_fields.h"

namespace forms {
namespace {
const char* contentsOf(Right right) {
  switch (right) {
    case Right::Sensitive: return "sensitive";
    case Right::Health: return "health";
    case Right::PeriodAttendance: return "period attendance";
    case Right::Attendance: return "attendance";
    default: return "Standards and Benchmarks";
  }
}
}  // namespace

FormReading::FormReading(const Form& form, bool sameBuilding) : form_(form), sameBuilding_(sameBuilding) {}

bool FormReading::identify(FormItem& item, std::string_view name) const {
  if (form_.type.customField >= 0 && name.starts_with(CustomFieldPrefix)) {
    item.kind = form_.type.customField;
    item.customField = NumberOf(name.substr(CustomFieldPrefix.size()));
    return true;
  }
  const auto means = [&](const ItemKind& kind) {
    return !Str_CompareNoCase(kind.name, name) && (!kind.known || kind.known());
  };
  const auto kind = std::ranges::find_if(form_.type.kinds, means);
  if (kind == form_.type.kinds.end()) return false;
  item.kind = kind->number;
  return true;
}

FormReading::Place FormReading::placeOf(const FormItem& item) {
  if (item.kind == form_.type.mailingLabel) return Shown;
  const ItemKind* kind = FindKind(form_.type, item.kind);
  const bool standards = item.kind == form_.type.group && FindStored(form_.type, item);
  const Right right = standards ? Right::StandardsAndBenchmarks : kind->right;
  Place place = Dropped;
  std::string contents;
  if (item.kind == form_.type.customField && !sameBuilding_) {
    contents = "custom fields for another building.";
  } else if (item.kind == form_.type.customField &&
             (!form_.customFields || form_.customFields->entryOf(item.customField) < 0)) {
    contents = "custom fields that this school year does not use.";
    if (item.customField > 0) place = Hidden;  // 0: the older storage had only a position in one year's order
  } else if (kind->retired) {
    contents = "older health data items that have been retired from use.";
  } else if (!MayRead(right)) {
    contents = std::string(contentsOf(right)) + " data items for which you do not have privileges.";
    place = Hidden;
  }
  if (contents.empty()) return Shown;
  const SummaryKind* summary = FindSummary(form_.type, item.kind);
  const bool choosesStudents = summary && summary->byPeriod;
  if (told_.insert(contents).second || right == Right::Sensitive)  // the user is told of these each time
    WarningBox("This file contains " + contents +
               (place == Dropped  ? " These will not be included in this form."
                : choosesStudents ? " They decide which students are printed, so you need access to Period Attendance "
                                    "to print the form. They stay in the form when it is saved."
                                  : " You will neither see nor print them. They stay in the form when it is saved."));
  return place;
}

void FormReading::add(FormItem item) {
  const Place place = placeOf(item);
  if (place == Dropped) return;
  if (slots_ + SlotsOf(item) > MaxFormItems) {
    if (told_.insert("full").second)
      WarningBox(Fmt("This file contains more than %d items. Those that follow will not be included in this form.",
                     MaxFormItems));
    return;
  }
  slots_ += SlotsOf(item);
  items_.push_back(std::move(item));
  places_.push_back(place);
}

void FormReading::finish(Form& form) {
  form.unseen = {};
  form.unseen.takeFrom(items_, [place = places_.begin()](const FormItem&) mutable { return *place++ == Hidden; });
  form.items = std::move(items_);
}

}  // namespace forms
