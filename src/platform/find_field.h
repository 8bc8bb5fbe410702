#pragma once
// Window: fields such as Find, whose text decides which record the rest of the window shows.
#include <functional>
#include <string>
#include <string_view>

#include "platform/basics.h"

// When the user leaves this field after typing, by a key or a click, `hit` comes first. That key or click takes effect
// when the program waits again, and never if a message came in between. Arrow keys and clicks in `list` choose there,
// and cause no `hit`. `whose` names the record whose number ends a text typed elsewhere in the window: the user is
// warned about it.
using WhoseNumber = std::function<std::string(int number)>;  // of another record than the one shown; empty: of none
void FindField_Settle(ItemId field, ItemId hit, ItemId list = 0, WhoseNumber whose = {});
// Sets whether the user has named just one row of `list` there, by a text or the arrows. Tab then skips the list;
// otherwise it enters it, since the user has to choose.
void FindField_SetNamed(ItemId field, bool oneRow);
bool FindField_IsNamed(ItemId field);
bool FindField_HasCursor();  // true: the user is not about to overwrite a value
// Call when another record is shown. The cursor stays in its field or selected cell; if that is gone, it goes to Find.
void FindField_Return(ItemId field, ItemId find);

// Every Find, picker, list and popup asks these functions what a typed name means, so that none silently takes the
// first of several. Names are in capitals; those of people have a comma: "SMITH, ANN MARIE".

// The first name that begins with the typed text. Letter case, accents and punctuation don't matter unless another name
// fits exactly. -1: none.
int Find_Name(int count, const std::function<std::string(int)>& key, std::string_view typed);
// Whether the typed text finds this person, whatever the letter case. "ali,leah" finds "Ali, Leah".
bool Find_Fits(std::string_view person, std::string_view typed);
// Whether the name found is the only one that can be meant. "Kim" means "KIM, ANN", not "KIMBALL, JO".
bool Find_IsOnly(int found, int count, const std::function<std::string(int)>& key, std::string_view typed);
std::string Find_NobodyText(std::string_view typed);
std::string Find_SharedText(
    std::string_view typed,
    std::string_view way = "Close this message, then type the whole name or choose with the arrow keys.");
