#pragma once
// A district with buildings 5 and 12, open in 2017-18 for as long as the object lives.
class TestDistrict {
 public:
  enum Login { HighSchool, District };  // HighSchool: only building 5
  explicit TestDistrict(Login = HighSchool);
  ~TestDistrict();
  TestDistrict(const TestDistrict&) = delete;
  TestDistrict& operator=(const TestDistrict&) = delete;
};
