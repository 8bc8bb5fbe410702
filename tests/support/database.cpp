#include "support/database.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <fstream>

#include "sql/tables/Sql_DeletedNumbers.h"

namespace {
std::string environment(const char* name) {
  const char* value = std::getenv(name);
  if (!value) {
    std::fprintf(stderr, "%s is not set: start the tests with ./test\n", name);
    std::exit(2);
  }
  return value;
}

// Two data sources: this program's database, and the server itself.
const std::string& database() {
  static const std::string name = [] {
    const std::string made = "test_" + std::to_string(getpid());
    const std::string ini = environment("QEL_TEST_FOLDER") + "/" + made + ".ini";
    std::ofstream out(ini);
    for (const std::string& source : {made, std::string("server")})
      out << "[" << source << "]\nDRIVER=" << environment("QEL_ODBC_DRIVER")
          << "\nSOCKET=" << environment("QEL_TEST_SOCKET") << "\nDATABASE=" << (source == made ? made : "mysql")
          << "\nCHARSET=latin1\n";
    out.close();
    setenv("ODBCINI", ini.c_str(), 1);
    return made;
  }();
  return name;
}

bool holdsLocks() {
  SqlErrorList e;
  std::int64_t open = 1;
  SqlDefaultConnection.rows(e, "SELECT @@in_transaction", {}, [&](std::span<const Value> v) { open = v[0].i; });
  return open != 0 || SqlDefaultConnection.inTransaction || SqlDefaultConnection.workLost;
}

void check(Rc rc, const SqlErrorList& e) { ASSERT_EQ(rc, 0) << e.text << ": " << e.message; }

// Ends the connection and waits until the server has undone its work and released its locks.
void end(Connection& connection, const std::function<void(const std::string& id)>& how) {
  SqlErrorList e;
  std::string id;
  check(
      connection.rows(e, "SELECT CONNECTION_ID()", {}, [&](std::span<const Value> v) { id = std::to_string(v[0].i); }),
      e);
  how(id);
  TestDatabase_Run("BEGIN NOT ATOMIC WHILE EXISTS (SELECT 1 FROM information_schema.PROCESSLIST WHERE ID = " + id +
                   ") DO DO SLEEP(0.005); END WHILE; END");
}
}  // namespace

void TestDatabase_Run(const std::string& statement) {
  database();
  Connection server;
  SqlErrorList e;
  check(server.open(e, {"server", "root", ""}), e);
  check(server.run(e, statement), e);
}

SqlConnectionParams TestDatabase_Login() {
  static const bool made = (TestDatabase_Run("CREATE DATABASE `" + database() + "` CHARACTER SET latin1"), true);
  (void)made;
  return {database(), "root", ""};
}

void TestDatabase_Open(Connection& connection) {
  SqlErrorList e;
  check(connection.open(e, TestDatabase_Login()), e);
}
void TestDatabase_Open() { TestDatabase_Open(SqlDefaultConnection); }

void TestDatabase_Make(std::initializer_list<const TableName*> names) {
  SqlErrorList e;
  SqlDefaultConnection.setLockWait(e, 30);  // the server may still be undoing what a killed connection did
  std::vector<std::string> backups;         // named by the second, so the next test's could clash
  check(SqlDefaultConnection.rows(e, "SHOW TABLES LIKE '%\\_______\\_______'", {},
                                  [&](std::span<const Value> row) {
                                    if (Str_IsDigits(row[0].s.substr(row[0].s.size() - 6))) backups.push_back(row[0].s);
                                  }),
        e);
  for (const std::string& backup : backups) check(SqlDefaultConnection.run(e, "DROP TABLE " + SqlName(backup)), e);
  for (const TableName* name : names) {
    const TableCore* table = TableOf(*name);
    ASSERT_NE(table, nullptr) << name->base();
    check(SqlDefaultConnection.run(e, "DROP TABLE IF EXISTS `" + name->text() + "`"), e);
    check(table->create(e), e);
  }
  check(SqlCreateTable_DeletedNumbers(e), e);
  check(SqlDefaultConnection.run(e, "DELETE FROM DeletedNumbers"), e);
  SqlDefaultConnection.setLockWait(e, 3);
}

void TestDatabase_KillConnection(Connection& connection) {
  end(connection, [](const std::string& id) { TestDatabase_Run("KILL " + id); });
}

void TestDatabase_Close(Connection& connection) {
  end(connection, [&](const std::string&) { connection.close(); });
}

void SqlFault_EachStatement(const std::function<bool()>& operation, const std::function<void(int n)>& check) {
  const bool joined = SqlDefaultConnection.inTransaction;
  for (int n = 1; n < 1000; ++n) {
    int left = n;
    bool failed = false;
    sqlFault = [&](std::string_view text) {
      const bool mayFail = text.starts_with("ROLLBACK") || text.starts_with("SET SESSION");  // harmless
      if (mayFail || --left != 0) return false;
      return failed = true;
    };
    const bool succeeded = operation();
    sqlFault = {};
    if (!failed) {
      EXPECT_TRUE(succeeded) << "without a fault";
      return;
    }
    EXPECT_FALSE(succeeded) << "statement " << n << " failed, and the operation reported success";
    EXPECT_TRUE(joined || !holdsLocks()) << "statement " << n << " failed, and a transaction stayed open";
    check(n);
    if (testing::Test::HasFailure()) return;
  }
  FAIL() << "more than 1000 statements";
}
