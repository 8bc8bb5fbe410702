#pragma once
// What the course list and the directory files show of a course and its sections.
#include <functional>
#include <string>
#include <vector>

#include "session/codes/code_table.h"
#include "session/course_table.h"

namespace scheduling {
struct DirectoryRow {
  int course;
  std::string name;
  int section = 0;  // 0: the course itself

  const NewCoursesStruct& record() const { return allCourses[course]; }
  const CourseSectionRec& sectionRecord() const { return record().Sections[section - 1]; }
};
using DirectoryValue = std::function<std::string(const DirectoryRow&)>;

// All 599 numbers. `name` is CourseName or StoredName.
std::vector<DirectoryRow> directoryOf(CourseOrder, FixedText<15> NewCoursesStruct::*name);
std::vector<DirectoryRow> offeredCourses(std::vector<DirectoryRow>);  // those with a term type
bool isScheduled(const DirectoryRow&);                                // a section with a term and a period
std::vector<DirectoryRow> sectionsOf(const DirectoryRow& course);     // in use, by term and period

namespace values {
std::string number(const DirectoryRow&), name(const DirectoryRow&), weight(const DirectoryRow&);
std::string termFamily(const DirectoryRow&), collegeCredit(const DirectoryRow&), perkinsTest(const DirectoryRow&);
std::string origination(const DirectoryRow&), originationCode(const DirectoryRow&);
std::string term(const DirectoryRow&);  // of the section

template <class Member>
const Member& memberOf(const DirectoryRow& row, Member NewCoursesStruct::*member) {
  return row.record().*member;
}
template <class Member>
const Member& memberOf(const DirectoryRow& row, Member CourseSectionRec::*member) {
  return row.sectionRecord().*member;
}

// These take a member of the course or of the section.
DirectoryValue text(auto member) {
  return [=](const DirectoryRow& row) { return memberOf(row, member).str(); };
}
DirectoryValue figure(auto member) {
  return [=](const DirectoryRow& row) { return std::to_string(memberOf(row, member)); };
}
DirectoryValue flag(auto member, const char* no) {
  return [=](const DirectoryRow& row) { return memberOf(row, member) ? "Y" : no; };
}
DirectoryValue code(auto member, const CodeTable& table, std::string (CodeList::*form)(int) const = &CodeList::text) {
  return [=, &table](const DirectoryRow& row) { return (table().*form)(memberOf(row, member)); };
}
DirectoryValue sequence(std::uint8_t NewCoursesStruct::*);
DirectoryValue ofSection(std::string (*format)(int course, int section));
}  // namespace values
}  // namespace scheduling
