// The administrator's password for a new district. There is no default: without one the tool stops.
#include <termios.h>
#include <unistd.h>

#include <iostream>
#include <string>

#include "platform/text.h"
#include "sample.h"
#include "session/users.h"
#include "sql/locks.h"
#include "sql/names.h"
#include "sql/tables/Sql_SysInfo.h"

namespace {
class NoEcho {
 public:
  NoEcho() : terminal_(tcgetattr(STDIN_FILENO, &before_) == 0) {
    if (!terminal_) return;
    termios quiet = before_;
    quiet.c_lflag &= ~static_cast<tcflag_t>(ECHO);
    tcsetattr(STDIN_FILENO, TCSAFLUSH, &quiet);
  }
  ~NoEcho() {
    if (!terminal_) return;
    tcsetattr(STDIN_FILENO, TCSAFLUSH, &before_);
    std::cerr << '\n';
  }
  NoEcho(const NoEcho&) = delete;
  NoEcho& operator=(const NoEcho&) = delete;

 private:
  termios before_{};
  bool terminal_;
};
}  // namespace

std::string Password_Ask(const std::string& question) {
  std::cerr << question << std::flush;
  const NoEcho hidden;
  std::string typed;
  std::getline(std::cin, typed);
  return Text_FromUtf8(typed);
}

bool District_Administrator(const Order& order, SqlErrorList& e) {
  TableName& settings = names::SysInfo_AdminInfo;
  const TableName::Switch ofDistrict(settings, settings.made(order.year, 0));
  AdminInfoRow row;
  if (!SqlSucceeded(SqlFetchAll_SysInfo_AdminInfo(e, row))) return false;
  if (!row.AdminPassword.empty()) return true;

  const std::string password = Password_Ask("Choose the administrator's password: ");
  if (password.empty() || Password_Ask("Once more: ") != password) {
    AddProgramErrorToErrorList(
        e, password.empty() ? "An administrator's password is needed." : "The two entries are not the same.");
    return false;
  }
  row.AdminPassword = HashPassword(Str_UpperCopy(password));
  return SqlSucceeded(SqlWriteAll_SysInfo_AdminInfo(e, row));
}
