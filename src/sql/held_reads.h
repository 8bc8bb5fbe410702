#pragma once
// What a window holds for somebody who looks at it is remembered by the connection. Two things beside that:

// What is read in this scope does not belong to what is held: others may change it, and nobody is asked.
class ReadAside {
 public:
  ReadAside();
  ~ReadAside();
  ReadAside(const ReadAside&) = delete;
  ReadAside& operator=(const ReadAside&) = delete;
};

// In place of TellLostWork: the connection is back, but by now others hold what it held.
void TellTakenWork();
inline constexpr const char* SqlQuietQuestion = "SELECT 1";  // after it only the asker tells the user
