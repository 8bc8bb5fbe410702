#pragma once
// The lines of a list, or the labels of a sheet: one for each combination of the sub-records that a student shows. Two
// primary contacts and three activities give six.
#include <array>
#include <bitset>
#include <cstdint>
#include <functional>
#include <span>
#include <vector>

#include "students/runs/student_run.h"

// In the order of the rows: the last changes fastest.
enum class SubRecord : std::uint8_t {
  Primary,
  Secondary,
  Emergency,
  Doctor,
  Storm,
  Lunch,
  Other,  // contacts
  Activity,
  Section,
  Health,
  Enrollment,
  Removal
};
constexpr std::size_t SubRecordKinds = 12, ListTestSlots = 10;
constexpr bool IsContact(SubRecord kind) { return kind <= SubRecord::Other; }
int ContactTypeOf(SubRecord);  // the RecordType of its links

struct ListRow {
  int student = 0;  // the record number
  std::array<std::int16_t, SubRecordKinds>
      ordinals{};              // from 1; when there is none, 1 of a contact and 0 of the others
  std::int16_t testEntry = 1;  // the same for all test slots, of which some may have fewer
  // So that statistics count a student once, and each test result once.
  bool isFirstRow = false;
  std::bitset<ListTestSlots> isFirstEntry;

  int ordinal(SubRecord kind) const { return ordinals[static_cast<std::size_t>(kind)]; }
};

using TestEntryCounts = std::array<int, ListTestSlots>;
struct ListRowRequest {
  std::vector<SubRecord> shown;
  // Of the records that the list selects. Contacts are counted in the run.
  std::function<int(const RunStudent&, SubRecord)> count = {};
  // Only of a list that shows test scores. A student without any is left out of it.
  std::function<TestEntryCounts(const RunStudent&)> testEntries = {};
  // Whether a combination gives rows; none: all do.
  std::function<bool(const ListRow&)> keeps = {};
  bool firstContactsOnly = false;  // the user held Alt
};

// students: record numbers. The run has the rows of the kinds that are shown.
std::vector<ListRow> BuildListRecords_Contacts(const StudentRun&, std::span<const int> students, const ListRowRequest&);
