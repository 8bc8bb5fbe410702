#pragma once
// What the files of platform/qt share. Beside them only the test driver includes it.
#include <QtWidgets>
#include <functional>
#include <string>
#include <string_view>

#include "platform/draw.h"

QString Q(std::string_view);      // from the program's single-byte text
std::string S(const QString&);

// Runs a draw procedure and keeps what it drew; the same records go to the screen, a page or a test.
Page Record(const std::function<void()>& draw);
void Replay(const Page&, QPainter&);

// The test driver takes the place of the user: with one, Wait performs its next step instead of waiting.
class Driver {
 public:
  virtual ~Driver() = default;
  virtual void Step() = 0;  // may throw: it runs outside any frame of Qt
  virtual bool Idle() = 0;  // true: the time that Wait was given counts as over
  // The answer to a dialog of the system ("print", "file", "folder", "font"); throws when the script has none.
  virtual std::string System(std::string_view kind, std::string_view prompt) = 0;
  virtual void Printed(const std::vector<Page>&) = 0;  // the pages that would go to the printer
  virtual void Beeped() = 0;
};
extern Driver* driver;

// The only place that waits: dialogs, open lists, the print dialog, the main window. -1: for ever.
bool Wait(const std::function<bool()>& done, int milliseconds = -1);
void Wake();  // something happened that a waiting `done` may ask for
