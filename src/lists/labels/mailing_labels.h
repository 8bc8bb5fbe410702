#pragma once
// Window: Mailing Labels: the addresses of the primary contacts who get mail, on labels or in a text file.
#include "reports/label_sheets.h"
#include "students/runs/mailing.h"

void Office_MailingLabels();  // the command

struct MailingLabelOptions {
  enum : std::int16_t { FamilyName = 1, StudentName, BothNames };
  std::int16_t print = FamilyName;
  bool eliminateDuplicates = false, printStudentNumber = false, sortByZip = false;
  LabelForm form = SheetLabels;
  bool operator==(const MailingLabelOptions&) const = default;
};

std::vector<Addressee> MailingLabelsOf(const StudentRun&, std::span<const int> students, const MailingLabelOptions&);
void DrawMailingLabels(std::span<const Addressee>, const MailingLabelOptions&, int start);  // the page procedure
