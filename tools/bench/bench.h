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
  std::function<void()>
      plain{};  // the same by the plainest means: a bare client loop, the same texts drawn by a bare painter
  std::function<void()> before{};  // not measured
  std::function<void()> after{};   // once: puts back what other cases need
  int plainTimes = 1;              // plain does only one in so many pieces of the work, and its time is multiplied
};

// The statement's rows through the driver alone: every column bound as text, nothing kept.
void bareLoop(const std::string& statement);
void bareTables(std::initializer_list<const TableName*>);  // whole, one after the other
void bareStudents();                                       // what every report reads of all students when it begins

enum class BenchNeeds { Nothing, District };  // District: logged in to its first building, with all rights

struct BenchCases {
  using Add = void (*)(std::vector<BenchCase>&);
  explicit BenchCases(Add, BenchNeeds = BenchNeeds::District);
};
