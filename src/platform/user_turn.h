#pragma once
// Changes whenever the program waits for the user: everything under one number follows from one key or click.
unsigned User_Turn();

// Call when a button has led to another record in its window. The second half of a double click is not for that one.
void User_SeesAnother();
