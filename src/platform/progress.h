#pragma once
// What the user sees while something takes long.
#include <memory>
#include <string_view>

class Progress {  // a window with a bar
 public:
  Progress(std::string_view text, int maximum, bool canStop = false);
  ~Progress();
  bool Set(int position, std::string_view text = {});  // false: the user pressed Stop

 private:
  struct Window;
  std::unique_ptr<Window> window_;
};

// Makes the pointer an hourglass, except while the user is asked something. The shell has one around every command.
class WaitCursor {
 public:
  WaitCursor();
  ~WaitCursor();
};
