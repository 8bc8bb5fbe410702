#pragma once
// Window: choosing the building to work in.
#include <cstdint>
#include <string_view>

// The chosen position in the building table; false: cancelled, and `index` is as it was.
bool SelectBuildingDialog(bool withDistrict, std::int16_t& index, std::string_view prompt);
