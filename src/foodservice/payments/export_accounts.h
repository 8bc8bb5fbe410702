#pragma once
// Window: the file of all lunch accounts, from which a payment service learns whom parents can pay for.
#include "foodservice/payments/deposit_files.h"

void ExportPaymentAccounts(foodservice::PaymentService);
