#pragma once
// Window: free and reduced accounts in random order: three percent of them for verification, and the families that
// Iowa's children's insurance may write to.

void RandomFreeReducedSample();
void HawkiInsuranceRequests();
