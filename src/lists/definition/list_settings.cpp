#include "lists/definition/list_settings.h"

#include <algorithm>
#include <set>

#include "lists/definition/criterion_texts.h"
#include "lists/definition/settings_text.h"
#include "platform/alerts.h"
#include "session/codes/test_codes.h"
#include "session/right_names.h"

namespace {
// A criterion's record, tied to the member that it stores: one row for writing and reading.
struct StoredKey {
  std::string name;
  std::function<std::string()> write;  // none: this criterion doesn't write it
  std::function<void(std::string_view)> read;

  StoredKey onlyIf(bool written) && {
    if (!written) write = nullptr;
    return std::move(*this);
  }
};
using StoredKeys = std::vector<StoredKey>;

StoredKey stored(std::string name, std::string& text) {
  return {std::move(name), [&] { return text; }, [&](std::string_view value) { text = value; }};
}

template <std::integral T>
StoredKey stored(std::string name, T& number) {
  return {std::move(name), [&] { return std::to_string(number); },
          [&](std::string_view value) { number = static_cast<T>(Num_FromText(value)); }};
}

StoredKey stored(std::string name, double& number, int decimals) {
  return {std::move(name), [&number, decimals] { return Fmt("%.*f", decimals, number); },
          [&](std::string_view value) { number = LeadingNumber(value).value_or(0); }};
}

StoredKey storedDate(std::string name, Seconds1904& date, bool endOfDay) {
  return {std::move(name), [&] { return SixDigitDate(date); },
          [&date, endOfDay](std::string_view value) { date = ReportSettings_ParseDate6(value, endOfDay); }};
}

StoredKey storedReasons(std::string name, PeriodAttendanceCriterion::ReasonFlags& reasons) {
  const auto write = [&] {
    std::string marks;
    for (const bool chosen : reasons) marks += chosen ? '1' : '0';
    return marks;
  };
  const auto read = [&](std::string_view marks) {
    for (std::size_t n = 0; n < reasons.size(); ++n) reasons[n] = marks.size() != reasons.size() || marks[n] == '1';
  };
  return {std::move(name), write, read};
}

StoredKey notKept(std::string name, std::string value = "") {
  return {std::move(name), [value] { return value; }, [](std::string_view) {}};
}

struct KeysOf {
  const ListField& field;

  StoredKeys operator()(Bounds& bounds) const {
    const bool contains = field.value.kind == FieldKind::Contains;
    return {stored("Contains", bounds.from).onlyIf(contains), stored("From", bounds.from).onlyIf(!contains),
            stored("To", bounds.to).onlyIf(!contains)};
  }
  StoredKeys operator()(ChosenCode& chosen) const {
    return {stored("Category", chosen.position).onlyIf(field.id == FieldId::HealthCategory),
            stored("RemovalType", chosen.position).onlyIf(field.id == FieldId::RemovalType),
            stored("RemovalReason", chosen.position).onlyIf(field.id == FieldId::RemovalReason),
            stored("RemovalWeapon", chosen.position).onlyIf(field.id == FieldId::RemovalWeapon)};
  }
  StoredKeys operator()(DaysCountCriterion& days) const {
    const std::string stem = field.id == FieldId::DaysAbsent ? "Absent" : "Tardy";
    return {stored(stem + "ExcusedChoice", days.excused), stored(stem + "LessGreaterChoice", days.comparison),
            stored(stem + "FromDay", days.fromDay), stored(stem + "ToDay", days.toDay),
            stored(stem + "HowMany", days.howMany)};
  }
  StoredKeys operator()(PeriodAttendanceCriterion& periods) const {
    constexpr const char* stems[] = {"PAAbsent", "PATardy", "PAAbsentOrTardy"};
    const std::string stem = stems[field.id - FieldId::PeriodAbsences];
    return {stored(stem + "ExcusedChoice", periods.ExcusedChoice),
            stored(stem + "LessGreaterChoice", periods.LessGreaterChoice),
            stored(stem + "FromDay", periods.FromDay),
            stored(stem + "ToDay", periods.ToDay),
            stored(stem + "NumberValue", periods.NumberValue, 1),
            stored("PAAbsentNumberValue", periods.NumberValue, 1).onlyIf(false),  // older texts have it for all three
            stored(stem + "TotalChoice", periods.TotalChoice),
            stored(stem + "SectionChoice", periods.SectionChoice),
            storedReasons(stem + "Reasons", periods.Reasons)};
  }
  StoredKeys operator()(TestScoreCriterion& test) const {
    const bool atLeast = test.rule == ScoreRange::AtLeast;
    const std::string& code = test.testCode.empty() ? test.notOffered : test.testCode;
    const TestCodeEntry* known = FindTestCode(code);
    return {notKept("TestName", known ? known->name : ""),
            {"TestNum", [&] { return code; }, [&](std::string_view value) { test.testCode = value; }},
            storedDate("TestFromDate", test.fromDate, false),
            storedDate("TestToDate", test.toDate, true),
            stored("TestFromGrade", test.fromGrade),
            stored("TestToGrade", test.toGrade),
            stored("TestScoresRadio", test.rule),
            stored("TestScoreTypeChoice", test.testsToQuery),
            stored("RITGroupTypeChoice", test.ritGroup),
            stored("TestScoreAtLeast", test.atLeast, 1).onlyIf(atLeast),
            stored("TestScoreFrom", test.from, 1).onlyIf(!atLeast),
            stored("TestScoreTo", test.to, 1).onlyIf(!atLeast)};
  }
  StoredKeys operator()(GpaCriterion& gpa) const {
    return {stored("GPA_TermTypeChoice", gpa.markingSystem),
            stored("GPA_TermChoice", gpa.period),
            stored("GPA_Choice", gpa.calculation),
            stored("GPA_Radio", gpa.rule),
            stored("GPA_AtLeast", gpa.atLeast, 3),
            stored("GPA_From", gpa.from, 3),
            stored("GPA_To", gpa.to, 3)};
  }
  StoredKeys operator()(ChosenActivities&) const { return {}; }  // their records have no slot
  StoredKeys operator()(CourseSectionSelection&) const { return {notKept("From"), notKept("To")}; }
};

StoredKeys keysOf(ListCriterion& criterion, const FieldCatalogue& fields) {
  return std::visit(KeysOf{fields[criterion.field]}, criterion.value);
}

void writeCriteria(std::vector<SettingsRecord>& records, const ListDefinition& list, const FieldCatalogue& fields) {
  for (int slot = 1; const ListCriterion& criterion : list.criteria)
    records.push_back({"Select", slot++, fields[criterion.field].name});
  for (int slot = 1; ListCriterion criterion : list.criteria) {
    for (const StoredKey& key : keysOf(criterion, fields))
      if (key.write) records.push_back({key.name, slot, key.write()});
    if (const auto* activities = std::get_if<ChosenActivities>(&criterion.value))
      for (const auto* ids : {&activities->ids, &activities->elsewhere})
        for (const std::string& id : *ids) records.push_back({"ActivityID", {}, id});
    ++slot;
  }
}

class ListReader {
 public:
  explicit ListReader(const ListChoices& choices) : choices_(choices) {}

  ListDefinition read(const std::vector<SettingsRecord>& records) {
    for (const SettingsRecord& record : records)  // first, as they say what the other records of a slot mean
      if (record.key == "Select" && record.slot) select(*record.slot, record.value);
    for (const SettingsRecord& record : records)
      if (!record.slot)
        readPlain(record.key, record.value);
      else if (record.key != "Select")
        readNumbered(record.key, *record.slot, record.value);
    for (const auto& key : sortKeys_)
      if (key) list_.sortKeys.push_back(*key);
    for (auto& criterion : criteria_)
      if (criterion) add(std::move(*criterion));
    if (!list_.activeStatus()) addActiveStatus();
    hideRefused();
    return list_;
  }

 private:
  static bool within(int slot, std::size_t slots) { return slot >= 1 && std::cmp_less_equal(slot, slots); }

  void tellOnce(const std::string& message) {
    if (told_.insert(message).second) WarningBox(message);
  }
  void tellUnavailable() {
    if (told_.insert("").second) ReportSettings_TellUnavailable();
  }

  const ListField* fieldNamed(const std::string& name, bool (ListField::*allowed)() const) {
    const ListField* field = choices_.fields.find(name);
    if (field && !(field->*allowed)()) tellUnavailable();
    if (field) return field;
    const bool isActivity = name == choices_.fields[FieldId::Activity].name;
    if (Login_IsDistrictLevel() && (isActivity || name == choices_.fields[FieldId::CourseSection].name))
      tellOnce(
          Fmt("This report settings file contained %s fields which can only be accessed when logged into a "
              "specific building. ",
              isActivity ? "activities" : "course section"));
    else if (name != "None")
      tellUnavailable();
    return choices_.fields.findElsewhere(name);
  }

  void select(int slot, const std::string& value) {
    if (slot == 0) list_.selectMode = value == "Ranges" ? ListDefinition::Ranges : ListDefinition::Random;
    if (!within(slot, MaxCriteria)) return;
    const ListField* field = fieldNamed(value, &ListField::maySelectOrSort);
    criteria_[static_cast<std::size_t>(slot - 1)] = field ? std::optional(NewCriterion(*field)) : std::nullopt;
    if (field && field->id == FieldId::CourseSection && field->maySelectOrSort())
      WarningBox(
          "Course Section selection criteria do not get stored in report settings files. Please specify the course "
          "sections for this list.");
  }

  void readPlain(const std::string& key, const std::string& value) {
    if (key == "ListPick")
      pick(value);
    else if (key == "ActivityID")
      activityIds_.insert(value.substr(0, decltype(ActivityDef::ActivityID)::Max));
    else if (key == "Columns")
      list_.columns = std::clamp(Num_FromText(value), 1, MaxListColumns);
    else if (key == "NumberItems")
      list_.numberItems = value.starts_with('T');
    else if (key != "StatLnCheck" && value != "None")
      tellUnavailable();
  }

  void pick(const std::string& name) {
    const ListField* field = fieldNamed(name, &ListField::mayShow);
    if (!field) return;
    const std::size_t most = field->id == FieldId::TestScore ? ListTestSlots : 1;
    if (std::cmp_less(std::ranges::count(list_.printFields, field->id), most)) list_.printFields.push_back(field->id);
  }

  void readNumbered(const std::string& key, int slot, const std::string& value) {
    if (key == "Sort" || key == "Birthdate") return readSort(key, slot, value);
    if (!within(slot, MaxCriteria)) return;
    auto& criterion = criteria_[static_cast<std::size_t>(slot - 1)];
    if (!criterion) return;
    const StoredKeys keys = keysOf(*criterion, choices_.fields);
    if (const auto found = std::ranges::find(keys, key, &StoredKey::name); found != keys.end())
      found->read(value);
    else if (key != "From" && key != "To" && value != "None")
      tellUnavailable();
  }

  void readSort(const std::string& key, int slot, const std::string& value) {
    if (!within(slot, MaxSortKeys)) return;
    auto& sortKey = sortKeys_[static_cast<std::size_t>(slot - 1)];
    if (key == "Birthdate") {
      if (sortKey) sortKey->monthFirst = value == "mmddyy";
    } else if (const ListField* field = fieldNamed(value, &ListField::maySelectOrSort)) {
      sortKey = ListSortKey{field->id};
    }
  }

  void add(ListCriterion criterion) {
    if (auto* activities = std::get_if<ChosenActivities>(&criterion.value)) {
      for (const ActivityDef& activity : choices_.activities.active())
        if (activityIds_.erase(activity.ActivityID.str())) activities->ids.push_back(activity.ActivityID.str());
      activities->elsewhere.assign(activityIds_.begin(), activityIds_.end());
    }
    if (auto* test = std::get_if<TestScoreCriterion>(&criterion.value)) settle(*test);
    if (auto* gpa = std::get_if<GpaCriterion>(&criterion.value)) gpa->putInOrder();
    list_.criteria.push_back(std::move(criterion));
  }

  void settle(TestScoreCriterion& test) {
    test.includeSummary = !list_.criterionOn(FieldId::TestScore);
    if (test.rule != ScoreRange::AtLeast) test.rule = ScoreRange::FromTo;
    test.putInOrder();
    test.testCode = test.testCode.substr(0, 8);
    if (std::ranges::count(choices_.tests, FindTestCode(test.testCode))) return;
    if (!maySelect({FieldId::TestScore, test})) return tellUnavailable();
    test.notOffered = std::exchange(test.testCode, "");
    WarningBox("The standardized test in this report settings file is unknown or is not enabled.");
  }

  bool maySelect(const ListCriterion& criterion) const {
    const Right right = RightToSelect(criterion, choices_.fields);
    return choices_.fields[criterion.field].isHere() &&
           (right == Right::Passwords ? MayShowPasswords() : MayRead(right));
  }

  // The nth test column goes with the nth test criterion.
  void hideRefused() {
    std::vector<bool> hiddenTests;
    for (const ListCriterion& criterion : list_.criteria)
      if (criterion.field == FieldId::TestScore) hiddenTests.push_back(!maySelect(criterion));
    list_.unseenFields.takeFrom(list_.printFields, [&, test = std::size_t{0}](int field) mutable {
      const bool hidden = field == FieldId::TestScore && test < hiddenTests.size() && hiddenTests[test++];
      return hidden || !choices_.fields[field].mayShow();
    });
    list_.unseenSortKeys.takeFrom(
        list_.sortKeys, [&](const ListSortKey& key) { return !choices_.fields[key.field].maySelectOrSort(); });
    list_.unseenCriteria.takeFrom(list_.criteria,
                                  [&](const ListCriterion& criterion) { return !maySelect(criterion); });
  }

  void addActiveStatus() {
    if (list_.criteria.size() < MaxCriteria)
      list_.criteria.push_back(ListDefinition::standard().criteria.front());
    else
      WarningBox("Unable to set the Active Status state for this report settings file.");
  }

  const ListChoices& choices_;
  ListDefinition list_;
  std::array<std::optional<ListSortKey>, MaxSortKeys> sortKeys_;
  std::array<std::optional<ListCriterion>, MaxCriteria> criteria_;
  std::set<std::string> activityIds_, told_;
};
}  // namespace

std::string ReportSettings_WriteList(const ListDefinition& seen, const FieldCatalogue& fields) {
  ListDefinition list = seen;
  list.printFields = seen.unseenFields.with(seen.printFields);
  list.sortKeys = seen.unseenSortKeys.with(seen.sortKeys);
  list.criteria = seen.unseenCriteria.with(seen.criteria);
  std::vector<SettingsRecord> records;
  for (int slot = 1; const ListSortKey& key : list.sortKeys) {
    records.push_back({"Sort", slot, fields[key.field].name});
    if (key.field == FieldId::BirthDate) records.push_back({"Birthdate", slot, BirthDateOrderText(key)});
    ++slot;
  }
  const bool byRanges = list.selectMode == ListDefinition::Ranges;
  records.push_back({"Select", 0, byRanges ? "Ranges" : "Random"});
  writeCriteria(records, list, fields);
  records.push_back({"Columns", {}, std::to_string(list.columns)});
  records.push_back({"NumberItems", {}, list.numberItems ? "T" : "F"});
  for (const int field : list.printFields) records.push_back({"ListPick", {}, fields[field].name});
  return SettingsText_Write(SettingsKind::Lists, records);
}

std::optional<ListDefinition> ReportSettings_ReadList(std::string_view text, const ListChoices& choices) {
  const auto records = SettingsText_Read(text);
  if (!records) return {};
  const bool cutAtLineEnd = text.ends_with('\r') && !std::ranges::count(*records, "NumberItems", &SettingsRecord::key);
  if (cutAtLineEnd) SettingsText_TellDamaged();
  return ListReader(choices).read(*records);
}

void ReportSettings_TellUnavailable() {
  WarningBox(
      "Some items in this file are currently unavailable.  Possible reasons are: insufficient user privileges, custom "
      "fields that no longer exist, fields of another building, or items that are unavailable when logged in at the "
      "district level.");
}

void ReportSettings_TellHiddenCriterion(Right right) {
  WarningBox(
      Fmt("The saved settings select students by data that you can't see, so the wrong students would be listed. To "
          "use these settings, you need access to %s.  See FILE->WHO AM I for more information.",
          NameOfRight(right)));
}

void ReportSettings_TellHiddenCriterion(const ListField& field, Right right) {
  if (field.isHere()) return ReportSettings_TellHiddenCriterion(right);
  WarningBox(
      Fmt("The saved settings select students by %s, so the wrong students would be listed. To use these settings, "
          "please log into a building that has this field.",
          field.name.c_str()));
}
