#pragma once
// Window: the seventeen files of schools, staff, courses and students that the library's program imports.

bool ExportLibraryFiles();  // in the form that the district's ZIP code asks for; false: cancelled, or the user knows
                            // why
