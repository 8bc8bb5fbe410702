#pragma once
// Window: where every student is in each period of one quarter or trimester.

void ScheduleTableCommand();
