#pragma once
// Window: how many students of each grade have asked for each course, and how large its sections will be.

void CourseTallyCommand();
