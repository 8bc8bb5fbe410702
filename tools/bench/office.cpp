// The office's work on all students and all contacts of the district.
#include "bench.h"
#include "office/contacts/contact_duplicates.h"
#include "office/contacts/contact_reports.h"
#include "office/maintenance/mass_change.h"
#include "office/maintenance/renumber_students.h"
#include "session/student_index.h"
#include "sql/queries.h"
#include "sql/tables/Sql_Contacts.h"
#include "sql/tables/student_columns.h"
#include "students/records/student_records.h"
#include "user.h"
#include "whole_district.h"

namespace {
void run(const std::string& statement) {
  SqlErrorList e;
  if (!SqlSucceeded(SqlExecDefault(e, statement))) throw std::runtime_error(e.message);
}

std::vector<StudentValue> storedColumn(const char* column) {
  SqlErrorList e;
  std::vector<StudentValue> values;
  SqlFetchColumn(e, names::Students, column, values);
  for (StudentValue& student : values) student.value = Arg(student.value.i);
  return values;
}

// Reads all students, and gives each a new value with one prepared statement.
void plainlyChange(const char* column) {
  bareTables({&names::Students});
  SqlErrorList e;
  const AllOrNothing changing;  // undone at the end
  std::size_t n = 0;
  SqlDefaultConnection.repeat(e, "UPDATE " + SqlName(names::Students) + " SET " + column + "=? WHERE QELRecordNumber=?",
                              2, [&](std::span<Value> values) {
                                values[0] = Arg(77);
                                values[1] = Arg(static_cast<int>(++n));
                                return n < MemoryList.size();
                              });
}

void massChange() {
  const WholeDistrict open;
  SqlErrorList e;
  const AllOrNothing changing;  // undone at the end
  MassChange change(MassChangeFields().front(), Arg(77), MassChange::Overwrite);
  if (!LockStudentRecords(true) || !RefreshMemoryList() || !SqlSucceeded(change.select(e, AllGrades)) ||
      !SqlSucceeded(change.apply(e)))
    throw std::runtime_error(e.message);
}

void putBuildingsBack() { run("UPDATE " + SqlName(names::Students) + " SET BuildingNumber=DbBuildingNumber"); }

// Puts the numbers back, since other cases use the district later. The plain way does the same.
void withNumbersPutBack(const std::function<void()>& renumber) {
  const std::vector<StudentValue> numbers = storedColumn("StudentID"), grades = storedColumn("Grade");
  run("UPDATE " + SqlName(names::Students) + " SET Grade=1");
  renumber();
  SqlErrorList e;
  AllOrNothing restoring;
  SqlSetColumn(e, names::Students, "StudentID", numbers);
  SqlSetColumn(e, names::Students, "Grade", grades);
  restoring.commit(e);
  RefreshMemoryList();
}

void renumber() {
  const WholeDistrict open;
  withNumbersPutBack([] { RenumberGrade(1, 5'000'000); });
}

// Made-up families fill the table up to 30,000, with higher numbers than a district ever gives.
constexpr std::uint32_t firstMadeUp = 4'294'900'000;
void addContacts() {
  SqlErrorList e;
  std::int32_t count = 0;
  SqlCountRows(e, names::Contacts, count);
  std::vector<ContactRecord> contacts;
  for (int n = count; n < 30'000; ++n)
    contacts.push_back(
        {firstMadeUp + static_cast<std::uint32_t>(n), "Ms.", "Eve", Fmt("Berg%d", n % 500), Fmt("%d Elm St", n)});
  SqlInsert_Contacts(e, contacts);
}
void removeContacts() { run(Fmt("DELETE FROM %s WHERE FamRefNum>=%u", SqlName(names::Contacts).c_str(), firstMadeUp)); }

void duplicates() {
  const BenchUser clerk([] { Dlg_Front()->findChild<QPushButton*>()->click(); });
  RemoveDuplicateContactsStart();
}

void directory() {
  const WholeDistrict open;
  const BenchUser clerk(closePreview);
  PrintContactDirectoryRun({});
}

void readForDirectory() {
  bareStudents();
  bareTables({&names::StuContactRef, &names::StuContactRefOther, &names::Contacts});
}

void addCases(std::vector<BenchCase>& cases) {
  cases.push_back({"office: a mass change of everybody", massChange, [] { plainlyChange("BuildingNumber"); },
                   putBuildingsBack, putBuildingsBack});
  cases.push_back({"office: everybody renumbered, and put back", renumber,
                   [] { withNumbersPutBack([] { plainlyChange("StudentID"); }); }});
  cases.push_back({"office: duplicates among 30,000 contacts", duplicates,
                   [] { bareLoop("SELECT * FROM " + SqlName(names::Contacts) + " FOR UPDATE"); }, addContacts,
                   removeContacts});
  cases.push_back({"office: the directory", directory, readForDirectory});
}
}  // namespace

const BenchCases announced{addCases};
