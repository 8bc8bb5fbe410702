#include "lists/labels/mailing_labels.h"

#include <algorithm>

#include "platform/fields.h"
#include "platform/print.h"
#include "reports/file_layout.h"
#include "reports/unreached.h"
#include "session/course_table.h"
#include "session/preferences.h"
#include "staff/teachers_rooms.h"
#include "students/student_values.h"
#include "students/windows/which_addressees.h"

namespace {
using Options = MailingLabelOptions;
using Label = Addressee;

constexpr LabelSheet sheet{3, 10, 2.75, 1, 0.5};  // from the paper's left edge
constexpr double printedWidth = 2.3;              // up to the label's right edge

bool printsFamily(const Options& options) { return options.print != Options::StudentName; }
bool printsStudent(const Options& options) { return options.print != Options::FamilyName; }
bool printsNumber(const Options& options) { return options.printStudentNumber && printsStudent(options); }

std::string familyName(const Label& label) { return FormatContactName(label.contact); }
std::string studentName(const Label& label) {
  return label.student->FirstName.str() + " " + label.student->LastName.str();
}
std::string studentNumber(const Label& label) { return Fmt("#%d", label.student->StudentID); }
std::string cityLine(const Label& label) { return label.contact.FamRefNum ? FormatCityStateZip(label.contact) : ""; }

bool MailingLabelsDialog(AddresseeSelection& selection) {
  const DlgScope dialog(138);
  WhichAddressees which(selection);
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return false;
    if (hit == OK && which.Complete()) return true;
    which.Accept(hit);
  }
}

bool MailingLabelsOptionsDialog(Options& options, bool allowEliminate) {
  const DlgScope dialog(139);
  const auto mayEliminate = [=](const Options& chosen) { return allowEliminate && !printsStudent(chosen); };
  Fields<Options> fields({Field_Radio(2401, 3, &Options::print), Field_Check(1003, &Options::sortByZip),
                          Field_Check(1001, &Options::eliminateDuplicates).when(mayEliminate),
                          Field_Check(1002, &Options::printStudentNumber).when(printsStudent),
                          Field_Radio(2404, 2, &Options::form)});
  fields.Show(options);
  Win_Show(dialog);
  ItemId hit = 0;
  while (hit != OK && hit != Cancel) {
    hit = Dlg_Modal();
    fields.Accept(hit, options);
  }
  options.eliminateDuplicates &= mayEliminate(options);
  return hit == OK;
}

std::optional<Options> askOptions(bool allowEliminate) {
  static bool printStudentNumber = false;  // until the program ends
  Options options{.print = Preferences.MailingLabelPrintChoice,
                  .printStudentNumber = printStudentNumber,
                  .sortByZip = Preferences.MailingLabelSortByZip != 0,
                  .form = Preferences.LabelFormType};
  const bool confirmed = MailingLabelsOptionsDialog(options, allowEliminate);
  printStudentNumber = options.printStudentNumber;
  Preferences.LabelFormType = options.form;
  if (!confirmed) return {};
  Preferences.MailingLabelPrintChoice = options.print;
  Preferences.MailingLabelSortByZip = options.sortByZip;
  return options;
}

void drawLabel(const Label& label, const Options& options, const Rect& on) {
  const bool onSheet = options.form != PinFeedLabels;
  const int width = onSheet ? static_cast<int>(printedWidth * PrintJob.pixelsPerInchX) : on.width();
  const auto line = [&](std::string_view text) {
    ReportText_At(on.left, Align::Left, Text_TruncateToWidth(width, text));
    PrintJob.lineY += PrintJob.lineHeight;
  };
  if (printsNumber(options) && onSheet) line(Fmt("# %d", label.student->StudentID));
  if (printsFamily(options)) line(familyName(label));
  if (printsNumber(options) && !onSheet)
    ReportText_At(on.left + 30 * PrintJob.charWidth, Align::Left, studentNumber(label));
  if (printsStudent(options)) line(studentName(label));
  line(label.contact.Address);
  line(cityLine(label));
}

bool ExportMailingLabelsText(const std::vector<Label>& labels, const Options& options) {
  std::vector<ListColumn<Label>> columns;
  const auto add = [&](const char* title, std::string (*text)(const Label&)) {
    columns.push_back({.title = title, .text = text});
  };
  if (printsFamily(options)) add("Family Name", familyName);
  if (printsStudent(options)) add("Student Name", studentName);
  if (printsNumber(options)) add("Student #", studentNumber);
  add("Address", [](const Label& label) { return label.contact.Address.str(); });
  add("City", [](const Label& label) { return label.contact.City.str(); });
  add("State", [](const Label& label) { return label.contact.State.str(); });
  add("ZIP", [](const Label& label) { return label.contact.Zip.str(); });
  add("City, State  ZIP (combo)", cityLine);
  return WriteTextFile(columns, labels, "Mailing Labels", "\r", IoErrorCreatingTextFile);
}
}  // namespace

std::vector<Label> MailingLabelsOf(const StudentRun& run, std::span<const int> students, const Options& options) {
  std::vector<Label> labels =
      AddresseesOf(run, students, options.eliminateDuplicates ? Siblings::Together : Siblings::Each);
  if (options.sortByZip)
    std::ranges::stable_sort(
        labels, [](const Label& a, const Label& b) { return Str_CompareNoCase(a.contact.Zip, b.contact.Zip) < 0; });
  return labels;
}

void DrawMailingLabels(std::span<const Label> labels, const Options& options, int start) {
  const auto draw = [&](int n, const Rect& on) { drawLabel(labels[static_cast<std::size_t>(n)], options, on); };
  if (options.form == PinFeedLabels)
    PinFeedLabels_Run(static_cast<int>(labels.size()), draw);
  else
    LabelSheet_Run(LabelSheet_FromPaperEdge(sheet), start, static_cast<int>(labels.size()), draw);
}

void Office_MailingLabels() {
  AddresseeSelection selection;
  if (!LoadCourseData() || !MailingLabelsDialog(selection)) return;
  if (selection.students.by == PickBy::Advisor || selection.students.by == PickBy::All)
    selection.students.adults = false;
  const auto options = askOptions(selection.students.by != PickBy::Chosen);
  if (!options) return;
  const bool pinFeed = options->form == PinFeedLabels;
  const auto start = pinFeed ? 1 : PickLabelStartPosition(sheet);
  const auto run = start && LoadForReport() ? StudentRun::load(selection.rows()) : std::nullopt;
  if (!run) return;
  const std::vector<Label> addressees =
      MailingLabelsOf(*run, selection.select(*run, "No students matched the selection criteria. "), *options);
  if (addressees.empty()) return;
  std::vector<Label> labels = addressees;
  if (!printsStudent(*options))
    std::erase_if(labels, [](const Label& label) { return label.contact.FamRefNum == 0; });  // it would be blank
  const PrintOptions print{
      .setup = LabelPageSetup(options->form, sheet, pinFeed ? 8 : 9), .textFile = true, .title = "Mailing Labels"};
  Printed printed =
      labels.empty() ? Printed::Yes : PrintJob_Preview([&] { DrawMailingLabels(labels, *options, *start); }, print);
  if (printed == Printed::TextFile && ExportMailingLabelsText(labels, *options)) printed = Printed::Yes;
  PreviewUnreached(printed, "Mailing Labels", addressees);
}
