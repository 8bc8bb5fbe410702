#pragma once
// Measured cases. Each room adds its own through one function here.
#include <functional>
#include <string>
#include <vector>

struct BenchCase {
  std::string name;
  std::function<void()> work;
  std::function<void()>
      plain{};  // the same by the plainest means: a bare client loop, the same texts drawn by a bare painter
  std::function<void()> before{};  // not measured
};

void Bench_Dialogs(std::vector<BenchCase>&);
void Bench_Lists(std::vector<BenchCase>&);
void Bench_Print(std::vector<BenchCase>&);
// Of an opened district.
void Bench_Attendance(std::vector<BenchCase>&);
void Bench_Session(std::vector<BenchCase>&);
void Bench_Sql(std::vector<BenchCase>&);
void Bench_Forms(std::vector<BenchCase>&);
void Bench_Grades(std::vector<BenchCase>&);
void Bench_Students(std::vector<BenchCase>&);
void Bench_StudentWindow(std::vector<BenchCase>&);
