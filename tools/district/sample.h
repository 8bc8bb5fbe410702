#pragma once
// The making of a district's database. Each room of the program adds its own data, through one function here;
// they run in this order and see what the earlier ones have made.
#include <cstdint>
#include <filesystem>
#include <string>
#include <vector>

#include "people.h"
#include "sql/connection.h"
#include "sql/tables/Sql_Students.h"

struct School {
  std::int32_t number;
  std::string name, stateNumber;
  int lowest, highest;  // grades
};

struct Order {  // what the command line asks for
  std::string dataSource, user = "root", password;
  std::filesystem::path settings;
  int state = 1, buildings = 3, students = 900;
  std::uint64_t seed = 1;
  bool empty = false;
  int year = 2017;
};

struct Sample {
  const Order& order;
  const StateText& place;
  Random random;
  std::vector<School> schools;
  SqlErrorList errors;

  std::vector<StudentSummaryRecord> students;  // by record number; slot 0 is nobody
};

std::vector<School> Sample_Schools(const Order&);
bool Settings_Write(const Order&, const std::vector<School>&);  // District.ini; an existing one stays

// Every table of the year, and the rows without which the program cannot work. What exists stays.
bool District_Tables(const Order&, const std::vector<School>&, SqlErrorList&);
bool District_Rows(const Order&, const std::vector<School>&, SqlErrorList&);

bool Sample_School(Sample&);    // calendar, staff, settings
bool Sample_Students(Sample&);  // with their families
