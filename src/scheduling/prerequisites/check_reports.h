#pragma once
// Window: the students who have a course without its prerequisites: a page for each, or a line.

void PrereqCheckForStudentsCommand();
void PrereqCheckOverviewCommand();
