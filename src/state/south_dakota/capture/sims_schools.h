#pragma once
// The schools as South Dakota numbers them, each with its grades, and the one in which a student is reported.
#include <string>
#include <vector>

#include "sql/tables/Sql_Students.h"

namespace sims {
struct School {
  int number;
  std::string span;  // lowest and highest grade: "PK06", "KG05", "0912"
};

class Schools {
 public:
  // A district whose schools are not built in has only one: the open building, with the grades of these students.
  explicit Schools(const std::vector<const StudentSummaryRecord*>&);
  const std::vector<School>& all() const { return schools_; }
  int numberOf(const StudentSummaryRecord&) const;

 private:
  int district_;
  std::vector<School> schools_;
};
}  // namespace sims
