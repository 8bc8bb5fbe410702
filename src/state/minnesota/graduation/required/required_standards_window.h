#pragma once
// Window: Edit Required Standards: how the standards of a learning area are divided into lines for a graduating class,
// and how many of each line a student must have. One user in the district edits at a time.

void RequiredStandardsDialog();
