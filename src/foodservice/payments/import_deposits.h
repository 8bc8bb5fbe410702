#pragma once
// Window: Import Deposits: asks for a payment service's file, posts it, and reports the result for every line.
#include "foodservice/payments/deposit_files.h"

void ImportPaymentDeposits(foodservice::PaymentService);
