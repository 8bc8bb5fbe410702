#pragma once
// The graded school with what its report cards need: a calendar, attendance, families and the default formatting.
#include "grades/graded_school.h"
#include "grades/report_cards/format_options.h"
#include "sql/tables/Sql_Attendance.h"
#include "sql/tables/Sql_Contacts.h"
#include "sql/tables/Sql_LockTables.h"
#include "support/fixed_clock.h"

class CardSchool : public GradedSchool {
 protected:
  CardSchool() {
    TestDatabase_Make(
        {&names::Attendance, &names::AttCodes, &names::AttLastLocation, &names::DayNames, &names::Contacts,
         &names::StuContactRef, &names::StuContactRefOther, &names::EndingDays, &names::Standards_Basic,
         &names::ReportCardMessagesForAGrade, &names::ReportCardMessagesForEveryone, &names::Lock_ReportCardMessages,
         &names::SysInfo_ReportCardFormattingOptions, &names::SysInfo_ReportCardFormattingOptionsHeaderSeries});
    for (TableName* table : AllTableNames())
      if (std::string_view(table->base()).starts_with("SysInfo_SpecialAtt")) TestDatabase_Make({table});
    EXPECT_TRUE(SqlSucceeded(SqlCreateTable_LockTables(errors, names::Lock_ReportCardMessages)));
    EXPECT_TRUE(SqlSucceeded(SqlWriteAll_EndingDays(errors, endingDays)));
    EXPECT_TRUE(SaveRCFormatOptions(DefaultRCFormatOptions()));
    DistrictNameText = "Pine Lake";
    StateSelector = Minnesota;
    Preferences = {.MarkingSystem = 2};
  }

  static void format(const std::function<void(RCFormatOptions&)>& change) {
    RCFormatOptions options = CurrentRCFormatOptions();
    change(options);
    EXPECT_TRUE(SaveRCFormatOptions(options));
  }

  void giveParents(int recordNumber, const std::vector<const char*>& firstNames) {
    StudentContactRef links{.StuRefNum = StuRefNumOf(recordNumber)};
    std::vector<ContactRecord> parents;
    for (const char* name : firstNames) {
      const auto number = static_cast<std::uint32_t>(10 * recordNumber + std::ssize(parents));
      links.Slots[parents.size()] = {number, true, true, true, 1};
      parents.push_back({number, "", name, "Vang", "1 Elm St", "Ely", "MN", "55731"});
    }
    EXPECT_TRUE(SqlSucceeded(SqlInsert_Contacts(errors, parents)));
    EXPECT_TRUE(SqlSucceeded(SqlSave_StudentContactRef(errors, links)));
  }

  const EndingDayNumbers endingDays{30, 45, 60, 90, 120, 135, 150, 180};
  const FixedClock clock{{.year = 2018, .month = 1, .day = 22, .hour = 9}};
};
