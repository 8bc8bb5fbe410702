#pragma once
// Window: Merge Contact Submissions: the changes that parents have sent through the online program, oldest first.

void MergeContactSubmissionsDialog();
