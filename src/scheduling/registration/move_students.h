#pragma once
// Window: moves all students of one section into another, or copies them there.

void MoveStudentsCommand();
