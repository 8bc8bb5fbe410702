#include "office/reports/exceptions_report.h"

#include <gmock/gmock.h>

#include "office/student_data/edited_student_fixture.h"
#include "platform/files.h"
#include "support/ui_script.h"

namespace {
using ExceptionsReport = EditedStudentFixture;

TEST_F(ExceptionsReport, HasARowForEachExceptionInBothFiles) {
  StateSelector = Minnesota;
  for (int n = 1; n <= 3; ++n) {
    StudentSummaryRecord student = MemoryList[static_cast<std::size_t>(n)];
    student.LastName = n == 1 ? "Smith & <Son>" : "Aho";
    student.FirstName = "Al";
    student.IsMember = student.IsRanked = n != 1;
    student.IsLeftOutOfStateReports = n == 2;
    ASSERT_TRUE(WriteStudentRecord_Summary(n, student));
  }
  const fs::path file = fs::path(testing::TempDir()) / "Exceptions";
  std::string bytes;
  UiScript ui;
  ui.click(OK).system("print", "text").system("file", file.string()).click(OK);
  ExceptionsCommand();
  File_ReadAll(file, bytes);
  EXPECT_EQ(bytes,
            "Stu ID#\tName\tGrade\tException\r102\tAho, Al\t5\tNot included in MARSS\r"
            "101\tSmith & <Son>, Al\t5\tInactive\r101\tSmith & <Son>, Al\t5\tNot to be ranked\r");

  ui.click(2401).click(OK).system("print", "html").system("file", file.string()).click(OK);
  ExceptionsCommand();
  File_ReadAll(file, bytes);
  EXPECT_THAT(bytes, testing::HasSubstr(R"(<td width="23%"><div align="Left">Smith &amp; &lt;Son&gt;, Al</div></td>)"));
  EXPECT_THAT(bytes, testing::EndsWith("Inactive</div></td>\r</tr></table>"));

  ui.click(2405).click(OK).answer("No students with the selected exceptions.");
  ExceptionsCommand();
}
}  // namespace
