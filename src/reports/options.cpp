#include "reports/options.h"

#include <algorithm>

#include "platform/alerts.h"
#include "platform/ask_options.h"
#include "session/rights.h"
#include "session/session.h"
#include "students/runs/student_run.h"

namespace {
constexpr ItemId startField = 1101, endField = 1102;

struct DateRange {
  Seconds1904 start = 0, end = 0;
  bool operator==(const DateRange&) const = default;
};

constexpr Seconds1904 secondsInDay = 86'400;
Seconds1904 midnight(Seconds1904 time) { return time - time % secondsInDay; }

bool complete(const DateRange& range) {
  if (range.start && range.end && range.start <= range.end) return true;
  const bool endIsMissing = range.start && !range.end;
  WarningBox(range.start && range.end ? "The start date is later than the end date.  Please reenter the dates."
             : endIsMissing           ? "Please enter the end date."
                                      : "Please enter the start date.");
  DlgItem_SelectText(endIsMissing ? endField : startField);
  return false;
}

constexpr ItemId lunchItem = 2705;

struct Criterion {
  ItemId item;
  int menu;
  std::int16_t DemographicFilter::*value;
  std::array<const char*, 6> texts;  // in reports; some differ from the popup's
  bool (*passes)(const RunStudent&, int value);
};
// clang-format off
constexpr Criterion criteria[] = {
    {2701, 17400, &DemographicFilter::gender, {"All", "Female", "Male"},
     [](const RunStudent& r, int value) { return r.summary->Gender == (value == 2 ? 'F' : 'M'); }},
    {2702, 4600, &DemographicFilter::ethnicity, {"All", "1", "2", "3", "4", "5"},
     [](const RunStudent& r, int value) { return r.summary->Race == value - 1; }},
    {2703, 21100, &DemographicFilter::migrant, {"All", "Migrant", "Non-migrant"},
     [](const RunStudent& r, int value) { return r.contacts->Migrant == (value == 2); }},
    {2704, 19600, &DemographicFilter::specialEd, {"All", "Special Ed", "Non-Special Ed"},
     [](const RunStudent& r, int value) { return r.general->IsSpecialEducation == (value == 2); }},
    {lunchItem, 19700, &DemographicFilter::lunch, {"All", "Free & Reduced", "Full Pay"},
     [](const RunStudent& r, int value) {
       const char status = r.lunch->LunchStatus ? r.lunch->LunchStatus : 'P';
       return value == 2 ? status == 'F' || status == 'R' : status == 'P';
     }},
    {2706, 19800, &DemographicFilter::ell, {"All", "ELL", "Non-ELL"},
     [](const RunStudent& r, int value) { return (r.summary->LepPart != 0) == (value == 2); }}};
// clang-format on
}  // namespace

bool DateRangeDialog(std::string_view title, Seconds1904& start, Seconds1904& end) {
  const DlgScope dlg(402);
  Win_SetTitle(dlg, title);
  const DateRule rule{.year = CurrentSchoolYear, .blank = false};
  DateRange range{midnight(start), midnight(end)};
  if (!Dlg_AskOptions<DateRange>(
          dlg, {Field_Date(startField, &DateRange::start, rule), Field_Date(endField, &DateRange::end, rule)}, range,
          {}, [&] { return complete(range); }))
    return false;
  start = range.start;
  end = range.end + secondsInDay - 1;
  return true;
}

bool DemographicFilter_Dialog(DemographicFilter& filter) {
  const DlgScope dlg(584);
  for (const Criterion& c : criteria) Popup_Show(c.item, c.menu, filter.*c.value);
  DlgItem_Show(lunchItem, MayRead(Right::Sensitive));
  Win_Show(dlg);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return false;
    for (const Criterion& c : criteria)
      if (hit == c.item && Popup_TrackAtItem(hit, filter.*c.value) && filter.*c.value != 1) filter.active = true;
    if (hit != OK) continue;
    if (std::ranges::all_of(criteria, [&](const Criterion& c) { return filter.*c.value == 1; })) filter.active = false;
    return true;
  }
}

bool DemographicFilter_StudentPasses(const RunStudent& student, const DemographicFilter& filter) {
  return std::ranges::all_of(
      criteria, [&](const Criterion& c) { return filter.*c.value == 1 || c.passes(student, filter.*c.value); });
}

std::array<const char*, 6> DemographicFilter_Texts(const DemographicFilter& filter) {
  std::array<const char*, 6> texts;
  std::ranges::transform(criteria, texts.begin(), [&](const Criterion& c) {
    const auto at = static_cast<std::size_t>(filter.*c.value - 1);
    return at < c.texts.size() && c.texts[at] ? c.texts[at] : "Unknown";
  });
  return texts;
}
