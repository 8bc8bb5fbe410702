#include "sql/named_lock.h"

#include <array>

#include "sql/queries.h"

namespace {
bool ask(const char* function, std::string_view more, std::string_view name) {
  SqlErrorList ignored;
  std::int64_t answer = 0;
  SqlGetOneLong(ignored, std::string("SELECT ") + function + "(" + NamedLock::Name + std::string(more) + ")", answer,
                std::array{Arg(name)});
  return answer == 1;
}
}  // namespace

NamedLock::NamedLock(std::string_view name, int seconds)
    : name_(name), held_(ask("GET_LOCK", "," + std::to_string(seconds), name)) {}
NamedLock::~NamedLock() {
  if (held_) ask("RELEASE_LOCK", "", name_);
}

void NamedLock::change(std::string_view name) {
  if (held_ && name == name_) return;
  SqlErrorList ignored;
  std::int64_t answer = 0;
  SqlGetOneLong(ignored, Fmt("SELECT GET_LOCK(%s,0),RELEASE_LOCK(%s)", Name, Name), answer,
                std::array{Arg(name), Arg(name_)});
  held_ = answer == 1;
  name_ = name;
}
