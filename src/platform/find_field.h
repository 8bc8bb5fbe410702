#pragma once
// Window: fields such as Find, whose text decides whom the rest of the window is about.
#include <functional>
#include <string>
#include <string_view>

#include "platform/basics.h"

// When the user goes on from this field after typing, by a key or a click, `hit` comes first. What he did takes effect
// once the program waits again, and never if a message came in between. After a DlgItem_Refuse the next key asks again,
// but for that of the button that closes, or whose form says `beginsAnew`. The arrows and clicks in `list` choose
// there, and don't ask. The hit is an Entered where the key leads into another item, and a Hit where a click does.
void FindField_Settle(ItemId field, ItemId hit, ItemId list = 0);
// Whether the user has named one row of `list` alone there, by a text or the arrows. Tab leads on behind the list then;
// else into it, since he has to choose.
void FindField_SetNamed(ItemId field, bool oneRow);
bool FindField_IsNamed(ItemId field);
// In `choice` the user chooses others to find: after a refusal he gets there by its letter, too.
void FindField_SetOthers(ItemId field, ItemId choice);
// The text may mean somebody else than was found: the next key that leads into another item asks again.
void FindField_SetDoubted(ItemId field, bool);
// Who forgets Save or Return types the number or name of the next record into the one shown: "1.518", "Hall10533",
// "218-555-0142lee". This class alone tells such a text from a value.
class StrayedName {
 public:
  enum After {  // what the user did next tells how sure it is
    Left,       // he went on to another item
    Ended,      // he typed Return, as one searches, and went on
    Anew,       // the same, to the item with which he had begun the record shown
    Elsewhere,  // the same, while the text stands in another one, so that he does not correct it
  };
  using IsAnother = std::function<bool(const std::string& name, bool whole)>;  // `whole`: its beginning is not enough
  static std::string In(const std::string& text, After, const IsAnother&);     // empty: it is a value

  void Typed(std::string text);  // into the record shown, last
  // What he is told before he fills in more there, and once more if he leaves it for that name, typed in Find. Empty:
  // nothing.
  std::string WhyNot(const std::string& text, After, const IsAnother&);
  std::string WhyStay(const std::string& typed);

 private:
  std::string text_, told_;
};
// For a text that may end so, in the record shown or in a dialog over the window, before the user fills in more.
using Strayed = std::function<std::string(const std::string& text, StrayedName::After)>;
void FindField_SetStrayed(ItemId field, Strayed);
bool FindField_IsRefused(ItemId field);  // and nothing was typed there since
bool FindField_HasCursor();              // so nobody is about to type over a value

// Every Find, picker, list and popup asks these what a typed name means, so that none takes the first of several
// without a word. Names are in capitals; those of people have a comma: "SMITH, ANN MARIE".

// The first that begins with the typed text. Letter case, accents and signs don't matter unless another name fits
// exactly. -1: none.
int Find_Name(int count, const std::function<std::string(int)>& key, std::string_view typed);
// Whether this one person is found so, whatever the letter case of the name. "ali,leah" is "Ali, Leah".
bool Find_Fits(std::string_view person, std::string_view typed);
// Whether the name that was found so is the only one meant. "Kim" is also the only one beside "KIMBALL, JO".
bool Find_IsOnly(int found, int count, const std::function<std::string(int)>& key, std::string_view typed);
// Whether several have this first and last name, or a thing's whole name: no look at the name tells them apart.
bool Find_IsShared(int count, const std::function<std::string(int)>& key, std::string_view typed);
std::string Find_NobodyText(std::string_view typed);
std::string Find_SharedText(std::string_view typed,
                            std::string_view way = "Type more of the name, or choose with the arrow keys.");
