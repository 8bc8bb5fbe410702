#pragma once
// Window: Print Directory, with its text file, and the Contact Modification Report.
#include <cstdint>

struct PrintDirectorySettings {
  std::int16_t contactType = 1, phoneKind = 10;  // primary contacts, home phone
  bool operator==(const PrintDirectorySettings&) const = default;
};
void PrintContactDirectory();  // the command
void PrintContactDirectoryRun(const PrintDirectorySettings&);

void ContactModificationReport();  // the command
