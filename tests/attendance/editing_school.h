#pragma once
// Three students, a user who may change everything, and another user.
#include "reports/attendance_school.h"
#include "session/right_names.h"
#include "session/rights.h"
#include "sql/lock_holder.h"

class EditingSchool : public AttendanceSchool {
 protected:
  enum : std::uint32_t { Adams = 1, Berg, Cruz };  // with the numbers 101 to 103

  EditingSchool() {
    SessionPrivileges = Rights_AllAt(RightLevel::MakeChanges);
    for (const char* name : {"Adams", "Berg", "Cruz"}) enroll(student(name, 9));
    TestDatabase_Open(other);
  }
  ~EditingSchool() override {
    sqlFault = {};
    SessionPrivileges = {};
    EXPECT_FALSE(SqlDefaultConnection.inTransaction);
  }

  void store(std::uint32_t stuRefNum, const DayCodes& codes, AttendanceRec record = {}) {
    for (const auto& [day, code] : codes) record.AttendanceValue[day - 1] = code;
    EXPECT_TRUE(SqlSucceeded(SqlWriteStudent_Attendance(errors, stuRefNum, record)));
  }

  int committed(const TableName& table, const std::string& column, const std::string& where) {
    int value = -1;
    other.rows(errors, "SELECT " + column + " FROM " + SqlName(table) + " WHERE " + where, {},
               [&](std::span<const Value> row) { value = static_cast<int>(row[0].i); });
    return value;
  }
  int codeOf(std::uint32_t stuRefNum, int day) {
    return committed(names::Attendance, "AttendanceValue", Fmt("StuRefNum=%u AND DayNumber=%d", stuRefNum, day));
  }

  void otherDesk(const std::string& statement) { EXPECT_TRUE(SqlSucceeded(other.run(errors, statement))); }
  void otherDeskHolds(std::uint32_t stuRefNum) {
    otherDesk("START TRANSACTION");
    otherDesk(Fmt("UPDATE %s SET AttendanceValue=4 WHERE StuRefNum=%u AND DayNumber=9",
                  SqlName(names::Attendance).c_str(), stuRefNum));
  }

  void otherDeskTakes(const TableName& table, std::uint32_t stuRefNum, const std::string& user = "") {  // by typing
    otherDesk("DO GET_LOCK(CONCAT(DATABASE(),' " + HolderNote_Text(table, stuRefNum, user) + "'),0)");
  }

  // Drops the copies that a run made before it changed attendance.
  int dropBackups() {
    Lines tables;
    other.rows(errors, "SHOW TABLES LIKE '" + names::Attendance.text() + "\\_%'", {},
               [&](std::span<const Value> row) { tables.push_back(row[0].s); });
    for (const std::string& table : tables) otherDesk("DROP TABLE " + SqlName(table));
    return static_cast<int>(tables.size());
  }

  static void failOnce(std::string beginning) {
    sqlFault = [beginning, failed = false](std::string_view text) mutable {
      return text.starts_with(beginning) && !std::exchange(failed, true);
    };
  }

  Connection other;
};
