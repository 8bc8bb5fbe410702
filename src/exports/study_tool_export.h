#pragma once
// Window: the seven files of students, teachers and classes that the study tool imports.

bool ExportStudyToolFiles();  // false: canceled, or the user knows why not
