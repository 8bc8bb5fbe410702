#include "list_school.h"

#include "platform/print.h"
#include "session/admin_info.h"
#include "session/course_table.h"
#include "session/preferences.h"
#include "session/student_index.h"
#include "support/database.h"
#include "support/students.h"

void ListSchool::SetUp() {
  using namespace names;
  TestDatabase_Open();
  for (const int building : {0, 5}) {
    RegisterSysInfoTables(building, 2017);
    TestDatabase_Make({&SysInfo_Teachers, &SysInfo_Rooms});
  }
  // clang-format off
  TestDatabase_Make({&Students, &Contacts, &StuContactRef, &StuContactRefOther, &StudentLunch, &EnrollmentHistoryV3,
      &Removals, &ScheduleGrades, &ScheduleGradesOther, &Attendance, &AttCodes, &AttLastLocation, &names::DayNames,
      &PeriodAttendance, &TestScores, &Standards_Basic, &HealthHistory, &Courses, &CourseSections, &ReportSettings,
      &CustomFields_TableDescriptions, &CustomFields_TableListing, &CustomFields_StudentData, &Activities_DefsMain,
      &Activities_DefsRef, &Activities_YearSpecificDefs, &Activities_Student, &SysInfo_Reasons, &SysInfo_Cutoffs,
      &SysInfo_GradeValues, &SysInfo_SchoolData, &SysInfo_AdminInfo,
      &SysInfo_SpecialAtt_KA, &SysInfo_SpecialAtt_KB, &SysInfo_SpecialAtt_KC, &SysInfo_SpecialAtt_KD,
      &SysInfo_SpecialAtt_EC, &SysInfo_SpecialAtt_HK, &SysInfo_SpecialAtt_KG, &SysInfo_SpecialAtt_01,
      &SysInfo_SpecialAtt_02, &SysInfo_SpecialAtt_03, &SysInfo_SpecialAtt_04, &SysInfo_SpecialAtt_05,
      &SysInfo_SpecialAtt_06, &SysInfo_SpecialAtt_07, &SysInfo_SpecialAtt_08, &SysInfo_SpecialAtt_09,
      &SysInfo_SpecialAtt_10, &SysInfo_SpecialAtt_11, &SysInfo_SpecialAtt_12});
  // clang-format on
  StateSelector = Minnesota;
  LastPeriodNumber = 7;
  SessionPrivileges = {2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2};
}

void ListSchool::TearDown() {
  MemList_Set({});
  SessionPrivileges = {};
  StateSelector = Minnesota;
  Preferences = {};
  allCourses.assign(CourseCount, {});
}

std::uint32_t ListSchool::add(const char* lastName, const std::function<void(StudentsRow&)>& more) {
  StudentsRow student;
  student.StudentID = 1000 + ++students_;
  student.StuRefNum = 700u + static_cast<std::uint32_t>(students_);
  student.LastName = lastName;
  student.FirstName = "Ann";
  student.DbBuildingNumber = 5;
  student.Grade = 9;
  student.IsMember = student.IsInUse = true;
  if (more) more(student);
  const auto store = [&](const StudentsRow& row, int recordNumber) {
    written(SqlInsert_Students(errors, row, recordNumber));
    written(SqlSave_MoreStudents(errors, row, recordNumber));
    MemList_Put(recordNumber, row);
  };
  if (const auto stranger = TestStranger(student)) store(*stranger, StrangersNumber);
  store(student, students_ < StrangersNumber ? students_ : students_ + 1);
  return student.StuRefNum;
}

void ListSchool::link(std::uint32_t student, const std::vector<Link>& links, StudentContactRef personal) {
  personal.StuRefNum = student;
  for (std::size_t slot = 0; const auto& [type, relation, lastName, city] : links) {
    personal.Slots[slot++] = {.FamRefNum = ++contacts_,
                              .IsUsed = true,
                              .RecordType = static_cast<std::int16_t>(type),
                              .Description = relation};
    if (!lastName) continue;
    ContactRecord contact{contacts_, "Ms.", "Eve", lastName, "1 Elm St", city, "MN", "55731", "e@x.org", "secret"};
    contact.Phones[0] = {10, "555-0100", "evenings"};
    written(SqlInsert_Contacts(errors, contact));
  }
  written(SqlSave_StudentContactRef(errors, personal));
}

void ListSchool::addCourses() {
  written(SqlDefaultConnection.run(errors, "INSERT INTO " + SqlName(names::Courses) + " (CourseNum) VALUES (12),(30)"));
  ASSERT_TRUE(LoadCourseData());
  const auto course = [](std::size_t number, const char* name, std::uint8_t sections) {
    NewCoursesStruct& made = allCourses[number];
    made.CourseName = made.StoredName = name;
    made.CourseTermType = Term::Sem1;
    made.IsTermGrade = true;
    made.Weight = 1;
    made.GpaVal = 14;
    for (std::uint8_t n = 1; n <= sections; ++n)
      made.Sections[n - 1u] = {.IsInUse = true,
                               .SectionID = n,
                               .TermCode = static_cast<std::uint8_t>(Term::Year + n),
                               .Period = 3,
                               .Teacher = n};
  };
  course(12, "ALGEBRA", 2);
  course(30, "ART", 1);
  ASSERT_TRUE(WriteCourseData());
  GradeValueTable grades;
  for (std::size_t n = 2; n <= 6; ++n) grades[n] = {"A ", static_cast<float>(n - 2), true, true};
  written(SqlWriteAll_SysInfo_GradeValues(errors, grades));
}

void ListSchool::schedule(std::uint32_t student, const std::vector<ListSection>& sections, std::uint8_t grade) {
  StuSchedGradesRec record;
  for (std::size_t slot = 0; const auto [course, section] : sections)
    record.slots[slot++] = {static_cast<std::int16_t>(course), static_cast<std::uint8_t>(section), 0, {.term = grade}};
  written(SqlWriteStudent_ScheduleGrades(errors, student, record));
}

void ListSchool::useTests(const std::vector<const char*>& codes) {
  for (std::size_t slot = 0; const char* code : codes) Preferences.TestCodeSelections[slot++] = {1, 0, code};
}

ListDefinition ListSchool::listOf(std::vector<int> fields, const std::vector<ListCriterion>& criteria) {
  ListDefinition list = ListDefinition::standard();
  list.printFields = std::move(fields);
  list.criteria.insert(list.criteria.end(), criteria.begin(), criteria.end());
  list.columns = 1;
  return list;
}

ListSchool::Texts ListSchool::linesOf(const ListDefinition& list) {
  const ListChoices choices = ListChoices::load().value();
  const auto run = ListRun::make(list, choices);
  if (!run) return {};
  const TableText table = ListTextOutput(list, choices.fields, *run);
  Texts lines(static_cast<std::size_t>(table.rows) + 1);
  for (int column = 0; const TableText::Column& heading : table.columns) {
    for (int row = -1; std::string & line : lines) {
      line += (column ? "|" : "") + (row < 0 ? heading.title : table.text(row, column));
      ++row;
    }
    ++column;
  }
  return lines;
}

ListSchool::Texts ListSchool::rowsOf(const ListDefinition& list) {
  Texts lines = linesOf(list);
  if (!lines.empty()) lines.erase(lines.begin());
  return lines;
}

std::vector<ListSchool::Texts> ListSchool::pagesOf(const ListDefinition& list) {
  const ListChoices choices = ListChoices::load().value();
  const ListRun run = ListRun::make(list, choices).value();
  const ListPage page = StudentListPage(list, choices, run, SchoolCalendar::load().value());
  std::vector<Texts> pages;
  for (const Page& drawn : PrintJob_LayOut([&] { PrintList(list, run, page); }).pages) {
    pages.push_back(Page_Rows(drawn));
    for (const auto& item : drawn.items)
      if (const auto* text = std::get_if<DrawnText>(&item))
        EXPECT_TRUE(text->place.bottom <= PrintJob.pageHeight && text->place.right <= PrintJob.pageWidth) << text->text;
  }
  return pages;
}
