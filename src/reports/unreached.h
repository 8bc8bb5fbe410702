#pragma once
// Window: the end of every mailing on paper: whom it did not reach, and why.
#include "platform/print.h"
#include "students/runs/mailing.h"

// Nothing is shown when all have an address, or when the mailing was not printed.
void PreviewUnreached(Printed, std::string_view mailing, std::span<const Addressee>);
