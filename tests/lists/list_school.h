#pragma once
// A high school in the database, without students, for a user who may read everything.
#include <gmock/gmock.h>

#include "lists/output/list_output.h"
#include "support/district.h"
#include "support/ui_script.h"

class ListSchool : public testing::Test {
 protected:
  using Texts = std::vector<std::string>;
  void SetUp() override;
  void TearDown() override;

  // Returns the student's StuRefNum. `more`: what differs from an active student in grade 9.
  std::uint32_t add(const char* lastName, const std::function<void(StudentsRow&)>& more = {});
  struct Link {
    int type;
    const char *relation, *lastName, *city = "";  // no name: the contact is gone
  };
  void link(std::uint32_t student, const std::vector<Link>&, StudentContactRef = {});
  void addCourses();  // 12 ALGEBRA with sections 1 and 2, 30 ART with section 1; all semesters. Grade n is worth n - 2
  void schedule(std::uint32_t student, const std::vector<ListSection>&, std::uint8_t grade = 0);
  void useTests(const std::vector<const char*>& codes);

  static ListDefinition listOf(std::vector<int> fields, const std::vector<ListCriterion>& criteria = {});
  Texts linesOf(const ListDefinition&);  // of its text file, the headings first, with "|" for the tabs
  Texts rowsOf(const ListDefinition&);   // without the headings
  std::vector<Texts> pagesOf(const ListDefinition&);

  static Seconds1904 date(const char* text) { return CriterionDate(text).value(); }
  void written(Rc rc) { ASSERT_TRUE(SqlSucceeded(rc)) << errors.message; }

  TestDistrict district;
  SqlErrorList errors;

 private:
  int students_ = 0;
  std::uint32_t contacts_ = 0;
};
