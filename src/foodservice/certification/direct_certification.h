#pragma once
// Window: Direct Certification: imports the state's file of children who get free meals. Wisconsin first needs a file
// of enrolled students.

void LaunchDirectCertification();
