#include "lists/list_rows.h"

#include <gmock/gmock.h>

#include "session/student_index.h"
#include "support/database.h"
#include "support/district.h"
#include "support/ui_script.h"

namespace {
using enum SubRecord;
using testing::ElementsAre;

TEST(ListRowsTest, EveryCombinationOfSubRecordsIsARow) {
  const TestDistrict district;
  TestDatabase_Open();
  TestDatabase_Make({&names::Contacts, &names::StuContactRef, &names::StuContactRefOther, &names::Removals});
  StudentSummaryRecord student;
  student.IsInUse = true;
  for (const int n : {1, 2}) student.StuRefNum = 700u + static_cast<unsigned>(n), MemList_Put(n, student);
  StudentContactRef links;
  links.Slots[0] = links.Slots[3] = {.FamRefNum = 9, .IsUsed = true, .RecordType = 7};
  SqlErrorList e;
  ASSERT_TRUE(WriteContact({.FamRefNum = 9}) && WriteStudentContactRef(701, links));
  ASSERT_EQ(SqlWriteStudent_Removals(e, 701, {{.Date = 3'600'000'000}}), 0);
  const auto run = StudentRun::load(Rows::Contacts | Rows::Removals);
  ASSERT_TRUE(run);

  ListRowRequest request{{Removal, Activity, Lunch}, [](const RunStudent& s, SubRecord kind) {
                           return kind == Removal ? static_cast<int>(s.removals.size()) : s.slot == 1 ? 2 : 0;
                         }};
  const auto rows = [&] {  // student: lunch contact, activity, removal; test entry; marks
    std::vector<std::string> texts;
    for (const ListRow& r : BuildListRecords_Contacts(*run, std::array{1, 2}, request))
      texts.push_back(Fmt("%d: %d%d%d %d %s%lu", r.student, r.ordinal(Lunch), r.ordinal(Activity), r.ordinal(Removal),
                          r.testEntry, r.isFirstRow ? "*" : "", r.isFirstEntry.to_ulong()));
    return texts;
  };
  EXPECT_THAT(rows(), ElementsAre("1: 111 1 *0", "1: 121 1 0", "1: 211 1 0", "1: 221 1 0", "2: 100 1 *0"));

  UiScript ui;
  ui.answer("Only records for the first contact of the requested type will be used.");
  request.firstContactsOnly = true;
  request.testEntries = [](const RunStudent& s) { return s.slot == 1 ? TestEntryCounts{1, 2} : TestEntryCounts{}; };
  EXPECT_THAT(rows(), ElementsAre("1: 111 1 *3", "1: 111 2 2", "1: 121 1 0", "1: 121 2 0"));
  MemList_Set({});
}
}  // namespace
