#pragma once
// W
// The contact box of Edit Student Data: one of the student's ten contacts at a time.
#include "platform/fields.h"
#include "students/edited_student.h"

class ContactBox {
 public:
  bool Show(EditedStudent&, int slot = 0);  // false: the contact can't be read, and the user has been told
  // Once for each hit. False: a value was refused, and the window forgets the hit.
  bool Accept(ItemId hit, EditedStudent&);

  int slot() const { return slot_; }

 private:
  ContactSlot& at(StudentContactRef& ref) const { return ref.Slots[static_cast<std::size_t>(slot_)]; }
  void ListSlots(const StudentContactRef&);
  bool ShowContact(EditedStudent&);
  bool Choose(ItemId hit, StudentRecords&);
  bool Settle(const ContactSlot& before, StudentContactRef&) const;

  Fields<ContactSlot> fields_{Items()};
  static std::vector<Field<ContactSlot>> Items();
  int slot_ = 0;
};
