#pragma once
// Changes whenever the program waits for the user: everything under one number follows from one key or click.
unsigned User_Turn();

// Call when a click has led to another record in its window, or closed a list over it. The second half of a double
// click is not for what is there now.
void User_SeesAnother();
