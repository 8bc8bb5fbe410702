#pragma once
// What the files of the print engine share.
#include <filesystem>
#include <functional>
#include <string>

#include "platform/print.h"
#include "platform/qt/ui.h"

QPageLayout PageLayout_Of(const PageSetup&);  // without Qt's margins: the pages have their own

// The pages as one PDF; empty when `goOn`, asked before each page, says no.
QByteArray Document_Pdf(const Document&, int first, int last, const std::function<bool()>& goOn = {});

struct PrintOrder {  // what the user chose in the print dialog
  Printed what = Printed::No;
  int first = 1, last = LastPage;
  PageSetup setup;
  std::filesystem::path file;  // a PDF instead of paper
  std::string printer;
  bool hasPaper = true;  // false: the printer lacks the form's size, and would print somewhere on a letter sheet
  std::vector<std::pair<std::string, std::string>> settings;  // for the spooler
};
PrintOrder PrintDialog_Ask(const PageSetup&, const PrintOptions&, int pages);

QString MainWindow_CommandText();  // of the menu entry chosen last, which names the report

// Hands a PDF to the spooler. Returns 0, or its error number.
int Spooler_Print(const PrintOrder&, const QByteArray& pdf, const QString& name);

// True: the user pressed Print, or the button that replaces it.
bool PrintPreview_Show(const Document&, std::string_view title, std::string_view button = {});
