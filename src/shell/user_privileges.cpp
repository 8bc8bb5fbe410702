// File > User Privileges: who uses the program, and what each may do in which building. A list with details.
#include <algorithm>
#include <array>
#include <iterator>

#include "platform/alerts.h"
#include "platform/detail_list.h"
#include "platform/edit_list.h"
#include "session/draft.h"
#include "session/login_dialogs.h"
#include "session/right_names.h"
#include "session/session.h"
#include "session/users.h"
#include "shell/shell.h"

namespace {
constexpr ItemId userList = 2601, rightsGrid = 2602, buildingBox = 2701, modelBox = 2702, readOnlyMark = 2703,
                 nameField = 1101, passwordButton = 1061, addButton = 1062, deleteButton = 1063;
constexpr std::array changing{passwordButton, addButton, deleteButton, modelBox};
constexpr int levelMenu = 60110;
constexpr int buildingsWithRights = 10;  // including the district; later ones use the district's rights

struct User : UserPrivilegeRecord {
  std::size_t slot = 0;  // in UserPrivileges
  bool operator==(const User& other) const { return static_cast<const UserPrivilegeRecord&>(*this) == other; }
};

std::vector<User> usersOf(const UserPrivileges& slots) {
  std::vector<User> users;
  for (std::size_t slot = 0; slot < slots.size(); ++slot)
    if (slots[slot].InUseMark == 'U') users.push_back({slots[slot], slot});
  return users;
}

bool byName(const User& a, const User& b) { return Str_CompareNoCase(a.UserName, b.UserName) < 0; }

UserPrivileges slotsOf(const std::vector<User>& users) {
  UserPrivileges slots{};
  for (const User& user : users) {
    auto& rights = (slots[user.slot] = user).Rows;
    std::fill(rights.begin() + buildingsWithRights, rights.end(), rights.front());
  }
  return slots;
}

// Two workstations may have given one slot to different users. Then one of these gets another slot.
UserPrivileges joined(const UserPrivileges& latest, const UserPrivileges& stored, const UserPrivileges& now,
                      Overlap& both) {
  const SameRow<User> same{
      .byKey = [](const User& a, const User& b) { return Str_CompareNoCase(a.UserName, b.UserName) == 0; },
      .byRest = [](const User& a, const User& b) { return a.PasswordHash == b.PasswordHash; },
      .name = [](const User& user) { return user.UserName.str(); },
      .join =
          [](const User& theirs, const User& former, const User& mine, Overlap& here) {
            return User{JoinUsers(theirs, former, mine, here), theirs.slot};
          }};
  const std::vector<User> users = JoinRows(usersOf(latest), usersOf(stored), usersOf(now), same, both);
  UserPrivileges joined{};
  if (users.size() > joined.size()) {
    both.found = true;
    return both.keepsTheirs ? latest : now;
  }
  const auto isFree = [&](std::size_t slot) { return joined[slot].InUseMark != 'U'; };
  for (const User& user : users) {
    std::size_t slot = user.slot;
    if (!isFree(slot))
      for (slot = 0; !isFree(slot) || std::ranges::count(users, slot, &User::slot);) ++slot;
    joined[slot] = user;
  }
  return joined;
}

// Why this user can't be stored; empty: there is no reason.
std::string faultOf(const User& user, const std::vector<User>& all, const UserPrivilegeRecord& stored) {
  const auto sameName = [&](const User& other) { return Str_CompareNoCase(other.UserName, user.UserName) == 0; };
  if (Str_RemoveBlanks(user.UserName).empty()) return "A user has no name.";
  if (Str_CompareNoCase(user.UserName, AdministratorName) == 0) return "That name belongs to the administrator.";
  if (std::ranges::count_if(all, sameName) > 1) return Fmt("There are two users named %s.", user.UserName.c_str());
  const bool neverHadOne = stored.InUseMark == 'U' && stored.PasswordHash.empty();  // another program allows this
  if (user.PasswordHash.empty() && !neverHadOne) return Fmt("%s has no password yet.", user.UserName.c_str());
  return "";
}

class Window {
 public:
  explicit Window(Draft<UserPrivileges>& privileges) : privileges_(privileges) {
    privileges.showAccess(readOnlyMark);
    Popup_Menu(levelMenu).items.assign(RightLevelNames.begin(), RightLevelNames.end());
    for (int n = 0; n < std::min<int>(BuildingCount, buildingsWithRights); ++n)
      Combo_Append(buildingBox, BuildingTable[n].Name);
    Combo_SetSelection(buildingBox, 1);
    List_SetNone(users_.List(), "No users yet.");
    showAll();
    Win_Show(dialog_);
  }

  void run() {  // OK closes it only once the users have been written
    for (;;) {
      const ItemId hit = Dlg_Modal();
      const bool changes = Dlg_Event().what == DlgEvent::Changed || std::ranges::count(changing, hit);
      const bool isAccepted = users_.Accept(hit);
      if (!takeEdits(changes) || !isAccepted) continue;
      switch (hit) {
        case buildingBox: showRights(); break;
        case modelBox: copyRights(); break;
        case passwordButton: askPassword(); break;
        case addButton: addUser(); break;
        case deleteButton:
          if (Alert_Question(Alert::Delete, {users_.Shown()->UserName.str() + " and all rights of this user"}) ==
              Answer::Yes)
            users_.Remove();
          break;
        case OK:
          if (save()) return;
          break;
        case Cancel:
          if (AskSaveChanges(privileges_.changed(), [this] { return save(); }) != Leaving::Stay) return;
          break;
      }
    }
  }

 private:
  void showAll() {
    const std::optional<std::size_t> shown = users_.Shown() ? std::optional(users_.Shown()->slot) : std::nullopt;
    users_.Load(usersOf(privileges_.now), [=](const User& user) { return user.slot == shown; });
  }

  bool takeEdits(bool more) {  // more: the hit makes another change
    privileges_.now = slotsOf(users_.Records());
    if ((!more && !privileges_.changed()) || privileges_.take()) return true;
    showAll();
    return false;
  }

  DetailSetup<User> userDetails() {
    return {.list = userList,
            .columns = {{"Users", 0, Align::Left, [](const User& user) { return user.UserName.str(); }}},
            .fields = {Field_Text(nameField, &User::UserName), Field_Check(1001, &User::IsDisabled)},
            .needRecord = {passwordButton, deleteButton, buildingBox, modelBox},
            .before = byName,
            .show =
                [this](const User*) {
                  showModels();
                  showRights();
                  List_SelectCell(rights_, {users_.Shown() ? 0 : -1, 1});
                },
            .accept = [this](ItemId hit, User&) { return rights_.Accept(hit); }};
  }

  // The grid keeps no levels of its own: its cells read and write those of the user who is shown.
  std::vector<EditColumn<NamedRight>> rightColumns() {
    const auto level = [this](const NamedRight& right) { return users_.Shown() ? right.levelName(shownRights()) : ""; };
    const auto store = [this](NamedRight& right, const std::string& position) {
      shownRights().*right.level = static_cast<std::uint8_t>(Num_FromText(position));
      return std::string();
    };
    return {Cell_Shown<NamedRight>({"Right", 26, Align::Left, [](const NamedRight& right) { return right.name; }}),
            Cell_Menu<NamedRight>({"Access", 0, Align::Left, level}, levelMenu, store)};
  }

  PrivilegeSet& shownRights() { return users_.Shown()->Rows[building_]; }

  void showRights() {
    building_ = std::max(Combo_GetSelection(buildingBox), 1) - 1;
    rights_.Show({std::begin(NamedRights), users_.Shown() ? std::end(NamedRights) : std::begin(NamedRights)});
  }

  void showModels() {  // lists the users whose rights can be copied, in all buildings
    models_ = users_.Records();
    std::erase_if(models_, [this](const User& user) { return users_.Shown() && user.slot == users_.Shown()->slot; });
    std::ranges::sort(models_, byName);
    Combo_Clear(modelBox);
    for (const User& user : models_) Combo_Append(modelBox, user.UserName);
    Combo_SetSelection(modelBox, 0);
  }

  void copyRights() {
    const int chosen = Combo_GetSelection(modelBox);
    if (chosen == 0) return;
    users_.Shown()->Rows = models_[static_cast<std::size_t>(chosen - 1)].Rows;
    showRights();
  }

  void askPassword() {
    User& user = *users_.Shown();
    if (const auto typed = PasswordEntryDialog("New password for " + user.UserName.str() + ":", true))
      user.PasswordHash = HashPassword(*typed);
  }

  void addUser() {
    const UserPrivileges slots = slotsOf(users_.Records());
    const auto free = std::ranges::find_if(slots, [](const auto& slot) { return slot.InUseMark != 'U'; });
    if (free == slots.end()) return WarningBox("There is no room for more than 200 users.");
    User user;
    user.slot = free - slots.begin();
    user.InUseMark = 'U';
    user.UserName = "New user";
    user.Rows.fill(Rights_AllAt(RightLevel::NoAccess));
    users_.Add(user);
    DlgItem_SelectText(nameField);
  }

  bool save() {  // false: the user has been told
    const std::vector<User> all = users_.Records();
    for (const User& user : all) {
      const std::string fault = faultOf(user, all, privileges_.stored()[user.slot]);
      if (fault.empty()) continue;
      users_.Select([&](const User& other) { return other.slot == user.slot; });
      WarningBox(fault);
      return false;
    }
    const bool isStored = privileges_.save();
    showAll();
    return isStored;
  }

  Draft<UserPrivileges>& privileges_;
  DlgScope dialog_{601};
  std::vector<User> models_;
  int building_ = 0;  // whose rights are shown: an index in BuildingTable
  DetailList<User> users_{userDetails()};
  EditList<NamedRight> rights_{rightsGrid, rightColumns()};
};
}  // namespace

void UserPrivilegesCommand() {
  if (!AskAdministratorPassword()) return;
  const auto read = [](bool) {
    return ReadUserPrivileges() ? std::optional(slotsOf(usersOf(UserBuffer))) : std::nullopt;
  };
  Draft<UserPrivileges> privileges({.what = "the users",
                                    .right = Right::None,
                                    .tables = {&names::Privs},
                                    .read = read,
                                    .write = [](auto& edited, auto&) { return SaveUserPrivileges(edited); },
                                    .join = joined});
  if (privileges.openToChange()) Window(privileges).run();
}
