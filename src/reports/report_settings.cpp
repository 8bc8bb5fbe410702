#include "reports/report_settings.h"

#include <algorithm>
#include <map>
#include <utility>

#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/lists.h"
#include "platform/text.h"
#include "session/codes/code_items.h"
#include "session/preferences.h"
#include "session/session.h"
#include "sql/locks.h"

namespace {
constexpr ItemId buildings = 2701, savedNames = 2601, nothingSaved = 2501, selectButton = 1061, newButton = 1062,
                 deleteButton = 1063;
constexpr const char* nothing = "Nothing has been saved here yet.";

void fillBuildings() {
  std::vector<std::string> texts = {"All Buildings"};
  for (int n = 0; n < BuildingCount; ++n) texts.push_back(BuildingTable[static_cast<std::size_t>(n)].Name.str());
  Combo_Fill(buildings, texts);
  Combo_SetSelection(buildings, std::max(BuildingIndexOfNumber(LoggedInBuilding()), 0) + 2);
}
std::int32_t buildingShown() {
  const int entry = Combo_GetSelection(buildings);
  return entry < 2 ? -1 : BuildingNumberAt(entry - 2);
}

auto& usedLast(SettingsKind kind) { return Preferences.LastSettings[static_cast<std::size_t>(kind) - 1]; }

// What each editor has opened or saved last: others may save under the same name in the meantime.
struct Opened {
  std::string name;
  bool older = false;
  std::string content;
};
std::map<SettingsKind, Opened> openedBy;

void noteOpened(SettingsKind kind, const std::string& name, bool older) {
  openedBy[kind] = {name, older, SettingAsStored(kind, name, older)};
}

bool isOvertaken(SettingsKind kind, std::string_view name, bool older, const std::string& stored) {
  const Opened& opened = openedBy[kind];
  return Str_CompareNoCase(opened.name, name) == 0 && opened.older == older && stored != opened.content;
}

class Chooser {
 public:
  Chooser(SettingsKind kind, bool mayEdit) : kind_(kind), mayEdit_(mayEdit) {}

  void Show(std::vector<SettingsName> names) {
    const auto last = std::ranges::find(names, usedLast(kind_).str(), &SettingsName::name);
    const int unused = mayEdit_ || names.empty() ? -1 : 0;  // if the user may make a new one, none is selected
    const int row = last == names.end() ? unused : static_cast<int>(last - names.begin());
    list_.Show(std::move(names));
    List_SelectRow(list_, row);
    touched_ = false;
    Arrange();
  }
  bool Read() {
    auto names = SettingsNames(kind_, building_);
    if (names) Show(std::move(*names));
    return names.has_value();
  }
  bool ChooseBuilding() {
    if (building_ == buildingShown()) return true;
    building_ = buildingShown();
    return Read();
  }
  bool Delete() {  // false: it failed
    if (!Selected() || Alert_Question(Alert::Delete, {"\"" + Selected()->name + '"'}) != Answer::Yes) return true;
    return DeleteSetting(kind_, Selected()->name) && Read();
  }

  void Arrange() {
    const bool own = building_ == LoggedInBuilding();
    DlgItem_Show(nothingSaved, list_.Rows().empty());
    DlgItem_Enable(selectButton, Selected());
    DlgItem_Enable(newButton, own);
    DlgItem_Enable(deleteButton, own && Selected() && touched_ && MayChangeSettings(kind_));
    Dlg_MapKey(Key::Return, Selected() ? selectButton : 0, mayEdit_ ? savedNames : 0);  // otherwise it means New
  }
  void Touch() {
    touched_ = true;
    Arrange();
  }
  const SettingsName* Selected() const { return list_.Selected(); }

 private:
  SettingsKind kind_;
  bool mayEdit_;
  bool touched_ = false;  // the user has selected a name, which enables Delete
  std::int32_t building_ = LoggedInBuilding();
  RowList<SettingsName> list_{
      savedNames, {{.text = [](const SettingsName& s) { return s.name; }}}, {.doubleClick = selectButton}};
};

SettingsChoice choose(const SettingsName& chosen, bool toEdit) {
  if (toEdit && chosen.building != LoggedInBuilding())
    WarningBox(
        "When editing a report settings file from a different building, you will be required to save changes to a new "
        "file that will be specific to the building for which you are currently logged in.");
  return {SettingsChoice::Chosen, chosen};
}

constexpr ItemId nameField = 1101;
constexpr std::size_t longestName = 28;

// The name as it will be stored; empty: refused, and the user is back in the field.
std::string typedName() {
  std::string name = Str_TrimTrailing(DlgItem_GetText(nameField));
  if (name.ends_with(".rpt")) name = Str_TrimTrailing(std::string_view(name).substr(0, name.size() - 4));
  const bool special = name.find_first_of("\"%&()*+./:=\\~") != std::string::npos;
  if (!special && !name.empty() && name.size() <= longestName) return name;
  if (special)
    WarningBox(
        Refusal_Text(name, "Special characters such as slashes, quote marks, etc. are not permitted in a file name."));
  else if (name.empty())
    WarningBox("Please type a name for the lists report settings file.");
  else
    WarningBox(Refusal_Text(name, Fmt("A name has at most %zu characters.", longestName)));
  DlgItem_SetText(nameField, name);
  DlgItem_SelectText(nameField);
  return "";
}

// "Bus 2" after "Bus": a user who doesn't replace a file wants another name, and Return must not ask the same again.
void proposeNextName(std::string name) {
  const std::size_t blank = name.find_last_of(' ');
  const std::string_view last = std::string_view(name).substr(blank + 1);
  const bool numbered =
      blank != name.npos && !last.empty() && last.size() < 4 && last.find_first_not_of("0123456789") == last.npos;
  const std::string next = " " + std::to_string(numbered ? Num_FromText(last) + 1 : 2);
  if (numbered) name.resize(blank);
  DlgItem_SetText(nameField, name.substr(0, longestName - next.size()) + next);
}

bool asksToReplace() { return Alert_Question(Alert::ReplaceReportSettings) == Answer::Yes; }

// Replaces only what the user has agreed to replace: others may save under the same name during the question.
// `mayReplace` is asked unless they have already done so.
enum class Storing { Done, Failed, Declined };
Storing store(SettingsKind kind, const std::string& name, bool older, const StoreSettings& storeAs,
              bool (*mayReplace)()) {
  for (bool overtaken = false;;) {
    const NameUse use = SettingsNameUse(kind, name, older);
    if (use == NameUse::Refused) return Storing::Failed;
    const bool replaces = use == NameUse::Taken;
    const std::string agreed = replaces ? SettingAsStored(kind, name, older) : "";
    overtaken |= isOvertaken(kind, name, older, agreed);
    if (replaces && !(overtaken ? AskToReplaceOthersChanges('"' + name + '"') : mayReplace())) return Storing::Declined;
    SqlErrorList e;
    AllOrNothing writing;
    overtaken = replaces && SettingAsStored(kind, name, older, true) != agreed;
    if (overtaken) continue;
    const Stored stored = storeAs(name, replaces, older);
    if (stored == Stored::NameTaken) continue;
    if (stored == Stored::No) return Storing::Failed;
    const bool isKept = SqlSucceededOrTold(writing.commit(e), e, "There was a problem saving the report settings.");
    return isKept ? Storing::Done : Storing::Failed;
  }
}
}  // namespace

SettingsChoice ReportSettings_Dialog(SettingsKind kind, bool mayEdit, bool otherBuildings) {
  if (mayEdit) openedBy.erase(kind);
  auto names = SettingsNames(kind, LoggedInBuilding());
  if (!names) return {SettingsChoice::Cancelled};
  if (names->empty() && !otherBuildings) {
    if (!mayEdit) WarningBox(nothing);
    return {SettingsChoice::None};
  }
  const DlgScope dlg(350);
  DlgItem_Show(buildings, otherBuildings);
  DlgItem_Show(newButton, mayEdit);
  DlgItem_Show(deleteButton, mayEdit);
  fillBuildings();
  Chooser chooser(kind, mayEdit);
  chooser.Show(std::move(*names));
  DlgItem_SelectText(savedNames);
  Win_Show(dlg);
  for (bool going = true; going;) switch (Dlg_Modal()) {
      case selectButton:
        if (!chooser.Selected()) break;
        usedLast(kind) = chooser.Selected()->name;
        if (mayEdit) noteOpened(kind, chooser.Selected()->name, Dlg_Event().alt);
        return choose(*chooser.Selected(), mayEdit && otherBuildings);
      case savedNames: chooser.Touch(); break;
      case newButton: return {SettingsChoice::New};
      case deleteButton: going = chooser.Delete(); break;
      case buildings: going = chooser.ChooseBuilding(); break;
      case Cancel: going = false; break;
      default: chooser.Arrange();
    }
  return {SettingsChoice::Cancelled};
}

std::optional<SettingsName> ReportSettings_PickFirst(SettingsKind kind) {
  const auto names = SettingsNames(kind, LoggedInBuilding());
  if (!names || names->empty()) return {};
  return names->front();
}

bool ReportSettings_SaveAgain(SettingsKind kind, const std::string& name, bool older, const StoreSettings& storeAs) {
  if (store(kind, name, older, storeAs, [] { return true; }) != Storing::Done) return false;
  noteOpened(kind, name, older);
  return true;
}

std::optional<std::string> ReportSettings_SaveDialog(SettingsKind kind, std::string_view proposed,
                                                     const StoreSettings& storeAs) {
  const DlgScope dlg(351);
  DlgItem_LimitText(nameField, longestName);
  DlgItem_SetText(nameField, proposed);
  DlgItem_SelectText(nameField);
  Win_Show(dlg);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return {};
    if (hit != OK) continue;
    const bool older = Dlg_Event().alt;
    const std::string name = typedName();
    if (name.empty()) continue;
    const Storing stored = store(kind, name, older, storeAs, asksToReplace);
    if (stored == Storing::Done) {
      noteOpened(kind, name, older);
      usedLast(kind) = name;
      return name;
    }
    if (stored == Storing::Declined) proposeNextName(name);
    DlgItem_SelectText(nameField);
  }
}
