#pragma once
// For the pauses of windows that hold a whole subject (TableLock). The server ends connections that are silent for
// long, and what a program holds that is not connected goes to whoever wants it next.
#include "sql/names.h"

void StayAtWork();  // every half second; the server hears of it once a minute
// Whoever has the subject has crashed, or has yet to notice the loss of the connection. Never said of other programs.
bool HolderIsSilent(const TableName&);
