#include "foodservice/eligibility/letter_page.h"

#include "foodservice/accounts/paper.h"
#include "foodservice/lunch_ledger.h"
#include "session/district_rules.h"
#include "session/session.h"
#include "session/student_index.h"
#include "students/student_values.h"

namespace foodservice {
namespace {
using Letter = EligibilityLetter;

// Inches from the left of the printable area, and from its top.
constexpr double bodyLeft = 0.8, bodyRight = 7.5, addressAt = 1.0, childAt = 1.1, lunchAt = 4.0, breakfastAt = 5.0,
                 hearingAt = 2.0, hearingPhoneAt = 4.5, eligibilityPhoneAt = 4.0;
constexpr double addressTop = 2.38, greetingTop = 3.55, foldTop = 7.37;

std::string decisionText(const Letter& letter) {
  const std::string is = "Your application for free or reduced price meals is ";
  const std::string effective = ", effective " + Date_ToText(letter.effectiveDate) + ".";
  switch (letter.decision) {
    case Letter::Free: return is + "APPROVED for FREE meals" + effective;
    case Letter::Reduced: return is + "APPROVED for REDUCED PRICE meals" + effective;
    case Letter::IncomeTooHigh:
      return is + "DENIED because your income is higher than the qualifying income guidelines.";
    default: return is + "DENIED for the following reasons: " + letter.otherReasons;
  }
}

std::string applyAgainText() {
  return Fmt(
      "NOTE:  If you do not currently qualify for free or reduced-price meals, but have a change during this school "
      "year (such as a decrease in household income, an increase in household size, become unemployed, or receive %s "
      "or FDPIR benefits) complete a meal application at that time.",
      StateSelector == Wisconsin ? "FoodShare, W-2 Cash" : "Food Stamps, TANF");
}

std::string iowaFoodAssistanceText() {
  std::string text =
      "You may be eligible for Food Assistance.  Food Assistance, also known as Food Stamps, is a program to help buy "
      "food for good health.";
  if (!HawkiPhone.empty()) text += "  For information or to apply, call " + HawkiPhone + ".";
  if (!HawkiWebAddress.empty()) text += "  To apply online, go to " + HawkiWebAddress + ".";
  return text;
}

const char* hearingText() {
  if (StateSelector == Iowa)
    return "If you do not agree with the decision, you may discuss it with the school. If you wish to review the "
           "decision further, you have a right to a fair hearing. This can be done by calling or writing the "
           "following official:";
  return "If you do not agree with this decision, you may discuss it with a school official. If you wish to review "
         "the decision further, you have a right to a fair hearing. This can be done by calling or writing:";
}

void put(double at, std::string_view text) { textAt(inches(at), text); }

void putLine(double at, std::string_view text, int linesDown = 1) {
  put(at, text);
  down(linesDown);
}

void putParagraph(std::string_view text) {
  const std::vector<std::string> lines = Text_WrapToWidth(inches(bodyRight) - inches(bodyLeft), text);
  ReportPage_Need(static_cast<double>(lines.size() + StatementLines));
  down(1);
  for (const std::string& line : lines) putLine(bodyLeft, line);
}

void drawHeading(const ContactRecord& parent) {
  const auto centered = [](std::string_view text) {
    down(1);
    ReportText_At(PrintJob.pageWidth / 2, Align::Center, text);
  };
  Text_SetFace(Bold);
  centered("PARENT/GUARDIAN NOTIFICATION LETTER FOR FREE OR REDUCED PRICE MEALS");
  Text_SetFace(Plain);
  down(1);
  for (const std::string& line : {DistrictNameText, DistrictStreetText, DistrictCityLine}) centered(line);
  down(2);
  ReportText_At(inches(bodyRight), Align::Right, Date_ToText(Date_Now(), true));
  PrintJob.lineY = inches(addressTop);  // for an envelope's window
  for (const std::string& line : {FormatContactName(parent), parent.Address.str(), FormatCityStateZip(parent)})
    putLine(addressAt, line);
  Pen_Move(fromRight(2), inches(foldTop));
  Pen_Line(fromRight(0), inches(foldTop));
}

void drawCosts(const Letter& letter, std::span<const int> children, const MealPricesRecord& prices) {
  const auto row = [&](double at, std::string_view name, std::string_view lunch, std::string_view breakfast) {
    ReportPage_Need(1 + StatementLines);
    if (letter.lunchPrices) put(lunchAt, lunch);
    if (letter.breakfastPrices) put(breakfastAt, breakfast);
    putLine(at, name);
  };
  down(1);
  row(bodyLeft, "The cost for meals is as follows:", "Lunch", "Breakfast");
  for (const int child : children) {
    const StudentSummaryRecord& student = MemoryList[static_cast<std::size_t>(child)];
    const auto price = [&](MealTime time) {
      const int code = mealCode(time, letter.decision == Letter::Free ? FreeMeal : ReducedMeal);
      return "$" + moneyText(GetStatusMealPrice(code, GetPricingGroupIndex(student, prices), prices));
    };
    row(childAt, FormatStudentName_LastFirst(student), price(LunchTime), price(Breakfast));
  }
}

// A long name pushes the number to the right.
void putNameAndPhone(double nameAt, const std::string& name, double phoneAt, std::string_view phone) {
  put(nameAt, name);
  textAt(std::max(inches(phoneAt), inches(nameAt) + Text_PixelWidth(name + "    ")), phone);
  down(1);
}

void drawOfficials(const Letter& letter) {
  ReportPage_Need(12 + StatementLines);
  down(1);
  putNameAndPhone(hearingAt, letter.hearingName, hearingPhoneAt, letter.hearingPhone);
  putLine(hearingAt, letter.hearingStreet);
  putLine(hearingAt, letter.hearingCityLine, 3);
  if (District_EligibilityLetterInvitesCalls())
    putLine(bodyLeft, "If you have any questions, please feel free to call me.", 2);
  putLine(bodyLeft, "Sincerely,", 3);
  putNameAndPhone(bodyLeft, letter.eligibilityName, eligibilityPhoneAt, letter.eligibilityPhone);
}

void drawLetter(const Letter& letter, std::span<const int> children, const MealPricesRecord& prices) {
  drawHeading(letter.parent);
  PrintJob.lineY = inches(greetingTop);
  putLine(bodyLeft, "Dear Parent/Guardian:");
  putParagraph(decisionText(letter));
  if (!children.empty()) drawCosts(letter, children, prices);
  if (letter.decision != Letter::Free) putParagraph(applyAgainText());
  if (StateSelector == Iowa) putParagraph(iowaFoodAssistanceText());
  putParagraph(hearingText());
  drawOfficials(letter);
  drawStatementAtFoot({inches(bodyLeft), inches(bodyRight)});
}
}  // namespace

std::optional<std::vector<int>> childrenInLetter(const EligibilityLetter& letter) {
  std::vector<int> children;
  if (!letter.listsChildren()) return children;
  SqlErrorList e;
  SqlContacts contacts(e);
  for (const int child : StudentsOfContact(contacts, letter.parent.FamRefNum, PrimaryContactType)) {
    const StudentSummaryRecord& student = MemoryList[child];
    if (student.Grade > 12 || !student.IsMember) continue;
    StudentLunchRecord record;
    SqlErrorList ofChild;
    if (!SqlSucceeded(SqlFetchOne_StudentLunch(ofChild, record, student.StuRefNum, false)))
      DisplaySqlError("There was a problem accessing student lunch status information.", ofChild, SqlTextAlone);
    else if (record.LunchStatus == letter.status())
      children.push_back(child);
  }
  if (e.state.empty()) return children;
  DisplaySqlError("An error occurred reading Contacts data.", e);
  return {};
}

void previewEligibilityLetter(const EligibilityLetter& letter, std::span<const int> children,
                              const MealPricesRecord& prices) {
  PrintJob_Preview([&] { drawLetter(letter, children, prices); }, {.title = "Eligibility Notification Letter"});
}
}  // namespace foodservice
