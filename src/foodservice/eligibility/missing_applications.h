#pragma once
// Window: Missing Application Check: free and reduced students without an approval, who can be changed to paying.

void MissingApplicationCheck();
