#pragma once
// Sets a field of many students to one value. Refresh the memory list first.
#include <unordered_map>

#include "office/maintenance/mass_change_fields.h"

class MassChange {
 public:
  enum Values { KeepStored = 1, Overwrite };
  MassChange(MassChangeField field, Value value, Values values)
      : field_(std::move(field)), value_(std::move(value)), values_(values) {}

  // Locks the field's rows, and finds the open building's students of the grade (or AllGrades) who would change.
  Rc select(SqlErrorList&, int grade);
  int students() const { return static_cast<int>(students_.size()); }
  const std::vector<int>& heldByOthers() const { return heldByOthers_; }  // these would change too, but are left out

  Rc apply(SqlErrorList&) const;  // after a failure, roll back

 private:
  Rc passOverHeld(SqlErrorList&, const TableName&);
  bool changes(int recordNumber) const;
  bool changesStoredRow(int recordNumber) const;
  std::uint32_t keyOf(int recordNumber) const;
  Rc addPersonalRows(SqlErrorList&) const, setTransportingDistrict(SqlErrorList&) const;

  MassChangeField field_;
  Value value_;
  Values values_;
  struct Stored {
    std::size_t rows = 0;
    bool anyEmpty = false;
  };
  std::unordered_map<std::uint32_t, Stored> stored_;
  std::vector<int> students_, heldByOthers_;  // record numbers
};
