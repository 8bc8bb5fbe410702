#pragma once
// Window: the Scheduling Aid, which builds the master schedule with the user, section by section, the hardest first.

void SchedulingAidCommand();
