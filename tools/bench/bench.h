#pragma once
// Measured cases. Each file announces its own, in its last line: const BenchCases announced{addCases};
#include <functional>
#include <initializer_list>
#include <string>
#include <vector>

class TableName;

struct BenchCase {
  std::string name;
  std::function<void()> work;
  std::function<void()> plain{};   // the same done the simplest way: by a bare client loop or painter
  std::function<void()> before{};  // not measured
  std::function<void()> after{};   // once: puts back what other cases need
  int plainTimes = 1;              // plain does only one in this many pieces of the work, and its time is multiplied
};

// Reads the statement's rows with only the driver: every column bound as text, nothing kept.
void bareLoop(const std::string& statement);
void bareTables(std::initializer_list<const TableName*>);  // whole, one after the other
void bareStudents();                                       // what every report reads about all students when it begins

enum class BenchNeeds { Nothing, District };  // District: logged in to its first building, with all rights

struct BenchCases {
  using Add = void (*)(std::vector<BenchCase>&);
  explicit BenchCases(Add, BenchNeeds = BenchNeeds::District);
};
