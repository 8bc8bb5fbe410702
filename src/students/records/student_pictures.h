#pragma once
// Pictures from the school's photographer: files in the district's data folder, and an index file for each building
// that says whose they are.
#include <string>

#include "platform/basics.h"
#include "sql/tables/Sql_Students.h"

// Reads the index files again. The first picture after the program's start reads them, too. False: the user named no
// folder, or has been told that a file is missing.
bool LoadStudentPictureIndex(int vendor);

// Call before you draw: the first call may ask for the folder, or tell the user that a file is missing.
std::string StudentPicture(const StudentSummaryRecord&);  // the picture's path; empty: none
// On a page: as large as fits without looking coarse.
void DrawStudentPicture(const StudentSummaryRecord&, const Rect& box);

std::string PhotographersID(const StudentSummaryRecord&);  // the student's ID in those files
