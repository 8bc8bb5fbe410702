#pragma once
// Pictures that the school's photographer delivered: files in the district's data folder, and one for each building
// that says whose they are.
#include <string>

#include "platform/basics.h"
#include "sql/tables/Sql_Students.h"

// Reads those files anew, as the first picture after the program's start does. False: the user has named no folder, or
// has been told that a file is missing.
bool LoadStudentPictureIndex(int vendor);

// Ask before you draw: the first time may have to ask for the folder, or to tell that a file is missing.
std::string StudentPicture(const StudentSummaryRecord&);  // the picture's path; empty: none
// On a page: as large as fits, but never coarse.
void DrawStudentPicture(const StudentSummaryRecord&, const Rect& box);

std::string PhotographersID(const StudentSummaryRecord&);  // what the files call the student
