#pragma once
// Window: MARSS Edit School Data: days in session, length of the day and school number of each grade.

void MarssSchoolDataDialog();
