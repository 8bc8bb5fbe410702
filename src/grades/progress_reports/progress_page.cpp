#include "grades/progress_reports/progress_page.h"

#include <algorithm>

#include "grades/report_cards/card_sheet.h"
#include "platform/print.h"
#include "session/district_rules.h"
#include "session/session.h"
#include "session/student_index.h"
#include "students/student_values.h"

namespace grades {
namespace {
// Inches from the left.
constexpr double leftLabels = 0.5, leftValues = 1.1, rightLabels = 4.5, rightValues = 5.1;
struct BodyField {
  double inches;
  Align align;
  int chars = 0;  // further right
};
constexpr BodyField bodyFields[] = {{0.5, Align::Left},  {1, Align::Left},       {1.25, Align::Left},
                                    {3, Align::Right},   {3.75, Align::Right},   {4.12, Align::Left},
                                    {5.5, Align::Right}, {5.5, Align::Right, 7}, {6.5, Align::Left}};
constexpr std::size_t headingFields = 2, boldWithHeading = 5, nameField = 2, percentField = 7;
constexpr std::string_view dropped = " (dropped)";

int at(double inches) { return PrintJob.leftMargin + PrintJob.charWidth / 3 + across(inches); }

void put(int x, std::string_view text, Face face = Plain, Align align = Align::Left) {
  Text_SetFace(face);
  ReportText_At(x, align, text);
  Text_SetFace(Plain);
}

void rule(int left, int right, int y) {
  Pen_Move(left, y);
  Pen_Line(right, y);
}

bool isDropped(std::string_view field) {
  return field.size() >= dropped.size() && Str_CompareNoCase(field.substr(field.size() - dropped.size()), dropped) == 0;
}

void printBodyLine(std::string_view line) {
  std::vector<std::string> fields = progressFields(line);
  fields.resize(std::size(bodyFields));
  bool isHeading = false;
  for (std::size_t n = 0; n < fields.size(); ++n) {
    const std::string text = Str_TrimTrailing(fields[n]);
    if (text.size() < (n < headingFields ? 2 : 1)) continue;  // a single character is only a heading's placeholder
    isHeading |= n < headingFields;
    int x = at(bodyFields[n].inches) + bodyFields[n].chars * PrintJob.charWidth;
    if (n == percentField && isDropped(text)) x += Text_PixelWidth(dropped);
    const Face face = isHeading && n < boldWithHeading ? Bold : Plain;
    if (const std::string next = n == nameField ? Str_Trim(fields[n + 1]) : ""; !next.empty())
      drawFitted(x, at(bodyFields[n + 1].inches) - Text_PixelWidth(next) - PrintJob.charWidth - x, text, face);
    else
      put(x, text, face, bodyFields[n].align);
  }
  ReportLine_Down();
}

// All reports of one student for one addressee, starting at the top of a page.
class Copy {
 public:
  Copy(const StudentSummaryRecord& student, const ContactRecord* addressee)
      : student_(student), addressee_(addressee) {}

  void print(std::span<const ProgressReport> reports) {
    ReportLine_Down();
    put(PrintJob.pageWidth / 2, DistrictNameText, Bold, Align::Center);
    ReportLine_Down(1.5);
    put(PrintJob.pageWidth / 2, "Progress Report", Bold, Align::Center);
    ReportLine_Down();
    for (const ProgressReport& report : reports) {
      need(5);
      header(report);
      body(report);
      legend();
      comments(report);
    }
    addressOnce();
  }

 private:
  // The first page keeps its bottom free for the address.
  void need(int lines, const ProgressReport* goesOn = nullptr) {
    constexpr int forAddress = 10;
    if (PrintJob.pageHeight - PrintJob.lineY >= (lines + (addressee_ ? forAddress : 0)) * PrintJob.lineHeight) return;
    addressOnce();
    ReportLine_Next();
    if (goesOn) header(*goesOn);
  }

  void addressOnce() {
    if (!addressee_) return;
    drawAddress(*addressee_);
    addressee_ = nullptr;
    if (!District_ProgressReportAsksForSignature()) return;
    PrintJob.lineY = std::max(PrintJob.lineY - PrintJob.lineHeight, down(AddressTop - 0.25));
    put(at(rightValues), "Parent Signature", Plain, Align::Right);
    rule(at(rightValues), at(rightValues + 2.67), PrintJob.lineY + PrintJob.ascent);
  }

  void header(const ProgressReport& report) const {
    const struct {
      const char* label;
      std::string value;
      const char* rightLabel;
      std::string rightValue;
    } lines[] = {
        {"Student", FormatStudentName_LastFirst(student_), "Term", report.term + "     " + Date_ToText(report.date)},
        {"Subject", report.course, "Grade", GradeLevelText(student_)},
        {"Teacher", report.teacher, "Advisor", progressTeacherName(student_.Homeroom)}};
    ReportLine_Down(0.5);
    ReportLine_Rule();
    ReportLine_Down();
    for (const auto& line : lines) {
      put(at(leftLabels), line.label);
      put(at(leftValues), ": " + line.value, Bold);
      put(at(rightLabels), line.rightLabel);
      put(at(rightValues), ": " + line.rightValue);
      ReportLine_Down();
    }
    ReportLine_Rule(PenLightGray);
    ReportLine_Down(1.5);
  }

  void body(const ProgressReport& report) {
    for (const std::string& line : std::span(report.lines).first(std::min(report.lines.size(), MostProgressLines))) {
      need(1, &report);
      printBodyLine(line);
    }
    ReportLine_Down();
  }

  void legend() {
    need(2);
    const auto frame = [] { rule(PrintJob.textLeft, PrintJob.pageWidth - PrintJob.textLeft, PrintJob.lineY); };
    frame();
    ReportLine_Down(0.5);
    put(PrintJob.pageWidth / 2,
        "Legend:   x = Exempt Score    LX = Late Exempt Score    LI = Late Included Score - counts as zero percent",
        Plain, Align::Center);
    ReportLine_Down(1.5);
    frame();
    ReportLine_Down();
  }

  void comments(const ProgressReport& report) {
    const int indented = at(leftLabels) + 2 * PrintJob.charWidth;
    need(2, &report);
    put(at(leftLabels), "Comments :", Bold);
    ReportLine_Down();
    for (const std::string& comment : report.comments) {
      need(1, &report);
      put(indented, "- " + comment);
      ReportLine_Down();
    }
    ReportLine_Down();
    if (report.additionalComments.empty()) return ReportLine_Down();
    need(5, &report);
    put(at(leftLabels), "Additional Comments :", Bold);
    ReportLine_Down();
    Text_DrawInBox({indented, PrintJob.lineY, PrintJob.pageWidth, PrintJob.lineY + 4 * PrintJob.lineHeight},
                   report.additionalComments);
    ReportLine_Down(5);
  }

  const StudentSummaryRecord& student_;
  const ContactRecord* addressee_;  // null: no address is wanted, or it has been printed
};
}  // namespace

void ProgressReport_PrintPages(std::span<const StudentProgressReports> students, const ProgressReportChoices& choices) {
  bool first = true;
  for (const StudentProgressReports& each : students)
    for (const ContactRecord& addressee : each.addressees) {
      if (!std::exchange(first, false)) {
        if (choices.jobForEachStudent) PrintJob_RestartDoc();
        ReportLine_Next();
      }
      Copy(each.student, choices.mailingAddress ? &addressee : nullptr).print(each.reports);
    }
}

}  // namespace grades
