#pragma once
// Which students a list has, and which of their records.
#include <optional>
#include <set>
#include <vector>

#include "lists/run/list_data.h"

namespace lists {

class Selection {
 public:
  Selection(const ListDefinition&, const ListChoices&, const ListData&);

  std::vector<int> candidates() const;                   // record numbers: by status, or as picked
  std::optional<ListStudent> student(int recordNumber);  // none: a criterion isn't met
  bool contactsPass(const RowView&) const;               // these criteria drop rows, not students

 private:
  struct RangeTest {
    const ListField* field;
    KeyRange range;
  };
  void addRange(const ListField&, const Bounds&);
  bool studentPasses(const ListStudent&);
  bool passes(const RowView&, SubRecord) const;
  void gatherRecords(ListStudent&) const;
  template <class Record>
  void keepPassing(const ListStudent&, SubRecord, std::vector<Record>&) const;
  bool holds(const ListCriterion&, ListStudent&) const;

  const ListDefinition& list_;
  const ListChoices& choices_;
  const ListData& data_;
  std::vector<RangeTest> ranges_;
  std::set<ListSection> sections_;
  bool toldOfDate_ = false;
};

}  // namespace lists
