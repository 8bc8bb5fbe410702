#pragma once
// Window: Notification of Change in Student Enrollment: the student, and the contacts of both districts.

void NotifyChangeCommand();
