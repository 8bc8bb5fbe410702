#pragma once
// Window: gives a contact's children a new lunch status, after a question for each.
#include "foodservice/lunch_account.h"

inline constexpr char NoRightToChangeStatusText[] =
    "Your user account does not have Make Change access to a student's Lunch Status.  This requires Make Change access "
    "to Sensitive data.  See FILE->WHO AM I for more information.";
bool MayChangeLunchStatus();  // tells users who may not

// Changes one student's status: asks the question first, then locks and saves. Returns the number of purchases. None:
// an adult, the answer was No, or the user has been told.
std::optional<int> ChangeStudentLunchStatus(int recordNumber, const LunchStatusChange&, const MealPricesRecord&,
                                            std::string_view question = {});

// `letter`: F, R or P. False: no child was asked about, and the user knows why.
bool ChangeContactStudentsLunchStatus(char letter, Seconds1904 effective, const MealPricesRecord&,
                                      std::uint32_t famRefNum);

void DetermineFreeReducedStatus();
