#pragma once
// Window: "Comments": edits and prints the texts of the teachers' comments.

void EditCommentsWindow();
