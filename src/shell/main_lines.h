#pragma once
// W
#include "platform/basics.h"

void DrawMainLines(const Rect&);  // the district, the day and the program
