#pragma once
// A lock by name, for what is not a row. It blocks only those who ask for the same name, has nothing to do with
// transactions, and ends with the connection at the latest.
#include <string>
#include <string_view>

class NamedLock {
 public:
  // `seconds`: how long to wait for another user. `note`: a second name, which tells others who has the first.
  explicit NamedLock(std::string_view name, int seconds = 0, std::string_view note = {});
  ~NamedLock();
  NamedLock(const NamedLock&) = delete;
  NamedLock& operator=(const NamedLock&) = delete;
  bool held() const { return held_; }

  // An SQL expression for the full name, since a server may have several districts. Its argument is the short name.
  static constexpr const char* Name = "CONCAT(DATABASE(),' ',?)";

 private:
  std::string name_, note_;
  bool held_;
};
