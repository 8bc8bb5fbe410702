#include <cstdio>
#include <cstdlib>

#include "bench.h"
#include "session/student_index.h"
#include "students/runs/student_run.h"

namespace {
void loadRun(unsigned rows) {
  const auto run = StudentRun::load(rows);
  if (run && !run->students(Who::All).empty()) return;
  std::fputs("There are no students.\n", stderr);
  std::exit(1);
}
}  // namespace

static void addCases(std::vector<BenchCase>& cases) {
  static std::optional<LoadedContacts> contacts;
  static SqlErrorList e;
  cases.push_back({.name = "students: all families", .work = [] { contacts = LoadedContacts::load(e); }});
  cases.push_back({.name = "students: first contacts, and their students",
                   .work =
                       [] {
                         std::size_t siblings = 0;
                         for (const StudentSummaryRecord& s : MemoryList)
                           if (const auto first = nthContact(*contacts, s.StuRefNum, {.type = 1}, 1))
                             siblings += studentsOf(*contacts, first->contact.FamRefNum).size();
                         if (siblings == 0) std::puts("There are no families.");
                       },
                   .before =
                       [] {
                         if (!contacts) contacts = LoadedContacts::load(e);
                       }});
  cases.push_back({.name = "students: all rows of everybody", .work = [] { loadRun(Rows::All); }});
  cases.push_back({.name = "students: what most lists need of everybody",
                   .work = [] { loadRun(Rows::General | Rows::Contacts | Rows::Lunch); }});
}

const BenchCases announced{addCases};
