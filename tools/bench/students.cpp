#include <cstdio>

#include "bench.h"
#include "session/student_index.h"
#include "students/contacts.h"

void Bench_Students(std::vector<BenchCase>& cases) {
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
                         if (MemoryList.size() < 2) RefreshMemoryList();
                         if (!contacts) contacts = LoadedContacts::load(e);
                       }});
}
