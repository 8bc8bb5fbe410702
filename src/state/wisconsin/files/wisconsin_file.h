#pragma once
// Window: the frame of all files for Wisconsin: name, number, first and last line, and a part for each building.
#include <cstdint>
#include <string>
#include <vector>

#include "sql/tables/Sql_SequenceNumbers.h"
#include "state/student_columns.h"

namespace wisconsin {
using namespace states;

struct Kind {
  const char* name;  // "SSL"
  SequenceNumber counter;
  const char* collection;  // in the first line; empty: none
  const char* lastType;    // of the last line
  const char* creating;
  const char *readWord = "", *word = "";  // before "Sequence Number" in the messages
};

class StateFile {
 public:
  StateFile(const Kind&, const std::vector<Student>& allReported);

  const std::vector<std::int32_t>& buildings() const { return buildings_; }  // as reported to the state; ascending
  void addBuilding(std::int32_t number, const std::vector<std::string>& furtherColumns = {});
  FileWriter lines{Join::Quoted};  // between the first and the last

  // Asks where to save the file. True: it has been written; only then is its number used up.
  bool save() const;

 private:
  enum class Written { Yes, No, NumberIsTaken };
  Written write(const fs::path&, std::int32_t number, const DateTimeFields& now) const;
  std::optional<std::int32_t> lastNumber(bool lock) const;
  std::string name(std::int32_t number, const DateTimeFields& now) const;
  std::string text(std::int32_t number, const DateTimeFields& now) const;

  const Kind& kind_;
  std::vector<std::int32_t> buildings_;
};

std::vector<Student> studentsOf(std::int32_t building, const std::vector<Student>&);
std::string dateOr2004(Seconds1904);  // the state wants a date where none is known

template <class Row>
std::string studentLine(const Row&) {
  return "03";
}
template <class Row>
std::string entryDateOf(const Row& row) {
  return dateOr2004(row.contacts->EntryDateSchool);
}
}  // namespace wisconsin
