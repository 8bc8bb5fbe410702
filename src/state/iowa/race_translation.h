#pragma once
// Window: the letter by which files report each of the five former ethnicity codes.
#include <array>
#include <optional>

using RaceLetters = std::array<char, 5>;  // for the codes 1 to 5: A, B, C, E, H or I

// Reads the building's letters and shows them. If the user may change state reporting, the choices are stored;
// otherwise they apply only this time. None: the user has been told what failed.
std::optional<RaceLetters> SRIPreferencesDialog();
