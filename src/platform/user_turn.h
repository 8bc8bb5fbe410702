#pragma once
// Changes whenever the program waits for the user: all that happens under one number follows from one key or click.
unsigned User_Turn();

// A button has led to another record in its window, for which the second half of a double click is not meant.
void User_SeesAnother();
