#pragma once
// The final grades and comments of all students as List Entry shows them, class by class, and what the user changes.
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "grades/vocabulary/grade_columns.h"
#include "platform/basics.h"

namespace grades {
struct ClassSection {
  int course, section;
  auto operator<=>(const ClassSection&) const = default;
};
using IsChosen = std::function<bool(int course, int section)>;

// One class. Of a course that runs all year it also shows the earlier terms, which are other sections: its parts.
struct ClassSheet {
  struct Column {
    std::string heading;
    int term;  // or exam, as TermNames has it
    std::size_t part;
    std::optional<GradeColumn> grade;  // none: the comment, which comes last
  };
  struct Row {
    int recordNumber;
    std::vector<int> slots;  // of the schedule, for each part; -1: the student has none
    bool operator==(const Row&) const = default;
  };
  std::vector<Column> columns;
  std::vector<Row> rows;  // by name
};

class GradeBook {
 public:
  static std::optional<GradeBook> load();  // none: the user has been told

  // That have active students: those of courses that run all year, then those of the others that overlap the term.
  std::vector<ClassSection> sections(TermType, const IsChosen&) const;
  ClassSheet sheet(ClassSection) const;

  std::optional<int> value(const ClassSheet&, ListCell) const;  // a grade or comment number; none: no such cell
  void set(const ClassSheet&, ListCell, int value);

  // Nobody is locked while grades are entered: ten people do so at once, and their classes share students.
  bool changed() const { return !edited_.empty(); }
  void refresh(ClassSection);  // as others have left it, with whom they have added
  // Only the cells that were changed, all or none of them, into what is stored by then. If others have changed the same
  // cells since they were shown, the user is asked whose stay. False: what is still changed was not saved, and the user
  // knows.
  bool save();

 private:
  const StuSchedGradesRec& scheduleOf(int recordNumber) const;

  SchedGradesByStuRefNum stored_, edited_;  // edited: of the students who were changed
};
}  // namespace grades
