#pragma once
// How students come into a school, and how they leave it.
#include "session/codes/code_table.h"

const CodeList& EntryCode();
const CodeList& EntryCodeOfNewStudents();  // without that of a return within the year, 24
const CodeList& WithdrawalCode();
const CodeList& WithdrawalCodeOrNone();  // in Iowa "0 Not Applicable" comes first
