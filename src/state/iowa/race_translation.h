#pragma once
// Window: the letter by which files report each of the five former ethnicity codes.
#include <array>
#include <optional>

using RaceLetters = std::array<char, 5>;  // of the codes 1 to 5: A, B, C, E, H or I

// Reads the building's letters and shows them. What a user with the right to change state reporting chooses is stored;
// for others it holds this once. None: the user has been told what failed.
std::optional<RaceLetters> SRIPreferencesDialog();
