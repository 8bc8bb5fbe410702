#pragma once
// Window: the state's file of all early education registrations, or of all scholarships.

void ExportEarlyEducationFile();
