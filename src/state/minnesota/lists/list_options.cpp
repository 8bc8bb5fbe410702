#include "state/minnesota/lists/list_options.h"

#include <algorithm>
#include <utility>

#include "lists/definition/list_settings.h"
#include "lists/definition/settings_text.h"
#include "platform/alerts.h"

namespace marss {
const std::array<CriterionInfo, 7> Criteria{
    {{"Ranges", "Ranges", LineKind::Any},
     {"Random", "Random", LineKind::Any},
     {"Nonresidents", "Nonresident", LineKind::Nonresident},
     {"Special Education", "Special Education", LineKind::SpecialEducation},
     {"Post Secondary", "Post Secondary", LineKind::PostSecondary},
     {"State Aid Category other than zero", "State Aid Category other than Zero", LineKind::AidCategoryNotZero},
     {"Percent Enrolled other than 100", "Percent Enrolled other than 100", LineKind::PercentNot100}}};

namespace {
bool prints(const MarssListOptions& options, EveryLine kind) {
  return std::ranges::any_of(options.printed, [&](int field) { return listFields()[field].everyLine >= kind; });
}

bool selectsBy(const MarssListOptions& options, EveryLine kind) {
  return std::ranges::any_of(rangesInUse(options),
                             [&](const ListRange& range) { return listFields()[range.field].everyLine >= kind; });
}

class SettingsReader {
 public:
  explicit SettingsReader(MarssListOptions& options) : options_(options) {}

  void read(const std::vector<SettingsRecord>& records) {
    for (const auto& [key, slot, value] : records)
      if (!(slot ? readNumbered(key, *slot, value) : readPlain(key, value)))
        WarningBox("Unknown record type in Report Settings file.");
    if (hideRefused()) ReportSettings_TellUnavailable();
  }

 private:
  static std::optional<int> fieldNamed(const std::string& name) {
    const std::optional<int> field = listFieldNamed(name);
    if (!field && name != "None") WarningBox("Unknown list item.");
    return field;
  }

  bool hideRefused() {
    MarssListOptions& all = options_;
    all.unseenPrinted.takeFrom(all.printed, [](int field) { return !mayShowField(field); });
    bool hides = !all.unseenPrinted.parts.empty();
    const auto hideKey = [&](auto& seen, auto& unseen) {
      if (seen.field == ListFieldId::None || mayShowField(seen.field)) return;
      unseen = std::exchange(seen, {});
      hides = true;
    };
    for (std::size_t slot = 0; slot < all.sorts.size(); ++slot) {
      hideKey(all.sorts[slot], all.unseenSorts[slot]);
      hideKey(all.ranges[slot], all.unseenRanges[slot]);
    }
    return hides;
  }

  bool readPlain(const std::string& key, const std::string& value) {
    if (key == "ListPick") {
      if (const auto field = fieldNamed(value); field && options_.printed.size() < listFields().size())
        options_.printed.push_back(*field);
    } else if (key == "Columns") {
      options_.columns = std::clamp(Num_FromText(value), 1, MostListColumns);
    } else if (key == "NumberItems") {
      options_.numbered = value.starts_with('T');
    } else if (key == "StatLnCheck") {
      options_.onlyMostRecent = value.starts_with('T');
    } else {
      return false;
    }
    return true;
  }

  bool readNumbered(const std::string& key, int slot, const std::string& value) {
    if (key == "Select" && slot == 0) {
      const auto found = std::ranges::find(Criteria, value, &CriterionInfo::name);
      options_.criterion = found == Criteria.end() ? MarssListCriterion::Random
                                                   : static_cast<MarssListCriterion>(found - Criteria.begin() + 1);
      return true;
    }
    if (slot != 1 && slot != 2) return false;
    ListSort& sort = options_.sorts[slot - 1];
    ListRange& range = options_.ranges[slot - 1];
    if (key == "Sort")
      sort.field = fieldNamed(value).value_or(ListFieldId::Name);
    else if (key == "Birthdate")
      sort.birthOrder = value == "mmddyy" ? BirthOrder::MonthFirst : BirthOrder::YearFirst;
    else if (key == "Select")
      range.field = fieldNamed(value).value_or(ListFieldId::None);
    else if (key == "From")
      range.from = value;
    else if (key == "To")
      range.to = value;
    else
      return false;
    return true;
  }

  MarssListOptions& options_;
};
}  // namespace

std::vector<ListRange> rangesInUse(const MarssListOptions& options) {
  std::vector<ListRange> used;
  for (const ListRange& range : options.ranges)
    if (options.criterion == MarssListCriterion::Ranges && range.field != ListFieldId::None) used.push_back(range);
  return used;
}

int columnLimit(const MarssListOptions& options) {
  constexpr int lineLength = 106, numberWidth = 4, betweenFields = 2, betweenColumns = 5;
  int used = options.numbered ? numberWidth : 0;
  for (const int field : options.printed) {
    if (used + listFields()[field].width > lineLength) return 1;
    used += listFields()[field].width + betweenFields;
  }
  return std::clamp((lineLength + betweenColumns) / (used + betweenColumns), 1, MostListColumns);
}

bool showsEveryLine(const MarssListOptions& options) {
  return prints(options, EveryLine::IfPrinted) || selectsBy(options, EveryLine::IfPrintedOrSelected) ||
         infoOf(options.criterion).lines != LineKind::Any;
}

std::string settingsText(const MarssListOptions& seen) {
  MarssListOptions options = seen;
  options.printed = seen.unseenPrinted.with(seen.printed);
  for (std::size_t slot = 0; slot < options.sorts.size(); ++slot) {
    options.sorts[slot] = seen.unseenSorts[slot].value_or(seen.sorts[slot]);
    options.ranges[slot] = seen.unseenRanges[slot].value_or(seen.ranges[slot]);
  }
  const auto nameOf = [](int field) { return field == ListFieldId::None ? "None" : listFields()[field].name; };
  std::vector<SettingsRecord> records;
  for (int slot = 1; const ListSort& sort : options.sorts) {
    records.push_back({"Sort", slot, nameOf(sort.field)});
    if (sort.field == ListFieldId::BirthDate)
      records.push_back({"Birthdate", slot, sort.birthOrder == BirthOrder::MonthFirst ? "mmddyy" : "yymmdd"});
    ++slot;
  }
  records.push_back({"Select", 0, infoOf(options.criterion).name});
  for (int slot = 0; const ListRange& range : options.ranges) {
    records.push_back({"Select", ++slot, nameOf(range.field)});
    if (range.field == ListFieldId::None) continue;
    records.push_back({"From", slot, range.from.str()});
    records.push_back({"To", slot, range.to.str()});
  }
  records.push_back({"Columns", {}, std::to_string(options.columns)});
  records.push_back({"NumberItems", {}, options.numbered ? "T" : "F"});
  records.push_back({"StatLnCheck", {}, options.onlyMostRecent ? "T" : "F"});
  for (const int field : options.printed) records.push_back({"ListPick", {}, nameOf(field)});
  return SettingsText_Write(SettingsKind::MarssLists, records);
}

bool readSettingsText(std::string_view text, MarssListOptions& options) {
  const auto records = SettingsText_Read(text);
  if (records) SettingsReader(options).read(*records);
  return records.has_value();
}
}  // namespace marss
