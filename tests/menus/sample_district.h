#pragma once
// Creates a district with the setup program, in place of the test database, and opens the program on it.
#include <filesystem>
#include <string>

#include "session/right_names.h"

class SampleDistrict {
 public:
  enum Place { District = 1, ElementarySchool, HighSchool };  // as the choice of buildings lists them
  SampleDistrict(const std::string& options, int state);      // "--empty", "--students 26"
  ~SampleDistrict();
  SampleDistrict(const SampleDistrict&) = delete;
  SampleDistrict& operator=(const SampleDistrict&) = delete;

  void open(Place, RightLevel) const;  // the same right everywhere

 private:
  std::filesystem::path folder_;
  bool asksForLogin_;
};
