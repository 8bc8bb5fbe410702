#pragma once
// Window: the prerequisites of one course after the other, put together from the transcript courses of any year.

void EditPrerequisitesDialog();
