// Minnesota: what the course catalog's files need, and the youngest students' early education.
#include "sample.h"
#include "sql/ensure.h"
#include "sql/names.h"
#include "sql/queries.h"
#include "sql/tables/Sql_EarlyEducation.h"
#include "sql/tables/Sql_SysInfo.h"

namespace {
bool addCatalogue(Sample& sample) {
  if (sample.order.state != Minnesota) return true;
  const auto run = [&](const TableName& table, const std::string& change) {
    return SqlSucceeded(SqlDefaultConnection.run(sample.errors, "UPDATE " + SqlName(table) + " SET " + change));
  };
  for (const School& school : sample.schools) {
    RegisterBuildingTables(school.number, sample.order.year);
    RegisterSysInfoTables(school.number, sample.order.year);
    TeacherRoomTables rooms;
    if (!SqlSucceeded(SqlLoadAll_SysInfo_Rooms(sample.errors, rooms, 0))) return false;
    for (std::size_t room = 1; room < rooms.RoomNames.size(); ++room)
      if (!Str_Trim(rooms.RoomNames[room]).empty())
        rooms.RoomSites[room] = static_cast<std::int16_t>(Num_FromText(school.stateNumber));
    // The course's own number stands in for the state's code, which a district takes from the state's list.
    if (!SqlSucceeded(SqlWriteAll_SysInfo_Rooms(sample.errors, rooms)) ||
        !run(names::Courses,
             "ScedCode=LPAD(CourseNum,5,'0'),CourseLevel=2,StandardAddressed=2,SequenceNumber=1,"
             "SequenceLimit=1,AcademicYear=1,Calendar=1 WHERE Weight>0") ||
        !run(names::CourseSections,
             "IsTeacherOfRecord_Primary=1,InstructionMinutesPerTerm=4250,"
             "IsMarkingIndicator=(TermCode IN (2,4))"))  // the terms that have their grades
      return false;
  }
  return true;
}

// The same courses last year, marked with what graduation requires, so that there is something to import.
bool addLastYearsCatalogue(Sample& sample) {
  if (sample.order.state != Minnesota) return true;
  const auto run = [&](const std::string& statement) { return SqlSucceeded(SqlExecDefault(sample.errors, statement)); };
  const int year = sample.order.year;
  for (const School& school : sample.schools) {
    for (const TableName* table : {&names::Courses, &names::CourseSections}) {
      const std::string now = table->made(year, school.number), then = table->made(year - 1, school.number);
      if (!run("CREATE TABLE " + SqlName(then) + " LIKE " + SqlName(now)) || !run(BuildInsertSelectAll(now, then)))
        return false;
    }
    if (!run("UPDATE " + SqlName(names::Courses.made(year - 1, school.number)) +
             " SET IsGradRequirement=1 WHERE CourseName LIKE 'ENGLISH%'"))
      return false;
  }
  return District_NoteVersion(year - 1, sample.errors);
}

bool addEarlyEducation(Sample& sample) {
  if (sample.order.state != Minnesota) return true;
  constexpr int everyNth = 3;
  for (int youngest = 0; const StudentsRow& child : sample.students) {
    if (!child.IsInUse || child.Grade != 0 || youngest++ % everyNth) continue;
    const int n = youngest / everyNth;
    const bool scholarship = n % 3 == 1;
    EarlyEducationRecord record{.RecordKind = scholarship, .RegistrationDate = sample.days.front()};
    record.ProgramName = record.FeeStatus = static_cast<std::int16_t>(1 + n % 2);
    record.FundingSource = scholarship;
    record.ParentFee = record.SR = !scholarship;
    record.CountyOfResidence = Fmt("%02d", child.County);
    record.ImmunizationsUpToDate = true;
    record.RegisteringPerson1 = {.LastName = child.LastName.view(),
                                 .FirstName = n % 2 ? "Maria" : "Karen",
                                 .RegisteringPersonType = 4,
                                 .EducationBackground = 5,
                                 .EmploymentStatus = 1,
                                 .HouseholdIncome = "52000",
                                 .NoOfPeopleInHousehold = 4};
    if (!SqlSucceeded(SqlWriteStudent_EarlyEducation(sample.errors, child.StuRefNum, {record}))) return false;
  }
  return true;
}

const SampleStep catalogueStep{"course catalogue", {"courses"}, addCatalogue};
const SampleStep lastYearStep{"last year's catalogue", {"course catalogue"}, addLastYearsCatalogue};
const SampleStep earlyStep{"early education", {"enrollment"}, addEarlyEducation};
}  // namespace
