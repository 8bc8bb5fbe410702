#pragma once
// W
void ExportPhotoData();  // writes the students' names and classes for the photographer
