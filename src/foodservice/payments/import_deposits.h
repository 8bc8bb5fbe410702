#pragma once
// Window: Import Deposits: asks for a payment service's file, books it, and reports what became of every line.
#include "foodservice/payments/deposit_files.h"

void ImportPaymentDeposits(foodservice::PaymentService);
