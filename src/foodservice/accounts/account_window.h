#pragma once
// Window: what the lunch account windows share: the list and balance, Delete, Save and Done, and the locks.
//
// Registers and other users use the account while it is shown, even while a deposit is typed. It is locked only for a
// save, which applies the changes made here to the latest stored account.
//
// Their forms use the same item numbers. All have Done, Delete, Save, the list, and a label for READ-ONLY.
#include "foodservice/accounts/account_lines.h"
#include "platform/dialogs.h"
#include "platform/lists.h"
#include "session/rights.h"
#include "sql/lock_holder.h"
#include "students/windows/navigator.h"

namespace foodservice {
class AccountWindow {
 public:
  virtual ~AccountWindow() = default;

 protected:
  enum : ItemId {
    DoneButton = 1,
    DeleteButton = 1061,
    PrintButton = 1062,
    SaveButton = 1063,
    ReceiptButton = 1064,
    NoticeButton = 1065,
    DepositButton = 1067,
    RefundButton = 1068,
    NewButton = 1069,
    PurchasesButton = 1070,
    FindField = 1101,
    RowsList = 2601,
    ReadOnlyMark = 2702,
    ScrollBar = 2800
  };
  struct Look {
    int form;
    Right right = Right::Lunch;       // needed to change the account
    const char* data = "lunch data";  // "You may not change %s."
    int sizeSlot;                     // in Preferences.WindowGrowth; 0: none
    AccountColumns columns;
    ItemId balance = 0;          // a drawn item; 0: none
    bool takesDeposits = false;  // it has Deposit, Refund, New and Print Receipt
    bool undeletes = true;
  };
  explicit AccountWindow(Look);

  // Call after the first account is shown. Runs until Done, or until an account can't be shown.
  void run(Navigator* = nullptr);
  // The two halves of a step, for NavigatorSteps. The window sets which account to show before show().
  bool leave();  // "Save changes?" False: stay
  bool show();   // load() and refresh(). False: the user knows why not

  virtual bool load() = 0;  // sets account_, and fills the window's own items; nothing stays locked
  // Handles the window's own items. Changes to account_ are shown afterward.
  virtual Then accept(ItemId hit) = 0;
  virtual std::string owner() const { return {}; }  // whose account it is, for "Save changes?"
  virtual Navigator::Did step(ItemId hit);          // calls the navigator
  virtual std::vector<AccountLine> lines() const;   // to show in the list; by default, all
  virtual bool changed() const;                     // checks account_
  virtual bool lock() = 0;                         // all that write() changes; false: the user has been told who has it
  virtual std::optional<bool> joinLatest();        // the same, with LunchAccount::joinLatest; none: the user knows
  virtual bool write();                            // the same, all or nothing; false: the user has been told
  virtual bool goOn();                             // after a save. False: the account must be loaded again
  virtual void followOthers() {}                   // every two seconds: updates what else is shown
  virtual void toggleDeleted(const AccountLine&);  // asks, and does it
  virtual void showMore() {}                       // after every hit: updates own items that depend on the account

  static bool writeAccounts(std::initializer_list<LunchAccount*>);  // for windows with more than one
  static bool confirmToggle(const AccountLine&);
  static bool refuseToSave(const HeldRecord&);                           // returns false
  static void showBalance(ItemId, std::function<std::int64_t()> cents);  // call once
  enum class Scroll { Stay /* or to a new row */, ToEnd };
  void refresh(Scroll = Scroll::Stay);
  const AccountLine* selected() const { return list_.Selected(); }
  const std::vector<AccountLine>& shownLines() const { return list_.Rows(); }

  const Look look_;
  DlgScope dialog_;
  const bool writable_;  // the user has the right; otherwise every item that changes something is gray
  LunchAccount account_;

 private:
  ItemId idle();
  Then handle(ItemId hit);
  bool save();
  void updateItems();

  RowList<AccountLine> list_;
  Navigator* navigator_ = nullptr;
  std::vector<LunchRow> listed_;  // the rows that the list was made from
  bool stale_ = false;            // the account has to be loaded again
  int pauses_ = 0;
};
}  // namespace foodservice
