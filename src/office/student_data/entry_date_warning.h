#pragma once

void WarnOfEntryDates();  // before one is changed in Wisconsin; once until the program ends
