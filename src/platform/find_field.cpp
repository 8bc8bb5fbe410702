#include "platform/find_field.h"

#include <algorithm>
#include <utility>

#include "platform/plain_letters.h"
#include "platform/text.h"

int Find_Name(int count, const std::function<std::string(int)>& key, std::string_view typed) {
  const std::string exact = Str_UpperCopy(typed), letters = NameLetters(typed);
  int similar = -1;
  for (int n = 0; n < count && !letters.empty(); ++n) {
    const std::string name = key(n);
    if (name.starts_with(exact)) return n;
    if (similar < 0 && NameLetters(name).starts_with(letters)) similar = n;
  }
  return similar;
}

namespace {
using Key = std::function<std::string(int)>;

bool fits(const Key& key, int n, std::string_view typed) {
  return Find_Name(
             1, [&](int) { return key(n); }, typed) == 0;
}

bool isWhole(const Key& key, int n, std::string_view typed) {  // a word of the name ends where the typed ones do
  const std::string name = key(n);
  std::size_t end = 0;
  for (std::size_t left = NameLetters(typed).size(); left && end < name.size(); ++end)
    left -= NameLetters(name.substr(end, 1)).size();
  return NameLetters(name.substr(end, 1)).empty();
}

bool isPerson(std::string_view name) { return name.find(", ") != std::string_view::npos; }

// How well a name matches the typed text. Every SMITH, ANN is an Ann Smith, whatever follows. Of things, the one with
// exactly this name comes before the others: "ALGEBRA", not "ALGEBRA II".
enum Claim { None, Similar, Whole };
Claim claimOf(const Key& key, int n, std::string_view typed) {
  const std::string name = key(n), exact = Str_UpperCopy(typed);
  if (isPerson(name)) return !fits(key, n, typed) ? None : isWhole(key, n, typed) ? Whole : Similar;
  return name == exact ? Whole : name.starts_with(exact) ? Similar : None;
}
}  // namespace

bool Find_Fits(std::string_view person, std::string_view typed) {
  const auto key = [&](int) { return Str_UpperCopy(person); };
  return isPerson(person) && fits(key, 0, typed);
}

bool Find_IsOnly(int found, int count, const Key& key, std::string_view typed) {
  if (found < 0) return false;
  const Claim least = std::max(claimOf(key, found, typed), Similar);
  for (int n = 0; n < count; ++n)
    if (n != found && claimOf(key, n, typed) >= least) return false;
  return true;
}

std::string Find_NobodyText(std::string_view typed) {
  return Fmt("\"%s\" was not found among those shown.", std::string(typed).c_str());
}

std::string Find_SharedText(std::string_view typed, std::string_view way) {
  return Fmt("Several match \"%s\".  ", std::string(typed).c_str()).append(way);
}
