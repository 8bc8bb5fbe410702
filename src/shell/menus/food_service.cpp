#include "foodservice/accounts/cash_account_window.h"
#include "foodservice/accounts/student_lunch_window.h"
#include "foodservice/balances/balance_sheet.h"
#include "foodservice/balances/notices.h"
#include "foodservice/barcodes/print_barcodes.h"
#include "foodservice/certification/direct_certification.h"
#include "foodservice/claims/claims_edit_check.h"
#include "foodservice/claims/reimbursables.h"
#include "foodservice/eligibility/eligibility_letter.h"
#include "foodservice/eligibility/missing_applications.h"
#include "foodservice/eligibility/random_accounts.h"
#include "foodservice/family/family_lunch_window.h"
#include "foodservice/family/lunch_contacts.h"
#include "foodservice/payments/export_accounts.h"
#include "foodservice/payments/import_deposits.h"
#include "foodservice/prices/low_balance_limit_dialog.h"
#include "foodservice/prices/price_dialogs.h"
#include "foodservice/prices/pricing_groups_dialog.h"
#include "foodservice/prior_year/import_balances.h"
#include "foodservice/prior_year/import_statuses.h"
#include "foodservice/reports/items_served.h"
#include "foodservice/reports/lunch_status_report.h"
#include "foodservice/reports/lunch_summary.h"
#include "foodservice/status/contact_status.h"
#include "session/session.h"
#include "shell/commands.h"

namespace {
using enum Right;

constexpr Command data[] = {
    {15901, "Edit Student Lunch Data", Run<StudentLunchWin_Open>, {}, Login::Any, true},
    {15902, "Edit Family Lunch Data", Run<FamilyLunchWin_Open>, {}, Login::Any, true},
    {15903, "Edit Adult Cash Account", Run<EditAdultCashAccount>, {}, Login::Any, true},
    {15904, "Edit Student Cash Account", Run<EditStudentCashAccount>, {}, Login::Any, true},
    Line,
    {15906, "Determine Free or Reduced Status", Run<DetermineFreeReducedStatus>, Changes(Sensitive)},
    {15907, "Eligibility Notification Letter", Run<EligibilityLetterDialog>, Changes(Sensitive)},
    {15908, "Direct Certification", Run<LaunchDirectCertification>, {Changes(Sensitive), Changes(Lunch)}},
    Line,
    {15910, "Edit Pricing Groups", Run<PricingGroupsDialog>},
    {15911, "Edit Meal Prices", Run<MealPricesDialog>},
    {15912, "Edit A La Carte Prices", Run<AlaCartePricesDialog>},
    {15913, "Edit Low Balance Limit", Run<LowBalanceLimitDialog>},
    Line,
    {15915, "Import Account Balances from Prior Year", Run<ImportBalancesFromPriorYear>, Changes(Lunch)},
    {15916, "Import Free and Reduced Status from Prior Year", Run<ImportFreeReducedFromPriorYear>, Changes(Lunch)},
    Line,
    {15918, "Initialize Family Lunch Contacts", Run<InitializeFamilyLunchContacts>, Changes(Lunch)},
};
constexpr Command reports[] = {
    {16001, "Meals Served", Run<LaunchMealsServedReport>},
    {16002, "A La Carte Items Served", Run<LaunchAlaCarteItemsServedReport>},
    Line,
    {16004, "Lunch Status", Run<LaunchLunchStatusReport>, Reads(Sensitive)},
    {16005, "Balance Sheet", Run<LaunchBalanceSheet>},
    {16006, "Low Balance Notices", Run<LaunchLowBalanceNotices>},
    {16007, "Summary", Run<LaunchLunchSummaryReport>},
    {16008, "Reimbursables", Run<LaunchReimbursablesReport>},
    {16009, "Claims Edit Check", Run<LaunchClaimsEditCheck>},
    {16010, "Missing Application Check", Run<MissingApplicationCheck>, Reads(Sensitive)},
    {16011, "Random 3% of Free/Reduced Accounts", Run<RandomFreeReducedSample>, Reads(Sensitive)},
    Line,
    {16013, "Print Barcodes", Run<LaunchPrintBarcodes>},
    {16014, "hawk-i Insurance Requests", Run<HawkiInsuranceRequests>, Reads(Sensitive), Login::Any, false,
     [] { return StateSelector == Iowa; }},
};
using foodservice::PaymentService;
constexpr Command payment[] = {
    {21201, "RevTrak - Export Accounts", Run<ExportPaymentAccounts, PaymentService::RevTrak>, Changes(Lunch)},
    {21202, "RevTrak - Import Deposits", Run<ImportPaymentDeposits, PaymentService::RevTrak>, Changes(Lunch)},
    Line,
    {21204, "rSchoolToday - Export Accounts", Run<ExportPaymentAccounts, PaymentService::RSchoolToday>, Changes(Lunch)},
    {21205, "rSchoolToday - Import Deposits", Run<ImportPaymentDeposits, PaymentService::RSchoolToday>, Changes(Lunch)},
};
}  // namespace

const CommandMenu LunchMenu{"Data", data, Reads(Lunch)}, LunchReportsMenu{"Reports", reports, Reads(Lunch)},
    PaymentMenu{"Integration", payment, Reads(Lunch)};
