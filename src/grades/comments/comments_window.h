#pragma once
// Window: "Comments": the texts of the teachers' comments, and their printout.

void EditCommentsWindow();
