#pragma once
// Window: students who have not passed the standard of one subject by any route.

void NotPassedStandardsReport();  // the command
