#include "grades/transcripts/official/official_transcript.h"

#include <algorithm>

#include "grades/transcripts/official/printed_rows.h"
#include "platform/print.h"
#include "platform/print_stop.h"
#include "platform/progress.h"
#include "session/codes/student_codes.h"
#include "session/district_rules.h"
#include "students/contact_kinds.h"
#include "students/student_values.h"

namespace transcripts {
namespace {
constexpr double NameInches = 1, NumberInches = 2.5, AddressInches = 5, ColumnInches = 0.8, SignatureLineInches = 2.67;
constexpr int FooterLines = 7, DistrictNameSize = 140, ThinRule = 4;

int fromPaperEdge(double inches) { return PrintJob.pageRect.left + static_cast<int>(inches * PrintJob.pixelsPerInchX); }
int chars(double count) { return static_cast<int>(count * PrintJob.charWidth); }
int middle() { return PrintJob.pageWidth / 2; }
void put(double inches, std::string_view text) { ReportText_At(fromPaperEdge(inches), Align::Left, text); }

// `down`: lines below the top of the current one.
void rule(int from, int to, double down, Color color) {
  const int y = PrintJob.lineY + static_cast<int>(down * PrintJob.lineHeight);
  Pen_SetColor(color);
  Pen_SetWidth(ThinRule);
  Pen_Move(from, y);
  Pen_Line(to, y);
}
void ruleAcross() { rule(fromPaperEdge(NameInches) - chars(2), PrintJob.pageWidth - chars(2), 0.5, PenLightGray); }

bool isHeading(const PrintedRow& row) {
  return row.look == PrintedRow::YearHeading || row.look == PrintedRow::SectionHeading;
}

void drawRow(const PrintedRow& row, int left) {
  const bool heading = isHeading(row);
  if (heading || row.look == PrintedRow::Underlined) Text_SetFace(heading ? Bold : Underline);
  for (const PrintedCell& cell : row.cells)
    if (!cell.text.empty())
      ReportText_At(left + chars(cell.at), cell.align,
                    cell.chars ? Text_TruncateToWidth(chars(cell.chars), cell.text) : cell.text);
  const int right = left + chars(ColumnChars);
  if (heading) {
    const PrintedCell& title = row.cells.front();
    const Color color = row.look == PrintedRow::YearHeading ? PenGray : PenBlack;
    rule(left + chars(row.look == PrintedRow::YearHeading ? 2 : 1), left + chars(title.at - 1), 0.5, color);
    rule(left + chars(title.at + 1) + Text_PixelWidth(title.text), right, 0.5, color);
  }
  if (row.look == PrintedRow::RuleBelow) rule(left + chars(2), right, 0.98, PenLightGray);
  if (row.look != PrintedRow::Plain) Text_SetFace(Plain);
}

// Up to the blank rows before the next heading.
std::size_t sectionLength(std::span<const PrintedRow> rows) {
  auto end = std::find_if(rows.begin() + 1, rows.end(), isHeading);
  while (std::prev(end)->cells.empty()) --end;
  return static_cast<std::size_t>(end - rows.begin());
}

enum class Sections { Whole, Divided };
using Columns = std::vector<std::span<const PrintedRow>>;

int pagesOf(const Columns& columns) { return static_cast<int>(columns.size() + 1) / 2; }

// Only the last page has the signature, so a reader has to see whether a page is missing.
void drawPageNumber(int page, int pages) {
  if (pages == 1) return;
  PrintJob.lineY = PrintJob.pageHeight;
  ReportLine_Down(-1.2);
  ReportText_At(PrintJob.pageWidth - chars(2), Align::Right, Fmt("Page %d of %d", page, pages));
}

// No column begins with a blank row.
Columns columnsOf(std::span<const PrintedRow> rows, std::size_t height, Sections sections) {
  const auto together = [&](std::size_t n) {
    const bool whole = sections == Sections::Whole && isHeading(rows[n]) && sectionLength(rows.subspan(n)) <= height;
    return whole ? sectionLength(rows.subspan(n)) : static_cast<std::size_t>(rows[n].together);
  };
  for (Columns columns;;) {
    while (!rows.empty() && rows.front().cells.empty()) rows = rows.subspan(1);
    if (rows.empty()) return columns;
    std::size_t taken = 1;
    while (taken < rows.size() && taken + together(taken) <= height) ++taken;
    columns.push_back(rows.first(taken));
    rows = rows.subspan(taken);
  }
}

// A year stays in one column, unless that costs a page.
Columns columnsOf(std::span<const PrintedRow> rows, std::size_t height) {
  const Columns whole = columnsOf(rows, height, Sections::Whole), divided = columnsOf(rows, height, Sections::Divided);
  return pagesOf(whole) > pagesOf(divided) ? divided : whole;
}

std::string stateNumberLine(const StudentSummaryRecord& student) {
  if (StateSelector == Minnesota) return "MARSS # - " + student.MarssAlternateID.str();
  if (District_TranscriptShowsStateId()) return "SRI # - " + student.GeneralStateID.str();
  return StateSelector == Wisconsin ? "WSN - " + student.GeneralStateID.str() : "";
}

void drawLetterhead() {
  ReportLine_Down();
  ReportText_SetSize(DistrictNameSize);
  Text_SetFace(Bold);
  ReportText_At(middle(), Align::Center, DistrictNameText);
  PrintJob.lineY += Text_GetMetrics().lineHeight();
  ReportText_SetSize(0);
  if (!Login_IsDistrictLevel()) {
    Text_SetFace(Bold);
    ReportText_At(middle(), Align::Center, BuildingNameText);
    ReportLine_Down();
  }
  Text_SetFace(Plain);
  ReportText_At(middle(), Align::Center, DistrictStreetText);
  ReportText_At(PrintJob.pageWidth - chars(2), Align::Right, TodayDateText());
  ReportLine_Down();
  ReportText_At(middle(), Align::Center, DistrictCityLine);
  ReportLine_Down(2);
}

class Copy {
 public:
  Copy(const TranscriptRun& run, const RunStudent& student, const ContactRecord* addressee)
      : run_(run), student_(student), addressee_(addressee) {}

  void print(std::span<const PrintedRow> rows) const {
    const int left = fromPaperEdge(ColumnInches);
    drawHead();
    drawRow(sectionHeading("Transcript"), left);
    ReportLine_Down(1.2);
    drawRow(lineColumnHeads(), left);
    ReportLine_Down(1.6);
    const int height = (PrintJob.pageHeight - PrintJob.lineY) / PrintJob.lineHeight - FooterLines;
    int top = PrintJob.lineY;
    const Columns columns = columnsOf(rows, static_cast<std::size_t>(std::max(height, 1)));
    const int pages = std::max(pagesOf(columns), 1);
    for (int n = 0; const auto column : columns) {
      const bool onTheRight = n % 2 == 1;
      if (n++ > 0 && !onTheRight) {
        drawPageNumber(n / 2, pages);
        ReportLine_Next();
        drawHead();
        top = PrintJob.lineY;
      }
      PrintJob.lineY = top;
      for (const PrintedRow& row : column) {
        drawRow(row, onTheRight ? left + middle() : left);
        ReportLine_Down();
      }
    }
    drawFoot();
    drawPageNumber(pages, pages);
    ReportLine_Next();
  }

  void printImmunizations(std::span<const ImmunizationRec> immunizations) const {
    for (bool newPage = true; const ImmunizationRec& given : immunizations) {
      if (newPage) {
        drawHead();
        drawRow(sectionHeading("Immunizations"), fromPaperEdge(ColumnInches));
        ReportLine_Down(1.2);
        drawImmunization({"Vaccine", "Dose", "Date"}, PrintedRow::Underlined);
      }
      drawImmunization({given.Vaccine.str(), std::to_string(given.Dose), Date_ToText(given.Date, true)});
      newPage = &given == &immunizations.back() || PrintJob.lineY + 3 * PrintJob.lineHeight > PrintJob.pageHeight;
      if (newPage) ReportLine_Next();
    }
  }

 private:
  static void drawImmunization(const std::array<std::string, 3>& texts, PrintedRow::Look look = PrintedRow::Plain) {
    drawRow({{{texts[0], 2}, {texts[1], 28, Align::Right}, {texts[2], 39, Align::Right}}, look},
            fromPaperEdge(ColumnInches));
    ReportLine_Down();
  }

  void drawHead() const {
    const StudentSummaryRecord& student = *student_.summary;
    const std::string address = "Address - ";
    drawLetterhead();
    put(NameInches, "Name - " + Str_TrimTrailing(FormatStudentName_Full(student)));
    put(AddressInches, address + (addressee_ ? addressee_->Address.str() : ""));
    ReportLine_Down();
    put(NameInches, "Birth - " + BirthDateText(student));
    if (run_.options.includes.socialSecurityNumber)
      put(NumberInches, "Social Security # - " + SocialSecurityText(student));
    if (addressee_)
      ReportText_At(fromPaperEdge(AddressInches) + Text_PixelWidth(address), Align::Left,
                    FormatCityStateZip(*addressee_));
    ReportLine_Down();
    if (const std::string number = stateNumberLine(student); !number.empty()) {
      put(NumberInches, number);
      ReportLine_Down();
    }
    if (District_IsInSouthDakota()) {
      put(NameInches, "Graduation Pathway - " + GraduationPathway().desc(student_.general->GraduationPathway));
      ReportLine_Down();
    }
    ruleAcross();
    ReportLine_Down(1.5);
  }

  void drawFoot() const {
    constexpr double indent = 0.25;
    PrintJob.lineY = PrintJob.pageHeight;
    ReportLine_Down(0.5 - FooterLines);
    ruleAcross();
    ReportLine_Down(2.5);
    if (const Seconds1904 graduated = student_.contacts->GraduationDate)
      put(NameInches + indent, Date_ToText(graduated, true));
    for (const double from : {NameInches, AddressInches})
      rule(fromPaperEdge(from), fromPaperEdge(from + SignatureLineInches), 1.05, PenBlack);
    ReportLine_Down(1.2);
    put(NameInches + indent, "Graduation date");
    put(AddressInches + indent, "Official signature");
    ReportLine_Down();
    if (District_EmbossesTranscripts())
      ReportText_At(middle(), Align::Center, "Transcript is unofficial unless school seal embossed");
  }

  const TranscriptRun& run_;
  const RunStudent& student_;
  const ContactRecord* addressee_;  // null: nobody
};

void printStudent(const TranscriptRun& run, const RunStudent& student) {
  const std::vector<FoundContact> contacts =
      contactsOf(run.rows.contacts(), student.summary->StuRefNum, PrimaryForMailings);
  const Copy first(run, student, contacts.empty() ? nullptr : &contacts.front().contact);
  if (const auto rows = printedRowsOf(run, student)) {
    first.print(*rows);
    for (std::size_t n = 1; n < contacts.size(); ++n) Copy(run, student, &contacts[n].contact).print(*rows);
  }
  first.printImmunizations(run.immunizationsOf(student));
}
}  // namespace
}  // namespace transcripts

void PrintOfficialTranscripts(const TranscriptRun& run) {
  Progress progress("Preparing transcripts...", static_cast<int>(run.students.size()), true);
  for (int done = 0; const int recordNumber : run.students) {
    if (!progress.Set(done++)) return PrintJob_Stop();
    transcripts::printStudent(run, run.rows.at(recordNumber));
  }
}
