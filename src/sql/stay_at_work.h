#pragma once
// For the pauses of windows that hold a whole subject (TableLock). The server ends connections that are silent for
// long, and what a program holds that is not connected goes to whoever wants it next.
void StayAtWork();  // every half second; the server hears of it once a minute
