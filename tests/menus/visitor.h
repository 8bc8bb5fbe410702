#pragma once
// Plays a user who knows no window, in place of a UiScript, for as long as the object lives.
#include <functional>
#include <memory>
#include <set>
#include <string>
#include <string_view>

class Visitor {
 public:
  enum Manner {
    Cancels,   // Escape in every window; Cancel or No to every question
    Confirms,  // selects a row, edits what can be saved, presses every button once and OK last; Yes to every question
    Exports,   // OK in every window as it opens, Yes to every question; keeps each file that is asked for
  };
  using Sights = std::set<std::string>;
  explicit Visitor(Manner, Sights* read = nullptr);  // `read`: gets all lines of windows and pages; it also prints
  ~Visitor();

  struct Stuck {  // thrown out of the program's wait; not a std::exception, which the program might catch
    std::string why;
  };

  // Call before each run. The run begins with these keys and texts, as in "Down Return Alt+C 12,50 Alt+S", typed into
  // whatever appears. `beforeLast` is called before the last of them, or before the first "Pause" (half a second).
  void begin(std::string_view typed = {}, std::function<void()> beforeLast = {});
  bool hasMoreToTry() const;  // the last run ended before all buttons of its first window were pressed
  std::string trail() const;  // what was done and read in that run
  std::multiset<std::string> exported() const;  // the lines of that run's files
  const Sights& printed() const;                // and of its pages, with `read`

 private:
  struct Play;
  std::unique_ptr<Play> play_;
};
