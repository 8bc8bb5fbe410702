#include "reports/xml_lines.h"

#include <gtest/gtest.h>

namespace {
using Values = std::vector<std::string>;

struct Course {
  std::string name;
  Values levels;
};
constexpr XmlLine<Course> lines[] = {{"Course"},
                                     {"Title", [](auto& c) { return Values{c.name}; }},
                                     {"Level", [](auto& c) { return c.levels; }},
                                     {"/Course"}};

TEST(XmlFile, WritesTheStatesForm) {
  XmlFile file("Courses", "Courses.xsd", 2);
  static constexpr XmlLine<Course> opening[] = {{"CourseRecords"}};
  file.write(opening, {});
  file.write(lines, {"Art & \"Design\" <\xe9\n>", {"A", "C"}});
  file.write(lines, {});
  EXPECT_EQ(file.finish(),
            "<Courses xsi:noNamespaceSchemaLocation=\"Courses.xsd\" "
            "xmlns:xsi=\"http://www.w3.org/2001/XMLSchema-instance\">\r<SchemaVersion>2</SchemaVersion>\r\r"
            "<CourseRecords>\r<Course>\r<Title>Art &amp; &quot;Design&quot; &lt;  &gt;</Title>\r<Level>A</Level>\r"
            "<Level>C</Level>\r</Course>\r<Course>\r<Title></Title>\r</Course>\r</CourseRecords>\r</Courses>\r");
}

TEST(XmlFile, KeepsAllLettersWhereTheyAreKnown) {
  XmlFile file;
  static constexpr XmlLine<Course> record[] = {{"Name Type=\"04\""},
                                               {"", [](auto& c) { return Values{c.name}; }},
                                               {"Number Kind=\"1\"", [](auto&) { return Values{"7"}; }}};
  file.write(record, {"Jos\xe9 O'Neil\x01", {}});
  EXPECT_EQ(file.finish(),
            "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\r<Name Type=\"04\">\rJos\xc3\xa9 O&apos;Neil \r"
            "<Number Kind=\"1\">7</Number>\r</Name>\r");
}

TEST(XmlText, KeepsTheCharactersOfItsClass) {
  struct Case {
    const char* text;
    TextClass allowed;
    const char* left;
  };
  for (const Case& c : {Case{"  O'Brien Smith-Roe 3.", TextClass::Name, "O'BrienSmith-Roe"},
                        {"Jr. 3", TextClass::LettersAndDigits, "Jr3"},
                        {"A-12 34", TextClass::Digits, "1234"},
                        {" Art & Caf\xe9 ", TextClass::Printable, "Art & Caf  "},
                        {"   ", TextClass::Printable, "   "}})
    EXPECT_EQ(filtered(c.text, c.allowed), c.left);
}
}  // namespace
