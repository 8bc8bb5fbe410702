#pragma once
// Window: Exceptions: the students who are inactive, or left out of ranking or of some reporting.

void ExceptionsCommand();
