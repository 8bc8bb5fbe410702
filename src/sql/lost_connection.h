#pragma once
// The connection tells of its loss when it meets it. For what fails from the same loss, until the user has done
// something new, DisplaySqlError stays silent.

void TellLostServer();  // it could not be reached again
