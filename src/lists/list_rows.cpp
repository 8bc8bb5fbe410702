#include "lists/list_rows.h"

#include <algorithm>

#include "platform/alerts.h"

namespace {
using Counts = std::array<int, SubRecordKinds>;

int countOf(SubRecord kind, const StudentRun& run, const RunStudent& student, const ListRowRequest& request) {
  if (!IsContact(kind)) return request.count(student, kind);
  const int contacts = countContacts(run.contacts(), student.summary->StuRefNum, {.type = ContactTypeOf(kind)});
  return request.firstContactsOnly ? std::min(contacts, 1) : contacts;
}

// Moves to the next combination, like an odometer. False: that was the last.
bool advance(ListRow& row, const Counts& counts) {
  for (std::size_t kind = SubRecordKinds; kind-- > 0;) {
    if (counts[kind] <= 1) continue;
    if (++row.ordinals[kind] <= counts[kind]) return true;
    row.ordinals[kind] = 1;
  }
  return false;
}

void addRows(std::vector<ListRow>& rows, int student, const Counts& counts, const TestEntryCounts& tests,
             const ListRowRequest& request) {
  const int entries = request.testEntries ? std::ranges::max(tests) : 1;
  ListRow row{.student = student};
  for (std::size_t kind = 0; kind < SubRecordKinds; ++kind)
    row.ordinals[kind] = IsContact(static_cast<SubRecord>(kind)) || counts[kind] > 0;
  bool isFirstCombination = true;
  do {
    if (request.keeps && !request.keeps(row)) continue;
    for (row.testEntry = 1; row.testEntry <= entries; ++row.testEntry) {
      row.isFirstRow = isFirstCombination && row.testEntry == 1;
      for (std::size_t slot = 0; slot < ListTestSlots; ++slot)
        row.isFirstEntry[slot] = isFirstCombination && row.testEntry <= tests[slot];
      rows.push_back(row);
    }
    isFirstCombination = false;
  } while (advance(row, counts));
}
}  // namespace

int ContactTypeOf(SubRecord kind) {
  constexpr int types[] = {1, 2, 3, 4, 5, 7, 6};
  return types[static_cast<std::size_t>(kind)];
}

std::vector<ListRow> BuildListRecords_Contacts(const StudentRun& run, std::span<const int> students,
                                               const ListRowRequest& request) {
  if (request.firstContactsOnly) WarningBox("Only records for the first contact of the requested type will be used.");
  std::vector<ListRow> rows;
  for (const int recordNumber : students) {
    const RunStudent student = run.at(recordNumber);
    Counts counts{};
    for (const SubRecord kind : request.shown)
      counts[static_cast<std::size_t>(kind)] = countOf(kind, run, student, request);
    const TestEntryCounts tests = request.testEntries ? request.testEntries(student) : TestEntryCounts{};
    addRows(rows, recordNumber, counts, tests, request);
  }
  return rows;
}
