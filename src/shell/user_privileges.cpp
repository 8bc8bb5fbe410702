// File > User Privileges: who uses the program, and what each may do in which building.
#include <algorithm>

#include "platform/alerts.h"
#include "platform/edit_list.h"
#include "platform/fields.h"
#include "session/login_dialogs.h"
#include "session/session.h"
#include "session/users.h"
#include "shell/shell.h"
#include "sql/connection.h"

namespace {
constexpr ItemId users = 2601, rights = 2602, building = 2701, name = 1101, disabled = 1001, setPassword = 1061,
                 add = 1062, remove = 1063;
constexpr int levels = 60110;  // a choice list of this dialog alone

struct RightRow {
  const char* text;
  std::uint8_t PrivilegeSet::*member;
  std::uint8_t level = 0;
};
const RightRow allRights[] = {{"Attendance", &PrivilegeSet::Attendance},
                              {"Schedules", &PrivilegeSet::Schedules},
                              {"Grades", &PrivilegeSet::Grades},
                              {"Period Attendance", &PrivilegeSet::PeriodAttendance},
                              {"Health", &PrivilegeSet::Health},
                              {"Discipline", &PrivilegeSet::Discipline},
                              {"State Reporting", &PrivilegeSet::StateReporting},
                              {"Student General Data", &PrivilegeSet::StudentGeneralData},
                              {"Lunch", &PrivilegeSet::Lunch},
                              {"Activities", &PrivilegeSet::Activities},
                              {"Passwords", &PrivilegeSet::Passwords},
                              {"Sensitive", &PrivilegeSet::Sensitive},
                              {"Standards and Benchmarks", &PrivilegeSet::StandardsAndBenchmarks}};

bool inUse(const UserPrivilegeRecord& user) { return user.InUseMark == 'U'; }

// What is wrong with the users as they stand; empty: nothing.
std::string fault(const UserPrivileges& all) {
  for (const auto& user : all) {
    if (!inUse(user)) continue;
    if (Str_RemoveBlanks(user.UserName).empty()) return "A user has no name.";
    if (Str_CompareNoCase(user.UserName, AdministratorName) == 0) return "That name belongs to the administrator.";
    if (std::ranges::count_if(
            all, [&](const auto& u) { return inUse(u) && Str_CompareNoCase(u.UserName, user.UserName) == 0; }) > 1)
      return Fmt("There are two users named %s.", user.UserName.c_str());
    if (user.PasswordHash.empty()) return Fmt("%s has no password yet.", user.UserName.c_str());
  }
  return "";
}

class Window {
 public:
  Window() : dialog_(601), all_(UserBuffer) {
    Popup_Menu(levels).items = {"Make Changes", "Read Only", "No Access"};
    for (int n = 0; n < std::min<int>(BuildingCount, 10); ++n)
      Combo_Append(building, BuildingTable[static_cast<std::size_t>(n)].Name);
    Combo_SetSelection(building, 1);
    list_.Show(slots());
    List_SelectRow(list_, slots().empty() ? -1 : 0);
    showUser();
    Win_Show(dialog_);
  }

  bool run() {  // true: `UserBuffer` is to be written
    for (;;) {
      const ItemId hit = Dlg_Modal();
      UserPrivilegeRecord none;
      if (!fields_.Accept(hit, user() ? *user() : none) || !rights_.Accept(hit)) continue;
      takeRights();
      switch (hit) {
        case users:
        case building: showUser(); break;
        case name: list_.Show(slots()); break;
        case setPassword: ask(); break;
        case add: addUser(); break;
        case remove: removeUser(); break;
        case Cancel: return false;
        case OK:
          if (const std::string why = fault(all_); !why.empty()) {
            WarningBox(why);
            break;
          }
          UserBuffer = all_;
          return true;
      }
    }
  }

 private:
  std::vector<int> slots() const {
    std::vector<int> used;
    for (int n = 0; n < static_cast<int>(all_.size()); ++n)
      if (inUse(all_[static_cast<std::size_t>(n)])) used.push_back(n);
    std::ranges::sort(used, [&](int a, int b) { return Str_CompareNoCase(at(a).UserName, at(b).UserName) < 0; });
    return used;
  }
  const UserPrivilegeRecord& at(int slot) const { return all_[static_cast<std::size_t>(slot)]; }
  UserPrivilegeRecord* user() {
    return list_.Selected() ? &all_[static_cast<std::size_t>(*list_.Selected())] : nullptr;
  }
  PrivilegeSet& chosenRights() {
    return user()->Rows[static_cast<std::size_t>(std::max(Combo_GetSelection(building), 1) - 1)];
  }

  void showUser() {
    for (const ItemId item : {name, disabled, setPassword, remove, building}) DlgItem_Enable(item, user() != nullptr);
    fields_.Show(user() ? *user() : UserPrivilegeRecord{});
    std::vector<RightRow> rows;
    if (user())
      for (RightRow row : allRights) {
        row.level = chosenRights().*row.member;
        rows.push_back(row);
      }
    rights_.Show(std::move(rows));
  }
  void takeRights() {
    if (user())
      for (const RightRow& row : rights_.rows) chosenRights().*row.member = row.level;
  }
  void select(int slot) {
    const std::vector<int> shown = slots();
    list_.Show(shown);
    List_SelectRow(list_, static_cast<int>(std::ranges::find(shown, slot) - shown.begin()));
    showUser();
  }
  void ask() {
    if (const auto typed = PasswordEntryDialog("New password for " + user()->UserName.str() + ":", true))
      user()->PasswordHash = HashPassword(*typed);
  }
  void addUser() {
    const auto free = std::ranges::find_if_not(all_, inUse);
    if (free == all_.end()) return WarningBox("There is no room for more than 200 users.");
    *free = {};
    free->InUseMark = 'U';
    free->UserName = "New user";
    free->Rows.fill({3, 3, 3, 3, 3, 3, 3, 3, 3, 3, 3, 3, 3});
    select(static_cast<int>(free - all_.begin()));
    DlgItem_SelectText(name);
  }
  void removeUser() {
    *user() = {};
    list_.Show(slots());
    List_SelectRow(list_, slots().empty() ? -1 : 0);
    showUser();
  }

  DlgScope dialog_;
  UserPrivileges all_;
  RowList<int> list_{users, {{"Users", 0, Align::Left, [this](int slot) { return at(slot).UserName.str(); }}}};
  Fields<UserPrivilegeRecord> fields_{
      {Field_Text(name, &UserPrivilegeRecord::UserName), Field_Check(disabled, &UserPrivilegeRecord::IsDisabled)}};
  EditList<RightRow> rights_{
      rights,
      {Cell_Shown<RightRow>({"Right", 24, Align::Left, [](const auto& r) { return std::string(r.text); }}),
       Cell_Menu<RightRow>(
           {"Access", 0, Align::Left,
            [](const auto& r) { return Popup_Menu(levels).items.at(static_cast<std::size_t>(r.level - 1)); }},
           levels, [](RightRow& r, const std::string& taken) {
             r.level = static_cast<std::uint8_t>(Num_FromText(taken));
             return std::string();
           })}};
};
}  // namespace

void UserPrivilegesCommand() {
  if (!AskAdministratorPassword() || !LockPrivileges()) return;
  if (ReadUserPrivileges() && Window().run() && WriteUserPrivileges()) {
    UnlockPrivileges();
    return;
  }
  SqlErrorList ignored;
  SqlRollback(ignored);
}
