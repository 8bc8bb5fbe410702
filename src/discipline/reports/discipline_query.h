#pragma once
// Window: the Discipline Query, which lists students with at most or at least a given number of matching records, and
// the Discipline Summary, whose dialog is a part of the query's.
#include "discipline/discipline_counts.h"

void RunDisciplineQuery(), RunDisciplineSummary();

namespace discipline {
struct DisciplineQueryOptions {
  enum Comparison : int { AtMost = 1, AtLeast };
  enum Sort { ByDate = 1, ByPerson };

  int comparison = AtLeast;
  int threshold = 2;
  Match match = {};
  DisciplinePeriod period = {};
  bool showDetail = false, includeAll = false;
  Sort sort = ByDate;
  bool operator==(const DisciplineQueryOptions&) const = default;
};

void PrintDisciplineQuery(const DisciplineQueryOptions&, const DisciplineCodeTables&);
void PrintDisciplineSummary(const DisciplinePeriod&, const DisciplineCodeTables&);
}  // namespace discipline
