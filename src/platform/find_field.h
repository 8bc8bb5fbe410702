#pragma once
// Window: fields such as Find, whose text decides whom the rest of the window is about.
#include <functional>
#include <string>
#include <string_view>

#include "platform/basics.h"

// When the user goes on from this field after typing, by a key or a click, `hit` comes first. What he did takes effect
// once the program waits again, and never if a message came in between. The arrows and clicks in `list` choose there,
// and don't ask. `whose` tells whose number ends a text that was typed elsewhere in the window: the user is asked about
// it.
using WhoseNumber = std::function<std::string(int number)>;  // of another record than the one shown; empty: of none
void FindField_Settle(ItemId field, ItemId hit, ItemId list = 0, WhoseNumber whose = {});
// Whether the user has named one row of `list` alone there, by a text or the arrows. Tab leads on behind the list then;
// else into it, since he has to choose.
void FindField_SetNamed(ItemId field, bool oneRow);
bool FindField_IsNamed(ItemId field);
bool FindField_HasCursor();  // so nobody is about to type over a value
// Another record is shown. The cursor stays in its field or selected cell; where that is gone, it is in Find.
void FindField_Return(ItemId field, ItemId find);

// Every Find, picker, list and popup asks these what a typed name means, so that none takes the first of several
// without a word. Names are in capitals; those of people have a comma: "SMITH, ANN MARIE".

// The first that begins with the typed text. Letter case, accents and signs don't matter unless another name fits
// exactly. -1: none.
int Find_Name(int count, const std::function<std::string(int)>& key, std::string_view typed);
// Whether this one person is found so, whatever the letter case of the name. "ali,leah" is "Ali, Leah".
bool Find_Fits(std::string_view person, std::string_view typed);
// Whether the name that was found so is the only one meant. "Kim" is also the only one beside "KIMBALL, JO".
bool Find_IsOnly(int found, int count, const std::function<std::string(int)>& key, std::string_view typed);
std::string Find_NobodyText(std::string_view typed);
std::string Find_SharedText(std::string_view typed,
                            std::string_view way = "Type the whole name, or choose with the arrow keys.");
