#pragma once
// Window: the contact box of Edit Student Data: one of the student's ten contacts at a time.
#include "office/student_data/edited_student.h"
#include "platform/fields.h"

class ContactBox {
 public:
  void Show(const StudentContactRef&, int slot = 0);  // tells the user if one can't be read, and leaves it blank
  // Call once for each hit. False: a value was refused, and the window ignores the hit.
  bool Accept(ItemId hit, StudentRecords&);
  void Attach(StudentContactRef&, std::uint32_t famRefNum);                // to the slot shown
  void Forget(const StudentContactRef& ref) { fields_.Show(shown(ref)); }  // a hit that the window has refused
  bool IsTyping() const { return fields_.IsTyping(); }
  static bool Chooses(ItemId hit);  // opens a dialog: check first that the student may be changed

  int slot() const { return slot_; }
  static bool HasCursor();  // in what belongs to the contact shown

 private:
  ContactSlot& at(StudentContactRef& ref) const { return ref.Slots[static_cast<std::size_t>(slot_)]; }
  void ListSlots(const StudentContactRef&);
  ContactSlot shown(const StudentContactRef&) const;
  void Link(StudentContactRef&, std::uint32_t famRefNum) const;
  void Choose(ItemId hit, StudentRecords&);
  bool Settle(const ContactSlot& before, StudentContactRef&) const;

  Fields<ContactSlot> fields_{Items()};
  static std::vector<Field<ContactSlot>> Items();
  int slot_ = 0;
};
