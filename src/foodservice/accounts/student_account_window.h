#pragma once
// Window: what the two windows on a student's account share: stepping through students, the lunch status and the
// economic indicator. Only a new economic indicator locks the student's own record: the registrar may have it open
// while money comes in.
//
// Besides AccountWindow's items, their forms have: 2501 name, 2502 grade, 2503 birth date, 2504 number, 2508 lunch
// contact with its label 2510, 2511 and 2505 the labels of the two popups, 2701 the grades, 2800 the bar.
#include "foodservice/accounts/account_window.h"
#include "session/rights.h"
#include "sql/tables/Sql_Contacts.h"

namespace foodservice {
class StudentAccountWindow : public AccountWindow {
 public:
  void open();

 protected:
  struct Kind {
    ItemId statusPopup, economicPopup;
    bool asksDetermination;        // for a change to free or reduced
    const char* noSensitiveRight;  // the whole message
  };
  StudentAccountWindow(Look, const Kind&, MealPricesRecord&);  // the prices must outlive the window, which updates them

  // Overrides call these, too.
  bool load() override;
  Then accept(ItemId hit) override;
  bool changed() const override;
  bool lock() override;
  std::optional<bool> joinLatest() override;
  bool write() override;
  bool goOn() override;
  void showMore() override;

  bool readFamily();                                  // reads the student's current lunch contact
  virtual bool readContact(std::uint32_t famRefNum);  // into contact_
  std::optional<std::uint32_t> linkedFamily() const;  // 0: none; nullopt: the user has been told
  virtual bool checkBalance() { return true; }        // before an adult's meals are repriced
  bool writeWith(LunchAccount* family);
  const StudentSummaryRecord& student() const;

  MealPricesRecord& prices_;
  int recordNumber_ = 0;
  ContactRecord contact_;           // the lunch contact; FamRefNum 0: none
  std::uint32_t linkedFamily_ = 0;  // its FamRefNum, even if the contact no longer exists

 private:
  std::string owner() const override;
  Navigator::Did step(ItemId hit) override { return students_.Accept(hit); }
  bool readStudent();
  void convertAdult();
  int otherEntry(ItemId popup, int present) const;
  std::optional<int> apply(const LunchStatusChange&);  // the number of purchases; none: the user knows
  bool changeStatus();                                 // false: canceled or failed; the focus then goes to Find
  void changeEconomicIndicator();
  bool lockIndicator(GeneralStudentRow&);

  const Kind kind_;
  StudentNavigator students_;
  std::uint8_t indicator_ = 0, storedIndicator_ = 0;
  std::optional<LunchStatusChange> unsavedChange_;
};
}  // namespace foodservice
