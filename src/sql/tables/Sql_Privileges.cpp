#include "sql/tables/Sql_Privileges.h"

#include <utility>

#include "sql/save_lock.h"
#include "sql/table.h"

namespace {
struct Row : UserPrivilegeRecord {
  std::int16_t slot = 0;
};

struct Privilege {
  const char* column;
  std::uint8_t PrivilegeSet::*level;
};
constexpr Privilege privileges[] = {
    {"Attendance", &PrivilegeSet::Attendance},
    {"Schedules", &PrivilegeSet::Schedules},
    {"Grades", &PrivilegeSet::Grades},
    {"PeriodAttendance", &PrivilegeSet::PeriodAttendance},
    {"Health", &PrivilegeSet::Health},
    {"Discipline", &PrivilegeSet::Discipline},
    {"StateReporting", &PrivilegeSet::StateReporting},
    {"StuGenData", &PrivilegeSet::StudentGeneralData},
    {"Lunch", &PrivilegeSet::Lunch},
    {"Activities", &PrivilegeSet::Activities},
    {"Passwords", &PrivilegeSet::Passwords},
    {"Sensitive", &PrivilegeSet::Sensitive},
    {"Standards", &PrivilegeSet::StandardsAndBenchmarks},
};
constexpr std::size_t kinds = std::size(privileges), buildings = 10;

template <std::size_t n>  // PrivBldg01_Attendance, ... PrivBldg01_Standards, PrivBldg02_Attendance, ...
Column<Row> level() {
  static constexpr std::size_t building = n / kinds;
  static constexpr auto member = privileges[n % kinds].level;
  static const std::string name = Fmt("PrivBldg%02d_%s", static_cast<int>(building) + 1, privileges[n % kinds].column);
  return {static_cast<std::int16_t>(6 + n),
          name.c_str(),
          Sql::SmallInt,
          0,
          [](const Row& r, Value& v) { v.i = r.Rows[building].*member; },
          [](Row& r, const Value& v) { r.Rows[building].*member = static_cast<std::uint8_t>(v.i); }};
}

// Other programs keep the password itself, in a column of ten characters. It stays there, and in the record, until a
// hash replaces it, which has its own column.
constexpr const char* replaced = "!";
constexpr std::size_t mostOfOlder = 9;
bool isOlder(const Row& r) { return r.PasswordHash.view().size() <= mostOfOlder; }

constexpr Column<Row> olderPassword{3,
                                    "Password",
                                    Sql::VarChar,
                                    10,
                                    [](const Row& r, Value& v) { v.s = isOlder(r) ? r.PasswordHash.str() : replaced; },
                                    [](Row& r, const Value& v) { r.PasswordHash = v.s == replaced ? "" : v.s; }};
constexpr Column<Row> passwordHash{136,
                                   "PasswordHash",
                                   Sql::VarChar,
                                   129,
                                   [](const Row& r, Value& v) { v.s = isOlder(r) ? "" : r.PasswordHash.str(); },
                                   [](Row& r, const Value& v) {
                                     if (!v.s.empty()) r.PasswordHash = v.s;
                                   },
                                   "",
                                   true};

template <std::size_t... n>
std::vector<Column<Row>> columns(std::index_sequence<n...>) {
  auto disabled = col<&Row::IsDisabled, Row>(4, "IsNotInUse", Sql::Boolean);
  disabled.in = [](Row& r, const Value& v) { r.IsDisabled = v.i == 1; };
  return {col<&Row::slot, Row>(1, "RecordNum", Sql::SmallInt),
          col<&Row::UserName, Row>(2, "Username", Sql::VarChar, 33),
          olderPassword,
          disabled,
          level<n>()...,
          passwordHash};  // read after the older one
}
const Table<Row> T{names::Privs, columns(std::make_index_sequence<kinds * buildings>()), {1}};
}  // namespace

UserPrivilegeRecord JoinUsers(const UserPrivilegeRecord& latest, const UserPrivilegeRecord& stored,
                              const UserPrivilegeRecord& now, Overlap& both) {
  return JoinColumns(T, Row{latest}, Row{stored}, Row{now}, both);
}

Rc SqlFetchAll_Privileges(SqlErrorList& e, UserPrivileges& users) {
  users = {};
  return T.each(e, {}, [&](const Row& r) {
    if (r.slot < 0 || r.slot >= static_cast<std::int16_t>(users.size())) return;
    auto& user = users[static_cast<std::size_t>(r.slot)] = r;
    user.InUseMark = 'U';
  });
}

Rc SqlWriteAll_Privileges(SqlErrorList& e, const UserPrivileges& users) {
  std::vector<Row> rows;
  for (std::int16_t slot = 0; const auto& user : users) {
    if (user.InUseMark == 'U') rows.push_back({user, slot});
    ++slot;
  }
  return T.replace(e, {}, rows);
}
