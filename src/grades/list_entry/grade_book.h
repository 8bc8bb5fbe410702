#pragma once
// The final grades and comments of all students as List Entry shows them, class by class, with the user's changes.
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

// One class. For a year-long course it also shows the earlier terms. These are other sections: its parts.
struct ClassSheet {
  struct Column {
    std::string heading;
    int term;  // a term's or exam's index in TermNames
    std::size_t part;
    std::optional<GradeColumn> grade;  // none: the comment, which comes last
  };
  struct Row {
    int recordNumber;
    std::vector<int> slots;  // the schedule's slot for each part; -1: the student has none
    bool operator==(const Row&) const = default;
  };
  std::vector<Column> columns;
  std::vector<Row> rows;  // by name
};

class GradeBook {
 public:
  static std::optional<GradeBook> load();  // none: the user has been told

  // Sections with active students: first those of year-long courses, then others that overlap the term.
  std::vector<ClassSection> sections(TermType, const IsChosen&) const;
  ClassSheet sheet(ClassSection) const;

  std::optional<int> value(const ClassSheet&, ListCell) const;  // a grade or comment number; none: no such cell
  void set(const ClassSheet&, ListCell, int value);

  // Entering grades locks no student: ten people do it at the same time, and their classes share students.
  bool changed() const { return !edited_.empty(); }
  void refresh(ClassSection);  // reads others' changes, with students they have added
  // Saves only the changed cells, all or none of them, into the latest schedules. If others have changed the same cells
  // since they were shown, asks the user whose to keep. False: cells that are still changed were not saved, and the
  // user has been told.
  bool save();

 private:
  const StuSchedGradesRec& scheduleOf(int recordNumber) const;

  SchedGradesByStuRefNum stored_, edited_;  // edited_: only of students with changes
};
}  // namespace grades
