#pragma once
// Posts the deposits in a payment service's file to the accounts that they name.
#include <span>

#include "foodservice/payments/deposit_files.h"

namespace foodservice {

// Marks deposits for a family, or for a student in the open building, as Waiting. Fills in the student's name.
void findAccounts(std::span<Deposit>);

// Gives every Waiting deposit its status, and a family's deposit the contact's name. Posts them in one transaction;
// they are Updated only after it is stored. If the meal prices can't be read, they stay Waiting.
void PostPaymentDeposits(std::span<Deposit>, const DepositFormat&);

}  // namespace foodservice
