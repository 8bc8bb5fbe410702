#pragma once
// A district with the buildings 5 and 12, opened in 2017-18 for as long as the object lives.
class TestDistrict {
 public:
  enum Login { HighSchool, District };  // HighSchool: building 5 alone
  explicit TestDistrict(Login = HighSchool);
  ~TestDistrict();
  TestDistrict(const TestDistrict&) = delete;
  TestDistrict& operator=(const TestDistrict&) = delete;
};
