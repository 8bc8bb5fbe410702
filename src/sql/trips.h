#pragma once
// Over a long line it is not the statements that take time but the trips to the server and back.
#include <cstdint>

std::int64_t SqlTrips();  // since the program began

// While it lives, the end of a transaction on the default connection also begins the next one, in one trip: for windows
// that go from record to record.
class AnotherFollows {
 public:
  AnotherFollows();
  ~AnotherFollows();
  AnotherFollows(const AnotherFollows&) = delete;
  AnotherFollows& operator=(const AnotherFollows&) = delete;
};
