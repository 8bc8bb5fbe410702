#pragma once
// A lock by name, for what is no row. It holds up nobody but those who ask for the same name, has nothing to do with
// transactions, and ends with the connection at the latest.
#include <string>
#include <string_view>

class NamedLock {
 public:
  // `seconds` that it waits for another user. `note`: a second name, by which he can tell who has the first.
  explicit NamedLock(std::string_view name, int seconds = 0, std::string_view note = {});
  ~NamedLock();
  NamedLock(const NamedLock&) = delete;
  NamedLock& operator=(const NamedLock&) = delete;
  bool held() const { return held_; }

  // A name as the server knows it, which may have several districts: to be asked with the name as its argument.
  static constexpr const char* Name = "CONCAT(DATABASE(),' ',?)";

 private:
  std::string name_, note_;
  bool held_;
};
