#pragma once
// Window: the rosters of chosen classes, for AIMSWeb.

void ExportAIMSWebData();
