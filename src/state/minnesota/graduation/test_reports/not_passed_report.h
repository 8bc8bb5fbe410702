#pragma once
// Window: who has not passed the standard of one subject by any route.

void NotPassedStandardsReport();  // the command
