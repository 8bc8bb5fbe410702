#pragma once
// What the keys mean of somebody who types attendance without looking. He could be told:
//
//   Type a number, Return, the code, and then the next number, with or without a Return before it. After a morning's
//   code, Tab leads to the afternoon's. Backspace leads back to a code, to type another one.
//
// The number is a student's, or a school day where one student is shown. One key in a list of codes is a code. But who
// has left a code out types the next number there: "1102" is either the code 1 and then 102, or 1102 without a code
// before it; and "11102" is a 1 that was pressed twice. So what a key was shows only when the number ends. If more than
// one of these can be, the code is taken where the number behind it is the likeliest of them, else none.
#include <functional>
#include <string>

namespace attendance {
class TypedCodes {
 public:
  // `likelihood`: of exactly this as the next number, or the beginning of a name; 0: it is none.
  explicit TypedCodes(std::function<int(const std::string&)> likelihood) : likelihood_(std::move(likelihood)) {}

  void Forget() { last_ = Nothing; }                         // who was named: another student's days are shown
  void Name();                                               // a student or day is chosen, in any way
  void Choose(bool isMorning = false);                       // a code, by a click or an arrow key
  void Type(char key, bool isCode, bool isMorning = false);  // in a list of codes
  bool IsOpen() const { return key_ != 0; }                  // what is typed now may belong to that key
  bool IsDue() const { return last_ == Named; }              // a code

  struct Meaning {
    enum Kind {
      None,      // no key was typed in a list of codes
      Code,      // it was one
      NoCode,    // there is no such code
      LeftOut,   // it begins the number, and whoever was named before has got no code
      NextOne,   // it begins the number, and he had his code already
      Doubtful,  // it may be either
    } kind = None;
    std::string key;     // "1"
    std::string number;  // that was typed, or a name; empty: none. Doubtful: with the key
  };
  Meaning End(const std::string& typed = "");  // a Return, Tab or click has ended what was typed since

  // Who types another digit behind a code may mean to correct it. It begins the next number; but if he types over it,
  // after a click or a letter that selects it, it is lost: then its meaning, else None. `typed`: since that code.
  Meaning TypedOver(const std::string& typed);

  // Where these keys lead when End has been told.
  enum Place { Number, Codes, Afternoon };
  Place Return();
  Place Tab();
  bool TakesTab() const { return last_ != Nothing; }  // else it goes on through the window

 private:
  std::function<int(const std::string&)> likelihood_;
  // Named: a code is due. Clicked: a code, so that a key in its list is likelier to begin the next number.
  enum Last { Nothing, Named, Coded, CodedMorning, Clicked };
  Last last_ = Nothing, before_ = Nothing;  // `before_`: the key was typed
  char key_ = 0;
  bool isCode_ = false;  // there is such a code
  std::string behind_;   // what was typed since
};
}  // namespace attendance
