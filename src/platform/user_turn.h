#pragma once
// Changes whenever the program waits for the user: everything under one number follows from one key or click.
unsigned User_Turn();
