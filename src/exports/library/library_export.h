#pragma once
// Window: the seventeen files of schools, staff, courses and students that the library's program imports.

bool ExportLibraryFiles();  // its form depends on the district's ZIP code; false: canceled, or the user knows why
