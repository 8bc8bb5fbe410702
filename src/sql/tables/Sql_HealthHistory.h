#pragma once
// The health office's records of students, for all years.
#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "sql/connection.h"

struct HealthHistoryRec {
  std::uint32_t AutoSequenceID = 0;
  std::uint32_t StuRefNum = 0;
  std::uint8_t RecordType = 0;  // the category, 1-30
  std::uint8_t Flag = 0;
  FixedText<10> FieldA, FieldB;  // what they hold depends on the category
  Seconds1904 Date = 0;
  FixedText<2> Grade;  // "KG", "09"
  FixedText<50> Comment;
  bool operator==(const HealthHistoryRec&) const = default;
};
Rc SqlFetchAll_HealthHistory(SqlErrorList&, std::vector<HealthHistoryRec>&);
Rc SqlFetchByRecordType_HealthHistory(SqlErrorList&, std::vector<HealthHistoryRec>&,
                                      std::span<const std::int64_t> recordTypes);  // by StuRefNum
Rc SqlInsert_HealthHistory(SqlErrorList&, std::span<const HealthHistoryRec>);

struct ImmunizationRec {
  std::uint32_t StuRefNum = 0;
  FixedText<20> Vaccine;
  std::int16_t Dose = 0;
  Seconds1904 Date = 0;
  FixedText<50> Comment;
  bool operator==(const ImmunizationRec&) const = default;
};
struct HealthNoteRec {
  std::uint32_t StuRefNum = 0;
  Seconds1904 Date = 0;
  std::string Note;
  bool operator==(const HealthNoteRec&) const = default;
};
// By student and date. A district's own tables with these names may have other columns: then they count as empty.
Rc SqlFetchAll_Immunizations(SqlErrorList&, std::vector<ImmunizationRec>&);
Rc SqlInsert_Immunizations(SqlErrorList&, std::span<const ImmunizationRec>);
Rc SqlInsert_HealthNotes(SqlErrorList&, std::span<const HealthNoteRec>);
