#pragma once
// Books the deposits of a payment service's file on the accounts that they name.
#include <span>

#include "foodservice/payments/deposit_files.h"

namespace foodservice {

// Those that name a family, or a student of the open building, are then Waiting; a student's has the student's name.
void findAccounts(std::span<Deposit>);

// Gives every deposit that is Waiting its status, and a family's the contact's name. They are booked in one
// transaction, and count as Updated only once that is stored. If the students' accounts can't be locked, they go on
// waiting.
void PostPaymentDeposits(std::span<Deposit>, const DepositFormat&);

}  // namespace foodservice
