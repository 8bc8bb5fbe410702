#include "lists/fields/row_view.h"

namespace {
template <class Record>
const Record& nth(const std::vector<Record>& records, int ordinal, const Record& none) {
  return ordinal >= 1 && ordinal <= std::ssize(records) ? records[static_cast<std::size_t>(ordinal - 1)] : none;
}

const FoundContact* contactOf(const RowView& view, SubRecord kind) {
  int left = view.row.ordinal(kind);
  for (const FoundContact& found : view.student.contacts)
    if (found.link.RecordType == ContactTypeOf(kind) && --left == 0) return &found;
  return nullptr;
}
}  // namespace

int ListStudent::count(SubRecord kind) const {
  switch (kind) {
    case SubRecord::Activity: return static_cast<int>(activities.size());
    case SubRecord::Section: return static_cast<int>(sections.size());
    case SubRecord::Health: return static_cast<int>(health.size());
    case SubRecord::Enrollment: return static_cast<int>(enrollment.size());
    case SubRecord::Removal: return static_cast<int>(removals.size());
    default: return 0;
  }
}

template <>
const ListActivity& RowView::record() const {
  static const ListActivity none;
  return nth(student.activities, row.ordinal(SubRecord::Activity), none);
}

template <>
const ListSection& RowView::record() const {
  static const ListSection none;
  return nth(student.sections, row.ordinal(SubRecord::Section), none);
}

template <>
const HealthHistoryRec& RowView::record() const {
  static const HealthHistoryRec none;
  return *nth(student.health, row.ordinal(SubRecord::Health), &none);
}

template <>
const EnrollmentHistoryRecord& RowView::record() const {
  static const EnrollmentHistoryRecord none;
  return *nth(student.enrollment, row.ordinal(SubRecord::Enrollment), &none);
}

template <>
const RemovalRecord& RowView::record() const {
  static const RemovalRecord none{.Type = 0, .Reason = 0, .LengthInDays = 0, .WeaponType = 0};
  return *nth(student.removals, row.ordinal(SubRecord::Removal), &none);
}

const ContactRecord& RowView::contact(SubRecord kind) const {
  static const ContactRecord none;
  const FoundContact* found = contactOf(*this, kind);
  return found ? found->contact : none;
}

std::string RowView::relation(SubRecord kind) const {
  if (const FoundContact* found = contactOf(*this, kind)) return found->link.Description.str();
  int left = row.ordinal(kind);
  for (const ContactSlot& link : student.records.contacts->Slots)
    if (link.FamRefNum && link.RecordType == ContactTypeOf(kind) && --left == 0) return link.Description.str();
  return "";
}

const ListTestResult& RowView::test(std::size_t slot) const {
  static const ListTestResult none;
  return slot < student.tests.size() ? nth(student.tests[slot], row.testEntry, none) : none;
}
