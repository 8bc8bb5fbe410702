#pragma once
// Over a long line it is not the statements that take time but the trips to the server and back.
#include <cstdint>

std::int64_t SqlTrips();  // since the program began
