#include "platform/find_field.h"

#include <algorithm>
#include <cctype>
#include <utility>

#include "platform/text.h"

namespace {
// What the letters of Windows-1252 from 0xC0 on are without their accents. "?" is no letter.
constexpr std::string_view plainLetters = "AAAAAAACEEEEIIIIDNOOOOO?OUUUUYTSAAAAAAACEEEEIIIIDNOOOOO?OUUUUYTY";

std::string lettersOf(std::string_view text) {
  std::string letters;
  for (const char c : text) {
    const auto code = static_cast<unsigned char>(c);
    const char plain = code >= 0xC0 ? plainLetters[code - 0xC0] : c;
    if (std::isalnum(static_cast<unsigned char>(plain))) letters += plain;
  }
  return Str_UpperCopy(letters);
}
}  // namespace

int Find_Name(int count, const std::function<std::string(int)>& key, std::string_view typed) {
  const std::string exact = Str_UpperCopy(typed), letters = lettersOf(typed);
  int similar = -1;
  for (int n = 0; n < count && !letters.empty(); ++n) {
    const std::string name = key(n);
    if (name.starts_with(exact)) return n;
    if (similar < 0 && lettersOf(name).starts_with(letters)) similar = n;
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
  for (std::size_t left = lettersOf(typed).size(); left && end < name.size(); ++end)
    left -= lettersOf(name.substr(end, 1)).size();
  return lettersOf(name.substr(end, 1)).empty();
}

bool isPerson(std::string_view name) { return name.find(", ") != std::string_view::npos; }

// How well a name answers to the typed text. Every SMITH, ANN is an Ann Smith, whatever follows. Things differ in what
// follows, which is in sight: only one that is just that counts ("ALGEBRA", not "ALGEBRA II").
enum Claim { None, Similar, Whole };
Claim claimOf(const Key& key, int n, std::string_view typed) {
  const std::string name = key(n);
  if (!isPerson(name)) return name == Str_UpperCopy(typed) ? Whole : None;
  return !fits(key, n, typed) ? None : isWhole(key, n, typed) ? Whole : Similar;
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

bool Find_IsShared(int count, const Key& key, std::string_view typed) {
  const std::size_t letters = lettersOf(typed).size();
  int named = 0;
  for (int n = 0; n < count; ++n) {
    if (claimOf(key, n, typed) != Whole) continue;
    const std::string name = key(n);
    named += !isPerson(name) || letters > lettersOf(name.substr(0, name.find(", "))).size();
  }
  return named > 1;
}

std::string Find_NobodyText(std::string_view typed) {
  return Fmt("\"%s\" was not found among those shown.", std::string(typed).c_str());
}

std::string Find_SharedText(std::string_view typed, std::string_view way) {
  return Fmt("Several are called \"%s\".  ", std::string(typed).c_str()).append(way);
}

std::string StrayedName::In(const std::string& text, After after, const IsAnother& isAnother) {
  constexpr std::size_t longest = 40, fewestLetters = 3;
  constexpr std::size_t fewestDigits = 5;       // fewer are a locker, a room, a check or the end of a telephone's ...
  constexpr std::size_t fewestBehindValue = 2;  // ... but for him who begins anew. One is the value's own: 1.25
  const auto isLetter = [](char c) { return !Char_IsDigit(c) && !lettersOf({&c, 1}).empty(); };
  for (std::size_t at = text.size() - std::min(text.size(), longest); at < text.size(); ++at) {
    const std::string name = text.substr(at);
    const std::size_t comma = name.find(',');
    const bool isNumber = Str_IsDigits(name) && name[0] != '0';
    if (!isNumber && (!isLetter(name[0]) || std::min(comma, name.size()) < fewestLetters)) continue;
    const char before = at ? text[at - 1] : ' ';
    const bool differs = isNumber ? isLetter(before) : Char_IsDigit(before);  // from the value that it is glued to
    const bool isGlued = isLetter(before) || Char_IsDigit(before);
    const bool isSure = isNumber ? name.size() >= fewestDigits : comma != name.npos || differs;
    const bool isNext = (after >= Anew && isGlued) || (after == Elsewhere && isNumber && at == 0);
    const bool isMeant = (isSure && (after != Left || differs)) || (isNext && name.size() >= fewestBehindValue);
    if (isMeant && isAnother(name, !isNumber && !isSure)) return name;
  }
  return "";
}

void StrayedName::Typed(std::string text) {
  text_ = std::move(text);
  told_.clear();
}

std::string StrayedName::WhyNot(const std::string& text, After after, const IsAnother& isAnother) {
  const std::string name = In(text, after, isAnother);
  if (name.empty()) return "";
  told_ = name;
  return Fmt(
      "\"%s\" was typed for the record shown.  If it was meant for Find, type it there.\n\n"
      "To go on with this record, choose its field or button again.",
      name.c_str());
}

std::string StrayedName::WhyStay(const std::string& typed) {
  constexpr std::size_t shortest = 3;  // fewer are the end of many a value
  const std::string text = std::exchange(text_, {}), told = std::exchange(told_, {});
  const bool isName = typed.size() >= shortest || typed == told;
  const auto isTyped = [&](const std::string& each, bool) { return each == typed; };
  const std::string name = isName ? In(text, typed == told ? Elsewhere : Anew, isTyped) : "";
  if (name.empty()) return "";
  return Fmt(
      "\"%s\" still stands in a field of the record shown: \"%s\".\n\n"
      "Take it out there, or search again to keep it.",
      name.c_str(), text.c_str());
}
