#pragma once
// Window: choosing the building to work in.
#include <cstdint>
#include <string_view>

// `index`: the chosen index in the building table. False: canceled, and it is as it was.
bool SelectBuildingDialog(bool withDistrict, std::int16_t& index, std::string_view prompt);
