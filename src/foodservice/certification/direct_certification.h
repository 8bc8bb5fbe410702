#pragma once
// Window: Direct Certification: imports the state's file of children who get free meals; Wisconsin first gets a file of
// those enrolled.

void LaunchDirectCertification();
