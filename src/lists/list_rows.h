#pragma once
// The lines of a list, or the labels of a sheet: one for each combination of the sub-records shown for a student. Two
// primary contacts and three activities give six.
#include <array>
#include <bitset>
#include <cstdint>
#include <functional>
#include <span>
#include <vector>

#include "students/runs/student_run.h"

// In row order: the last kind changes fastest.
enum class SubRecord : std::uint8_t {
  Primary,
  Secondary,
  Emergency,
  Doctor,
  Storm,
  Lunch,
  Other,  // contacts up to here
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
  int student = 0;                                      // the record number
  std::array<std::int16_t, SubRecordKinds> ordinals{};  // from 1; without a record: 1 for contacts, 0 for the others
  std::int16_t testEntry = 1;                           // the same for all test slots; some may have fewer
  // For statistics, which count each student and each test result once.
  bool isFirstRow = false;
  std::bitset<ListTestSlots> isFirstEntry;

  int ordinal(SubRecord kind) const { return ordinals[static_cast<std::size_t>(kind)]; }
};

using TestEntryCounts = std::array<int, ListTestSlots>;
struct ListRowRequest {
  std::vector<SubRecord> shown;
  // Counts the records that the list selects. Contacts are counted in the run.
  std::function<int(const RunStudent&, SubRecord)> count = {};
  // Only for a list that shows test scores. It leaves out students without any.
  std::function<TestEntryCounts(const RunStudent&)> testEntries = {};
  // Whether a combination gives rows; none: all do.
  std::function<bool(const ListRow&)> keeps = {};
  bool firstContactsOnly = false;  // the user held Alt
};

// students: record numbers. The run must have the rows of the kinds that are shown.
std::vector<ListRow> BuildListRecords_Contacts(const StudentRun&, std::span<const int> students, const ListRowRequest&);
