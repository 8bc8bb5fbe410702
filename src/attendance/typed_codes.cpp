#include "attendance/typed_codes.h"

#include <algorithm>
#include <utility>

#include "platform/text.h"

namespace attendance {
void TypedCodes::Name() { last_ = Named; }
void TypedCodes::Choose(bool isMorning) { last_ = isMorning ? CodedMorning : Clicked; }

void TypedCodes::Type(char key, bool isCode, bool isMorning) {
  key_ = key;
  isCode_ = isCode;
  behind_.clear();
  before_ = last_;
  last_ = isMorning ? CodedMorning : Coded;
}

TypedCodes::Meaning TypedCodes::End(const std::string& typed) {
  if (!IsOpen()) return {Meaning::None, "", typed};
  const std::string key(1, std::exchange(key_, 0)), whole = key + typed;
  const Meaning::Kind code = isCode_ ? Meaning::Code : Meaning::NoCode;
  if (!isCode_) last_ = Named;
  if (typed.empty()) return {code, key, ""};
  const bool isWord = !Char_IsDigit(key[0]) && !Char_IsDigit(typed[0]);
  const std::string rest = typed.substr(1);
  const int asWhole = typed[0] == '0' && key != "0" ? 1 : likelihood_(whole);  // no number begins with 0
  const int asNext = isWord ? 0 : likelihood_(typed);
  const bool isTwice = !isWord && typed[0] == key[0];  // pressed by a slip
  const int asTwice = !isTwice ? 0 : rest.empty() ? 1 : likelihood_(rest);
  const bool isBehindClick = before_ == Clicked && asWhole;  // he clicks on codes, unless this one corrects the click
  if (isBehindClick && asWhole >= std::max(asNext, asTwice)) return {Meaning::NextOne, key, whole};
  if (!isBehindClick && asNext > std::max(asWhole, asTwice)) return {code, key, typed};
  if (!!asWhole + !!asNext + !!asTwice > 1) return {Meaning::Doubtful, key, whole};
  if (asWhole || isWord || !isCode_) return {before_ == Named ? Meaning::LeftOut : Meaning::NextOne, key, whole};
  return {Meaning::Code, key, asTwice ? rest : typed};
}

TypedCodes::Meaning TypedCodes::TypedOver(const std::string& typed) {
  const std::string before = std::exchange(behind_, typed);
  const bool isDigit = IsOpen() && isCode_ && before.size() == 1 && Char_IsDigit(before[0]);
  if (!isDigit || typed.empty() || (typed.size() > 1 && typed[0] == before[0])) return {};
  behind_.clear();
  return {Meaning::Code, std::string(1, key_), before};
}

TypedCodes::Place TypedCodes::Return() {
  if (last_ == CodedMorning) last_ = Coded;
  return last_ == Named ? Codes : Number;
}

TypedCodes::Place TypedCodes::Tab() {
  if (last_ == Named) return Codes;
  return std::exchange(last_, Nothing) == CodedMorning ? Afternoon : Number;
}
}  // namespace attendance
