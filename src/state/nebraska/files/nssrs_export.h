#pragma once
// Window: Export Files, the command of Nebraska's menu.

void RunNSSRSExportCommand_NE();
