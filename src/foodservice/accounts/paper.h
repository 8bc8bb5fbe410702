#pragma once
// Window: what the papers for families have in common. Call these in a page procedure; they draw at its current line.
#include "platform/print.h"
#include "sql/tables/Sql_Contacts.h"
#include "sql/tables/Sql_Students.h"

namespace foodservice {
int column(double characters);     // from the left margin
int fromRight(double characters);  // from the right margin
int inches(double);                // a length
int fromPaperEdge(double inches);  // from the left edge of the sheet
int fromFormTop(double inches);    // from the top, as adjusted on the workstation
void down(double lines);
void textAt(int x, std::string_view, Align = Align::Left);
void textWithin(int x, int right, std::string_view);  // shortened to fit
void ruleAt(int left, int right, double linesDown);

std::string districtLine();  // ReportHeaderLine() without the date

struct NoticeHead {
  std::string_view title;
  std::string greeting;
  std::string_view message;
  int spacing = 3;  // lines before the greeting, and after the message
  int messageLines = 8;
};
void drawNoticeHead(const NoticeHead&);  // then moves down to the balance line
// "Dear parent or guardian of Ann Smith"
std::string greetingOf(const StudentSummaryRecord&, bool adult);
void drawStudentBalance(const StudentSummaryRecord&, bool adult, std::int64_t cents);

constexpr int StatementLines = 8;
void PrintLunchUsdaStatement(int left);  // two rules and the text
void drawStatementAtFoot(int left);
void drawStatementAtFoot(IntRange across);          // the text as wide as the rules
void drawAddressAndFoldMark(const ContactRecord&);  // for a window envelope; omits the address if the text reaches it
}  // namespace foodservice
