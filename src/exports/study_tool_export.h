#pragma once
// Window: the seven files of students, teachers and classes that the study tool imports.

bool ExportStudyToolFiles();  // false: cancelled, or the user knows why not
