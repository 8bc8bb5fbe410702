#include "office/student_data/student_contact_box.h"

#include <algorithm>

#include "session/codes/code_items.h"
#include "session/codes/student_codes.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "students/records/contacts.h"
#include "students/student_values.h"
#include "students/windows/contact_picker.h"

namespace {
constexpr ItemId slots = 2706, type = 2707, description = 1110, inMailings = 1005, inReports = 1006, name = 2503,
                 firstPhone = 2504, mail = 2508, password = 2509, copy = 1067, use = 1068, clear = 1069;
enum Type { Primary = 1, Lunch = 7 };

std::string textOf(const ContactSlot& slot, int n) {
  if (!slot.IsUsed) return Fmt(" Empty Contact %d ", n);
  const std::string kind = ContactType().label(slot.RecordType);
  return slot.Description.empty() ? kind : kind + " - " + slot.Description.str();
}

bool mayClear(const std::string& contact) {
  return Alert_Question(Alert::YesNo, {"Clear \"" + contact + "\"?"}) == Answer::Yes;
}

std::string addressOf(const ContactRecord& c) {
  return c.FamRefNum ? FormatContactName(c) + "\n" + c.Address.str() + "\n" + FormatCityStateZip(c) : "";
}

std::string passwordOf(const ContactRecord& c) {
  if (c.SupervisorPassword.empty()) return "";
  return MayShowPasswords() ? "Password: " + c.SupervisorPassword.str() : "xxxx";
}
}  // namespace

std::vector<Field<ContactSlot>> ContactBox::Items() {
  return {Field_Code(type, &ContactSlot::RecordType, ContactType), Field_Text(description, &ContactSlot::Description),
          Field_Check(inMailings, &ContactSlot::IsIncludeInMailings),
          Field_Check(inReports, &ContactSlot::IsIncludeInReports)};
}

void ContactBox::ListSlots(const StudentContactRef& ref) {
  Combo_Clear(slots);
  for (int n = 1; const ContactSlot& each : ref.Slots) Combo_Append(slots, textOf(each, n++));
  Combo_SetSelection(slots, slot_ + 1);
}

// Only a primary contact gets mail and appears in reports, whatever the flags of others say.
ContactSlot ContactBox::shown(const StudentContactRef& ref) const {
  ContactSlot link = ref.Slots[static_cast<std::size_t>(slot_)];
  if (!link.IsUsed || link.RecordType != Primary) link.IsIncludeInMailings = link.IsIncludeInReports = false;
  return link;
}

void ContactBox::Show(const StudentContactRef& ref, int slot) {
  slot_ = slot;
  ContactRecord contact;
  StudentContactRef there = ref;
  ContactSlot& link = at(there) = shown(ref);
  if (link.IsUsed && ReadContact(link.FamRefNum, false, contact) != Access::Failed && contact.FamRefNum == 0)
    link = {};  // it has been deleted
  const bool isPrimary = link.IsUsed && link.RecordType == Primary;
  ListSlots(there);
  fields_.Replace(link);
  for (const ItemId item : {inMailings, inReports}) DlgItem_Enable(item, isPrimary);
  for (const ItemId item : {type, clear}) DlgItem_Enable(item, link.IsUsed);
  DlgItem_SetText(name, addressOf(contact));
  DlgItem_SetText(mail, contact.Email.empty() ? "" : "Email: " + contact.Email.str());
  DlgItem_SetText(password, passwordOf(contact));
  for (int n = 0; n < 4; ++n)
    DlgItem_SetText(firstPhone + n, ContactPhoneText(contact.Phones[static_cast<std::size_t>(n)]));
  DlgItem_SetText(use, link.IsUsed ? "Change an Existing Contact" : "Use an Existing Contact");
}

// Adjusts what depends on the contact's type. False: the type was refused.
bool ContactBox::Settle(const ContactSlot& before, StudentContactRef& ref) const {
  ContactSlot& link = at(ref);
  if (link.RecordType == before.RecordType) return true;
  const auto isLunch = [](const ContactSlot& s) { return s.IsUsed && s.RecordType == Lunch; };
  if (link.RecordType == Lunch && std::ranges::count_if(ref.Slots, isLunch) > 1) {
    link.RecordType = before.RecordType;
    WarningBox("This student already has a lunch contact.  Only one lunch contact per student is allowed.");
    return false;
  }
  link.IsIncludeInMailings = link.IsIncludeInReports = link.RecordType == Primary;
  return true;
}

void ContactBox::Link(StudentContactRef& ref, std::uint32_t famRefNum) const {
  ContactSlot& link = at(ref);
  if (!link.IsUsed && slot_ == 0) {
    link.RecordType = Primary;
    link.IsIncludeInMailings = link.IsIncludeInReports = true;
  }
  link.FamRefNum = famRefNum;
  link.IsUsed = true;
}

void ContactBox::Attach(StudentContactRef& ref, std::uint32_t famRefNum) {
  Link(ref, famRefNum);
  Show(ref, slot_);
}

// Chooses a contact for this slot, or copies another student's contacts.
void ContactBox::Choose(ItemId hit, StudentRecords& r) {
  if (hit == use) {
    std::uint32_t famRefNum = at(r).FamRefNum;
    if (SelectAContactDialog(r.LastName, famRefNum)) Link(r, famRefNum);
    return;
  }
  int student = 0;
  StudentContactRef others;
  if (std::ranges::any_of(r.Slots, &ContactSlot::IsUsed)) {
    constexpr const char* question =
        "This student's existing contacts will be overwritten with contacts from a different student.  Do "
        "you wish to continue?";
    if (Alert_Question(Alert::OkCancel, {question}) != Answer::Yes) return;
  }
  if (!SelectAStudentDialog(student) || ReadStudentContactRef(StuRefNumOf(student), false, others) == Access::Failed)
    return;
  if (std::ranges::none_of(others.Slots, &ContactSlot::IsUsed))
    return WarningBox(FormatStudentName_LastFirst(MemoryList[student]) + " has no contacts to copy.");
  r.Slots = others.Slots;
}

bool ContactBox::HasCursor() {
  constexpr std::array items{type, description, inMailings, inReports, use, clear};
  return std::ranges::find(items, DlgItem_WithFocus()) != items.end();
}

bool ContactBox::Chooses(ItemId hit) { return hit == copy || hit == use; }

bool ContactBox::Accept(ItemId hit, StudentRecords& r) {
  StudentContactRef& ref = r;
  const ContactSlot before = at(ref);
  if (hit == description && !before.IsUsed && Dlg_Event().what == DlgEvent::Changed) {
    fields_.Replace(before);
    WarningBox("There is no contact currently selected.  Please use the 'Use an Existing Contact' button.");
    return false;
  }
  if (!fields_.Accept(hit, at(ref))) return false;
  const bool settled = Settle(before, ref);
  const int chosen = hit == slots ? Combo_GetSelection(slots) - 1 : slot_;
  if (hit == clear && mayClear(textOf(before, slot_ + 1))) at(ref) = {};
  if (Chooses(hit)) Choose(hit, r);
  const bool isOther = chosen != slot_ && chosen >= 0;
  if (isOther || !(at(ref) == before) || !settled || hit == clear || hit == copy) Show(ref, isOther ? chosen : slot_);
  return settled;
}
