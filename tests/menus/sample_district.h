#pragma once
// A district that the set-up program makes, in place of the test database, and the program opened on it.
#include <filesystem>
#include <string>

#include "session/right_names.h"

class SampleDistrict {
 public:
  enum Place { District = 1, ElementarySchool, HighSchool };  // as the choice of buildings has them
  SampleDistrict(const std::string& options, int state);      // "--empty", "--students 26"
  ~SampleDistrict();
  SampleDistrict(const SampleDistrict&) = delete;
  SampleDistrict& operator=(const SampleDistrict&) = delete;

  void open(Place, RightLevel) const;  // everywhere the same right

 private:
  std::filesystem::path folder_;
  bool asksForLogin_;
};
