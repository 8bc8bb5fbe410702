#pragma once
// Carries out a ListDefinition: reads what it needs, selects the students, makes their rows and sorts them. Pages, text
// files and labels then take each row's texts from the catalogue: fields[id].text(run[n]).
#include <optional>
#include <vector>

#include "lists/run/list_data.h"

class ListRun {
 public:
  enum class Contacts { All, FirstOnly };  // of each type
  // None: nobody is left, something failed or is not allowed, and the user has been told; or the user has stopped it.
  static std::optional<ListRun> make(const ListDefinition&, const ListChoices&, Contacts = Contacts::All);

  int size() const { return static_cast<int>(rows_.size()); }
  RowView operator[](int n) const { return viewOf(rows_[static_cast<std::size_t>(n)]); }

  // Of a list with one test that asks for a summary: the results of all selected students, whatever their scores.
  const std::optional<testscores::GenderTally>& tally() const { return tally_; }

 private:
  explicit ListRun(lists::ListData data) : data_(std::move(data)) {}
  RowView viewOf(const ListRow& row) const { return {*students_[static_cast<std::size_t>(row.student)], row}; }
  ListRowRequest rowRequest(const ListDefinition&, const FieldCatalogue&) const;
  void sort(const std::vector<ListSortKey>&, const FieldCatalogue&);
  void tallyScores(const TestScoreCriterion&);

  lists::ListData data_;
  std::vector<std::optional<ListStudent>> students_;  // by record number
  std::vector<ListRow> rows_;
  std::optional<testscores::GenderTally> tally_;
};

// The privilege that the user lacks, as the Lists window tells it.
void ListField_TellNoPrivilege(const ListField&);
