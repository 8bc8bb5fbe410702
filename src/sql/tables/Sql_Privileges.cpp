#include "sql/tables/Sql_Privileges.h"

#include <utility>

#include "sql/table.h"

namespace {
struct Row : UserPrivilegeRecord {
  std::int16_t slot = 0;
  FixedText<9> former;  // the password as other programs store it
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

constexpr const char* moved = "!";  // in its former column: no typed password gives it

template <std::size_t... n>
std::vector<Column<Row>> columns(std::index_sequence<n...>) {
  auto password = col<&Row::former, Row>(3, "Password", Sql::VarChar, 10);
  password.out = [](const Row&, Value& v) { v.s = moved; };
  auto disabled = col<&Row::IsDisabled, Row>(4, "IsNotInUse", Sql::Boolean);
  disabled.in = [](Row& r, const Value& v) { r.IsDisabled = v.i == 1; };
  return {col<&Row::slot, Row>(1, "RecordNum", Sql::SmallInt),
          col<&Row::UserName, Row>(2, "Username", Sql::VarChar, 33),
          password,
          disabled,
          level<n>()...,
          col<&Row::PasswordHash, Row>(136, "PasswordHash", Sql::VarChar, 129)};
}
const Table<Row> T{names::Privs, columns(std::make_index_sequence<kinds * buildings>()), {1}};
}  // namespace

Rc SqlAddColumns_Privileges(SqlErrorList& e) { return T.addColumns(e, std::array<std::int16_t, 1>{136}); }

Rc SqlFetchAll_Privileges(SqlErrorList& e, UserPrivileges& users) {
  users = {};
  return T.each(e, {}, [&](const Row& r) {
    if (r.slot < 0 || r.slot >= static_cast<std::int16_t>(users.size())) return;
    auto& user = users[static_cast<std::size_t>(r.slot)] = r;
    user.InUseMark = 'U';
    if (user.PasswordHash.empty() && r.former != moved) user.PasswordHash = r.former.view();
  });
}

Rc SqlUpdatePassword_Privileges(SqlErrorList& e, std::size_t slot, const UserPrivilegeRecord& user) {
  return T.update(e, {user}, T.eq(1, Arg(static_cast<int>(slot))), std::array<std::int16_t, 2>{3, 136});
}

Rc SqlWriteAll_Privileges(SqlErrorList& e, const UserPrivileges& users) {
  std::vector<Row> rows;
  for (std::int16_t slot = 0; const auto& user : users) {
    if (user.InUseMark == 'U') rows.push_back({user, slot});
    ++slot;
  }
  return T.replace(e, {}, rows);
}
