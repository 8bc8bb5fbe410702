#pragma once
// Window: the papers of one account: its notice, its transactions and the receipt of a deposit.
#include "foodservice/accounts/account_lines.h"
#include "sql/tables/Sql_Contacts.h"

// `message`: from LunchNoticeMessageDialog.
void PrintLunchAccountNotice(const StudentSummaryRecord&, std::string_view message, const LunchAccount&);
void PrintFamilyLunchNotice(const ContactRecord&, std::string_view message, const LunchAccount&);

void PrintLunchDepositReceipt(const StudentSummaryRecord&, const LunchRow&);
void PrintFamilyReceipt(const ContactRecord&, const LunchRow&);

// These ask for the dates first. `family`: the account of the lunch contact; null: the student has none.
void PrintLunchTransactionHistory(const StudentSummaryRecord&, const LunchAccount&, const MealPricesRecord&,
                                  const ContactRecord& lunchContact, const LunchAccount* family);
void PrintCashTransactions(const LunchAccount&, const MealPricesRecord&);
void PrintFamilyTransactions(const ContactRecord&, const LunchAccount&);
