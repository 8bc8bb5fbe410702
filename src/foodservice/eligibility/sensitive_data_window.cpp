#include "foodservice/eligibility/sensitive_data_window.h"

#include <memory>

#include "foodservice/accounts/student_account_window.h"
#include "reports/table_report.h"
#include "session/student_index.h"
#include "students/student_values.h"

namespace foodservice {
namespace {
class SensitiveDataWindow : public StudentAccountWindow {
 public:
  explicit SensitiveDataWindow(MealPricesRecord& prices)
      : StudentAccountWindow(
            {.form = 352,
             .right = Right::Sensitive,
             .data = "student sensitive data",
             .sizeSlot = 0,
             .columns = statusColumns(),
             .undeletes = false},
            {.statusPopup = 2703,
             .economicPopup = 2704,
             .asksDetermination = false,
             .noSensitiveRight = "Your user account does not have Make Change access to student sensitive data.  See "
                                 "FILE->WHO AM I for more information."},
            prices) {}

 private:
  std::vector<AccountLine> lines() const override {
    std::vector<AccountLine> history = linesOf(account_);
    std::erase_if(history, [](const AccountLine& line) { return line.type != LunchTransType::StatusChange; });
    return history;
  }

  Then accept(ItemId hit) override {
    if (hit == PrintButton) PrintStudentSensitiveData();
    return StudentAccountWindow::accept(hit);
  }

  void PrintStudentSensitiveData() const {
    const std::string contact = "Lunch Contact: " + contact_.LastName.str() + ", " + contact_.FirstName.str();
    TableReport<AccountLine> report(statusColumns(),
                                    {.name = "Student Sensitive Data",
                                     .titles = {{{Fmt("Student #: %d", student().StudentID)},
                                                 {"Name: " + FormatStudentName_LastFirst(student()), 20},
                                                 {"Grade: " + GradeCodeText(student().Grade), 66}},
                                                {contact_.FamRefNum ? contact : "", 20}},
                                     .none = "The student's status has not been changed this year."});
    for (const AccountLine& line : shownLines()) report.add(line, line.deleted ? Italic : Plain);
    report.preview();
  }
};
}  // namespace
}  // namespace foodservice

void SensitiveDataWin_Open() {
  const auto prices = std::make_unique<MealPricesRecord>();
  if (MayRead(Right::Sensitive) && EnsureLunchTables() && ReadMealPrices(*prices))
    foodservice::SensitiveDataWindow(*prices).open();
}
