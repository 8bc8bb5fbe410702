#include "state/minnesota/change_notice/notice_dialog.h"

#include <algorithm>

#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/phone_text.h"
#include "platform/typed_number.h"
#include "session/rights.h"
#include "state/minnesota/change_notice/notice_page.h"
#include "state/minnesota/marss_records.h"
#include "students/windows/student_picker.h"

namespace marss {
namespace {
using Contact = MarssContactRecord;
constexpr int form = 241;
constexpr ItemId find = 1101, priorNumber = 1102, transferNumber = 1108, emailButton = 1061, studentList = 2601;

struct ContactItem {
  template <std::size_t Longest>
  ContactItem(ItemId id, FixedText<Longest> Contact::*member)
      : item(id),
        show([=](const Contact& contact) { DlgItem_SetTextNoFocus(id, contact.*member); }),
        take([=](Contact& contact) { contact.*member = DlgItem_GetText(id); }) {
    DlgItem_LimitText(id, Longest);
  }

  // A phone number may be typed with more characters than are stored, and is never cut.
  template <std::size_t Longest>
  static ContactItem phone(ItemId id, FixedText<Longest> Contact::*member) {
    constexpr int longestTyped = 17;
    ContactItem made(id, member);
    DlgItem_LimitText(id, longestTyped);
    made.take = [=](Contact& contact) {
      const std::string number = Phone_Text(DlgItem_GetText(id));
      contact.*member = number.size() > Longest ? "" : number;
    };
    made.refusal = [=](const Contact& known) {
      const std::string typed = DlgItem_GetText(id);
      if (Phone_IsJoined(known.*member, typed)) return std::string(TwoNumbersText);
      return Phone_Text(typed).size() > Longest ? Fmt("No more than %zu characters fit here.", Longest) : "";
    };
    return made;
  }

  ItemId item;
  std::function<void(const Contact&)> show;
  std::function<void(Contact&)> take;
  std::function<std::string(const Contact& known)> refusal = [](const Contact&) { return ""; };  // of the typed text
};

// One district's items. A known number shows its stored contact until the number changes.
class DistrictBox {
 public:
  DistrictBox(ItemId number, std::vector<ContactItem> items)
      : number_(number, &Contact::DistrictNumber), items_(std::move(items)) {}

  void accept(ItemId hit, const std::vector<Contact>& known) {
    if (Dlg_Event().what != DlgEvent::Changed) return;
    if (hit == number_.item) return lookUp(known);
    for (const ContactItem& item : items_) {
      if (hit != item.item) continue;
      item.take(shown_);
      item.take(typed_);
      isChanged_ = true;
    }
  }

  const Contact& contact() const { return shown_; }
  const ContactItem* refused() const {  // null: all can be used
    const auto item = std::ranges::find_if(items_, [this](const auto& i) { return !i.refusal(read_).empty(); });
    return item == items_.end() ? nullptr : &*item;
  }
  bool fits() const {  // false: the user knows why
    const ContactItem* item = refused();
    if (item) DlgItem_Refuse(item->item, item->refusal(read_));
    return !item;
  }
  bool hasEmail() const { return !Str_Trim(shown_.Email).empty(); }
  void remember() const {
    if (isChanged_ && !refused() && MayChange(Right::StateReporting)) SaveMarssContact(shown_, read_);
  }

 private:
  void lookUp(const std::vector<Contact>& known) {
    number_.take(typed_);
    const Contact* found = FindMarssContact(known, Num_FromText(typed_.DistrictNumber));
    shown_ = found ? *found : typed_;
    read_ = found ? *found : Contact{};
    for (const ContactItem& item : items_) item.show(shown_);
  }

  ContactItem number_;
  std::vector<ContactItem> items_;
  Contact shown_, typed_, read_;
  bool isChanged_ = false;
};

class NotifyChangeDialog {
 public:
  std::optional<ChangeNotice> run() {  // none: canceled
    List_SelectRow(students_, 0);
    Win_Show(dialog_);
    DlgItem_SelectText(find);
    std::optional<ChangeNotice> notice;
    for (ItemId hit = 0; hit != Cancel && !notice;) {
      const int student = StudentPicker_Selected(students_);
      DlgItem_Enable(OK, student != 0);
      DlgItem_Enable(emailButton, student != 0 && prior_.hasEmail() && transfer_.hasEmail());
      hit = Dlg_Modal();
      if (!StudentPicker_TypeAhead(students_, find, hit) && hit == studentList) DlgItem_SetTextNoFocus(find, "");
      prior_.accept(hit, known_);
      transfer_.accept(hit, known_);
      if (hit == OK || hit == emailButton) notice = finish(hit);
    }
    prior_.remember();
    transfer_.remember();
    return notice;
  }

 private:
  std::optional<ChangeNotice> finish(ItemId button) const {
    if (!prior_.fits() || !transfer_.fits()) return {};
    const int student = StudentPicker_Selected(students_);
    auto notice = student ? makeChangeNotice(student, prior_.contact(), transfer_.contact()) : std::nullopt;
    if (!notice || button == OK) return notice;
    notice->isEmailed = EmailNotifyChangeForm(*notice);
    return notice->isEmailed ? notice : std::nullopt;
  }

  const std::vector<Contact> known_ = LoadMarssContacts();
  DlgScope dialog_{form};
  CellList students_ = StudentPicker_Fill(studentList, find, {.doubleClick = OK});
  DistrictBox prior_{priorNumber,
                     {{1103, &Contact::DistrictName},
                      {1104, &Contact::Type},
                      {1105, &Contact::ContactName},
                      ContactItem::phone(1106, &Contact::Phone),
                      ContactItem::phone(1107, &Contact::Fax),
                      {1118, &Contact::Email}}};
  DistrictBox transfer_{transferNumber,
                        {{1109, &Contact::DistrictName},
                         {1110, &Contact::Type},
                         {1111, &Contact::ContactName},
                         ContactItem::phone(1112, &Contact::Phone),
                         ContactItem::phone(1113, &Contact::Fax),
                         {1114, &Contact::Address},
                         {1115, &Contact::City},
                         {1116, &Contact::State},
                         {1117, &Contact::Zip},
                         {1119, &Contact::Email}}};
};
}  // namespace
}  // namespace marss

void NotifyChangeCommand() {
  if (!MayRead(Right::StateReporting)) return;
  UpdateAllMarssStatusLines(false);
  const auto notice = marss::NotifyChangeDialog().run();
  if (notice) marss::PrintNotifyChangeForm(*notice);
}
