#include "reports/file_layout.h"

#include <gtest/gtest.h>

#include "support/ui_script.h"

namespace {
using enum Pad;
using namespace std::string_literals;

struct Person {
  std::string name;
  std::int64_t salary = 0;
  char gender = 0;
};
constexpr FileField<Person> fields[] = {{1, 2, Left, [](auto&) { return "LA"s; }},
                                        {3, 6, Zeros, [](auto& p) { return num(p.salary); }, "base salary"},
                                        {9, 5, Left, [](auto& p) { return p.name; }},
                                        {14, 1, Left, [](auto& p) { return letter(p.gender, '\0'); }},
                                        {17, 4, Right, [](auto& p) { return p.name; }}};
constexpr FileLayout<Person> fixedFile{21, fields};
static_assert(sound(fixedFile));
static_assert(!sound(FileLayout<Person>{19, fields}) && !sound(FileLayout<Person>{16, fields}, Join::Tab));

constexpr FileField<Person> columns[] = {{1, 4, Cut, [](auto& p) { return p.name; }},
                                         {2, 0, Quote, [](auto& p) { return p.name; }},
                                         {4, 4, Zeros, [](auto& p) { return num(p.salary); }}};
constexpr FileLayout<Person> columnFile{5, columns};
static_assert(sound(columnFile, Join::Comma) && !sound(columnFile));

TEST(FileLayout, KeepsEveryFieldOfAFixedLineInPlace) {
  struct Case {
    Person person;
    std::string line;
  };
  for (const Case& c : {Case{{"ANN", 42, 'F'}, "LA000042ANN  F   ANN "s},
                        {{"", -1}, "LA-00001     \0       "s},
                        {{"CHRISTOPHER", 1234567, 'M'}, "LA000000CHRISM  CHRI "s},
                        {{"A\tB\r\n", 999999, 'M'}, "LA999999A B  M  A B  "s}}) {
    FileWriter writer(Join::Fixed);
    writer.add(fixedFile, c.person, c.person.name);
    EXPECT_EQ(writer.text(), c.line + "\r\n");
    EXPECT_EQ(writer.misfits, c.person.salary > 999999 ? std::vector{"CHRISTOPHER, base salary: 1234567"s}
                                                       : std::vector<std::string>{});
  }
}

TEST(FileLayout, KeepsEveryColumnInPlace) {
  struct Case {
    Join join;
    std::string line;
  };
  for (const Case& c : {Case{Join::Tab, "O \"N\t\"O \"\"N\"\", Bo\"\t\t12345\t\r"},
                        {Join::TabAfterEach, "O \"N\t\"O \"\"N\"\", Bo\"\t\t12345\t\t\r"},
                        {Join::Comma, "O \"N,\"O \"\"N\"\", Bo\",,12345,\r"},
                        {Join::Quoted, "\"O \"\"N\",\"O \"\"N\"\", Bo\",\"\",\"12345\",\"\"\r"}}) {
    FileWriter writer(c.join, "\r");
    writer.add(columnFile, {"O\t\"N\", Bo", 12345});
    EXPECT_EQ(writer.text(), c.line);
    writer.add({"a,b", "c\rd"});
    EXPECT_EQ(writer.lines(), 2);
    EXPECT_EQ(writer.text().substr(c.line.size()), c.join == Join::Tab            ? "a,b\tc d\r"
                                                   : c.join == Join::TabAfterEach ? "a,b\tc d\t\r"
                                                   : c.join == Join::Comma        ? "a b,c d\r"
                                                                                  : "\"a,b\",\"c d\"\r");
  }
}

TEST(FileLayout, SaysWhatWasNotWritten) {
  const fs::path file = fs::path(getenv("QEL_TEST_FOLDER")) / "layout.txt";
  FileWriter writer(Join::Fixed);
  writer.add(fixedFile, {"ANN", 1234567}, "SMITH, ANN");
  UiScript ui;
  ui.answer("SMITH, ANN, base salary: 1234567");
  EXPECT_TRUE(writer.save(file));
  std::string bytes;
  EXPECT_EQ(File_ReadAll(file, bytes), noErr);
  EXPECT_EQ(bytes, writer.text());
  ui.answer("Error writing file.");
  EXPECT_FALSE(writer.save(file / "no folder"));
}

TEST(FileLayout, WritesTheTableThatAReportShows) {
  const fs::path file = fs::path(getenv("QEL_TEST_FOLDER")) / "table.txt";
  const std::vector<ListColumn<Person>> table = {{"Name", 20, Align::Left, [](auto& p) { return p.name; }},
                                                 {"Salary", 9, Align::Right, [](auto& p) { return num(p.salary); }}};
  UiScript ui;
  ui.system("file", file.string()).system("file", "");
  EXPECT_TRUE(WriteTextFile(table, {{"Smith\tAnn", 5}, {"O'Neil", 7}}, "Salaries"));
  std::string bytes;
  EXPECT_EQ(File_ReadAll(file, bytes), noErr);
  EXPECT_EQ(bytes, "Name\tSalary\rSmith Ann\t5\rO'Neil\t7\r");
  EXPECT_FALSE(WriteTextFile(table, {}));
}
}  // namespace
