#pragma once
#include <cstdint>

// Changes whenever the program waits for the user: all that happens under one number follows from one key or click.
unsigned User_Turn();

// When the user typed the key that the program has heard of last, in milliseconds since some moment. Keys that waited
// while the program was busy have no pause between them.
std::int64_t User_TypedAt();

// A button has led to another record in its window, for which the second half of a double click is not meant.
void User_SeesAnother();
