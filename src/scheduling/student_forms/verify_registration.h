#pragma once
// Window: a form for each family with the courses that a student has asked for, and their credits.

void VerifyRegistrationCommand();
