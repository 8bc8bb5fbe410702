#pragma once
// Window: Print Student Information Forms.
#include <vector>

#include "forms/form_values.h"

struct CopyRules {
  bool byContact = false;      // sorted by the recipients' names
  bool oneForm = false;        // at most one for each recipient
  bool recipientOnly = false;  // shows nothing of other primary contacts
};
// A copy for every primary contact who gets mail; a student without any still gets one.
std::vector<FormValues> FormCopies(const FormRun&, const std::vector<int>& students, const CopyRules&);

void drawFormCopies(const Form&, const std::vector<FormValues>&);  // for a page procedure: one page each

void PrintStudentInfoForms();  // the command
