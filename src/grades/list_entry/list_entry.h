#pragma once
// Window: "Course Grades List Entry": the grades and comments of whole classes, one class after the other.
#include "grades/list_entry/grade_book.h"

void ListEntryCommand();  // asks for the classes first
// Load the course table, the grade values and the comments first.
void ListEntryWindow(TermType, const grades::IsChosen&);
