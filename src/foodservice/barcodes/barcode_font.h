#pragma once
// The Code 39 font that the user has chosen on this workstation, kept in a file beside the preferences.
#include "platform/draw.h"

namespace foodservice {

struct BarcodeFont {
  std::int16_t first = 0, second = 0;  // kept for other programs that read the file
  LogFont font;
  int points = 0;
  bool operator==(const BarcodeFont&) const = default;
};

// What the file lacks stays as it is. False: it is not understood, the user knows, and it is not to be written.
bool ReadBarcodeSettingsFile(BarcodeFont&);
void WriteBarcodeSettingsFile(const BarcodeFont&);

}  // namespace foodservice
