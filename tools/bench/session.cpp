#include <string_view>

#include "bench.h"
#include "session/session.h"
#include "session/student_index.h"

static void addCases(std::vector<BenchCase>& cases) {
  cases.push_back({.name = "session: the students in memory", .work = [] { RefreshMemoryList(); }});
  cases.push_back({.name = "session: a typed letter finds a student, after one was renamed",
                   .work =
                       [] {
                         const std::vector<int> list = StuIndex_BuildForGrade(AllGrades, true);
                         Name_Nearest(
                             static_cast<int>(list.size()),
                             [&](int n) { return StudentNameKey(list[static_cast<std::size_t>(n)]); }, "smi");
                       },
                   .before =
                       [] {
                         StudentSummaryRecord renamed = MemoryList[1];
                         renamed.LastName = renamed.LastName == "Smith" ? "Jones" : "Smith";
                         MemList_Put(1, renamed);
                       }});
}

const BenchCases announced{addCases};
