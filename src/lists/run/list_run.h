#pragma once
// Carries out a ListDefinition: reads what it needs, selects the students, builds their rows and sorts them. Pages,
// text files and labels then take each row's texts from the catalog: fields[id].text(run[n]).
#include <optional>
#include <vector>

#include "lists/run/list_data.h"

class ListRun {
 public:
  enum class Contacts { All, FirstOnly };  // of each type
  // None: the user stopped it, or has been told that nobody is left or that something failed or is not allowed.
  static std::optional<ListRun> make(const ListDefinition&, const ListChoices&, Contacts = Contacts::All);

  int size() const { return static_cast<int>(rows_.size()); }
  RowView operator[](int n) const { return viewOf(rows_[static_cast<std::size_t>(n)]); }

  // For a list with one test that asks for a summary: the results of all selected students, whatever their scores.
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

// Tells the user which privilege is missing, in the Lists window's words.
void ListField_TellNoPrivilege(const ListField&);
