#pragma once
// Window: the photographer's file.
void ExportPhotoData();  // writes the students' names and classes for the photographer
