#pragma once
// Over a long line it is the trips to the server and back that take time, not the statements.
#include <cstdint>

std::int64_t SqlTrips();  // since the program began
