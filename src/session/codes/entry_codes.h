#pragma once
// How students enter and leave a school.
#include "session/codes/code_table.h"

const CodeList& EntryCode();
const CodeList& EntryCodeOfNewStudents();  // without 24, a return within the year
const CodeList& WithdrawalCode();
const CodeList& WithdrawalCodeOrNone();  // in Iowa "0 Not Applicable" comes first
