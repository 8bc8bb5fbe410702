#pragma once
// Makes a district's database. Each part of the program adds its data in a file of its own, whose last line announces
// it: const SampleStep step{"lunch", {"enrollment"}, addLunch};
#include <cstdint>
#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "people.h"
#include "session/session.h"
#include "sql/connection.h"
#include "sql/tables/Sql_Contacts.h"
#include "sql/tables/Sql_Students.h"

struct School {
  std::int32_t number;
  std::string name, stateNumber;
  int lowest, highest;  // grades
};

struct Order {  // what the command line asks for
  std::string dataSource, user = "root";
  std::filesystem::path settings;
  int state = Minnesota, buildings = 3, students = 0;
  std::uint64_t seed = 1;
  bool empty = false;
  int year = 0;  // the first calendar year of the school year: every date of a step follows from it
};

struct Stay {  // the school days, counted from 0, on which a student belongs to the school
  int first, last;
};

// What a student has in one period all year: one course, or several one after the other, each for a part of the year.
struct CourseClass {
  struct Section {
    std::int16_t course;
    std::uint8_t section;
  };
  int period;
  std::vector<Section> sections;
  int teacher;                    // of the first
  int students = 0, members = 0;  // these have not left
};
struct CourseBlock {
  int lowest, highest;  // grades
  bool elective;
  std::vector<CourseClass> classes;
};
struct SchoolCourses {
  std::vector<CourseBlock> blocks;
  std::vector<std::vector<std::size_t>> requests;  // of blocks, by record number
};

struct Sample {
  const Order& order;
  const StateText& place;
  Random random;
  std::vector<School> schools;
  SqlErrorList errors;

  std::vector<Seconds1904> days{};  // of the school year
  // By record number; slot 0 is nobody.
  std::vector<StudentsRow> students{};
  std::vector<StudentContactRef> contacts{};
  std::vector<Stay> stays{};
  std::map<std::int32_t, SchoolCourses> courses{};  // by building
};
std::vector<int> Sample_StudentsOf(const Sample&, const School&);     // their record numbers
std::vector<std::string> Sample_TeachersOf(Sample&, const School&);   // "Ann Olson"
Seconds1904 Sample_Time(Sample&, int day, int fromHour, int toHour);  // on a school day

std::vector<School> Sample_Schools(const Order&);
// Write District.ini and its folder, and report a failure.
bool Settings_WriteSample(const Order&), Settings_WriteBlank(const Order&);

// Create every table of the year, and the rows that the program needs. What exists stays. New settings are copied from
// the year before, if there is one.
bool District_Tables(const Order&, const std::vector<School>&, SqlErrorList&);
bool District_Rows(const Order&, const std::vector<School>&, SqlErrorList&);
bool District_NoteVersion(int year, SqlErrorList&);
bool District_Administrator(const Order&, SqlErrorList&);  // asks for the password of a real district
bool District_Open(SqlErrorList&);                         // creates the one table that District_Tables leaves out
std::string Password_Ask(const std::string& question);

// Adds last year's students to a year that exists, and reports what is unusual. False: nothing was written.
bool District_AddStudents(const Order&, SqlErrorList&);

// One part's data. It runs after the steps that it names, and sees what they have made. Its random numbers depend only
// on the seed and its name, so a new step changes no other.
struct SampleStep {
  SampleStep(std::string name, std::vector<std::string> after, bool (*add)(Sample&));
};
bool Sample_Make(const Order&, const std::vector<School>&);  // runs all steps, and reports a failure
