#pragma once
// Window: the lower half of Student Discipline Records: the removals that are reported to the state, in Wisconsin the
// incidents. Every change is stored right away.
#include <memory>

#include "platform/basics.h"

namespace discipline {
class RemovalPane {
 public:
  static std::unique_ptr<RemovalPane> ofState();  // in the front window
  virtual ~RemovalPane() = default;

  virtual bool show(int recordNumber) = 0;  // false: the user knows why not
  virtual bool accept(ItemId hit) = 0;      // true: one was edited, and the list shown again
};
}  // namespace discipline
