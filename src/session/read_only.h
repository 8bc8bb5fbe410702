#pragma once
// Window: the only place that says READ-ONLY, and always with the reason.
#include <string>

#include "platform/basics.h"
#include "session/rights.h"

// Shows it on a drawn item, or hides the item if `why` is empty. `name`, with which the reason begins, is shortened to
// fit.
void ReadOnly_Show(ItemId mark, std::string why, const std::string& name = {});
std::string ReadOnly_ByRight(Right, const char* data);  // "You may not change student data.", or "" if the user may
