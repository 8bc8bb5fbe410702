#pragma once
// Window: a new lunch status for the children of a contact, after a question for each.
#include "foodservice/lunch_account.h"

inline constexpr char NoRightToChangeStatusText[] =
    "Your user account does not have Make Change access to a student's Lunch Status.  This requires Make Change access "
    "to Sensitive data.  See FILE->WHO AM I for more information.";
bool MayChangeLunchStatus();  // tells those who may not

// One student's, locked and stored at once; a question is asked under the lock. Answers how many purchases there were.
// None: an adult, the answer was No, or the user has been told.
std::optional<int> ChangeStudentLunchStatus(int recordNumber, const LunchStatusChange&, const MealPricesRecord&,
                                            std::string_view question = {});

// `letter`: F, R or P. False: nobody was asked about, and the user knows why.
bool ChangeContactStudentsLunchStatus(char letter, Seconds1904 effective, const MealPricesRecord&,
                                      std::uint32_t famRefNum);

void DetermineFreeReducedStatus();
