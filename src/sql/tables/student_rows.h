#pragma once
// What tables with student rows have in common.
#include <unordered_map>
#include <vector>

#include "sql/table.h"

inline Cond OfStudent(std::uint32_t stuRefNum) { return {"StuRefNum=?", {Arg(stuRefNum)}}; }

// Rows with number 0 would belong to every student who has no number yet.
inline Rc RefuseNobody(SqlErrorList& e, std::uint32_t stuRefNum) {
  if (stuRefNum != 0) return 0;
  AddProgramErrorToErrorList(e, "Unable to save record.");
  return -1;
}

// Deletes all rows of the students who are keys of the map.
template <class Map>
Rc DeleteOfStudents(SqlErrorList& e, const TableCore& table, const Map& students) {
  const auto next = [it = students.begin(), end = students.end()](std::span<Value> student) mutable {
    if (it == end) return false;
    student[0] = Arg((it++)->first);
    return true;
  };
  return table.connection().repeat(e, "DELETE FROM " + SqlName(table.name()) + " WHERE StuRefNum=?", 1, next);
}

template <class Rec>
using ByStuRefNum = std::unordered_map<std::uint32_t, std::vector<Rec>>;  // only students who have records

template <class Rec>
struct ItemRow : Rec {
  std::uint32_t StuRefNum = 0;
  std::int16_t place = 0;  // in the student's list, counted from 1
};

// A table that keeps a list of records for each student.
template <class Rec>
class StudentLists : public Table<ItemRow<Rec>> {
 public:
  StudentLists(TableName& name, std::span<const Column<ItemRow<Rec>>> columns, std::initializer_list<std::int16_t> key,
               const char* order)
      : Table<ItemRow<Rec>>(name, columns, key), order_(order) {}

  Rc read(SqlErrorList& e, std::vector<Rec>& list, std::uint32_t stuRefNum, bool lock) const {
    std::vector<Rec> records;
    const Rc rc = this->each(e, {.where = OfStudent(stuRefNum), .order = order_, .lock = lock},
                             [&](const auto& row) { records.push_back(row); });
    if (SqlSucceeded(rc)) list = std::move(records);
    return rc;
  }
  Rc readAll(SqlErrorList& e, ByStuRefNum<Rec>& lists) const {
    ByStuRefNum<Rec> students;
    const Rc rc = this->each(e, {.order = order_}, [&](const auto& row) { students[row.StuRefNum].push_back(row); });
    if (SqlSucceeded(rc)) lists = std::move(students);
    return rc;
  }
  Rc write(SqlErrorList& e, std::uint32_t stuRefNum, const std::vector<Rec>& list) const {  // all or nothing
    if (const Rc rc = RefuseNobody(e, stuRefNum); !SqlSucceeded(rc)) return rc;
    std::vector<ItemRow<Rec>> rows;
    for (const Rec& r : list) rows.push_back({r, stuRefNum, static_cast<std::int16_t>(rows.size() + 1)});
    return this->replace(e, OfStudent(stuRefNum), rows);
  }
  Rc write(SqlErrorList& e, const ByStuRefNum<Rec>& lists) const {  // for these students, all of them or none
    std::vector<ItemRow<Rec>> rows;
    for (const auto& [student, list] : lists) {
      if (const Rc rc = RefuseNobody(e, student); !SqlSucceeded(rc)) return rc;
      for (std::int16_t place = 1; const Rec& r : list) rows.push_back({r, student, place++});
    }
    AllOrNothing writing(this->connection());
    Rc rc = DeleteOfStudents(e, *this, lists);
    if (SqlSucceeded(rc)) rc = this->insert(e, rows);
    return SqlSucceeded(rc) ? writing.commit(e) : rc;
  }

 private:
  const char* order_;
};
