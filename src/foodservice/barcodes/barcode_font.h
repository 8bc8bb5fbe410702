#pragma once
// The Code 39 font that the user has chosen on this workstation, kept in a file next to the preferences.
#include "platform/draw.h"

namespace foodservice {

struct BarcodeFont {
  std::int16_t first = 0, second = 0;  // kept for other programs that read the file
  LogFont font;
  int points = 0;
  bool operator==(const BarcodeFont&) const = default;
};

// Leaves unchanged what the file lacks. False: the file can't be read, and must not be overwritten.
bool ReadBarcodeSettingsFile(BarcodeFont&);
void WriteBarcodeSettingsFile(const BarcodeFont&);

}  // namespace foodservice
