#pragma once
// The graded high school of 2017-18 with its transcript tables: the years 2015-16 and 2016-17 have courses and grades.
#include "grades/report_cards/card_school.h"
#include "grades/transcripts/transcript_courses.h"
#include "grades/transcripts/transcript_lines.h"
#include "sql/tables/Sql_LockTables.h"

class TranscriptSchool : public CardSchool {
 protected:
  // Only in the earlier years; worth 1.0, raised scale. English is worth 1.0 in two terms, Algebra and Art 0.5 each.
  static constexpr std::int16_t Calculus = 601;

  TranscriptSchool() {
    SessionPrivileges.Schedules = 2;
    TestDatabase_Make({&names::Transcript_Students, &names::Transcript_Courses, &names::Transcript_Grades,
                       &names::Transcript_Base, &names::Transcript_Carnegie});
    for (const int building : {0, 5}) {  // the open one last
      RegisterSysInfoTables(building, CurrentSchoolYear);
      TestDatabase_Make({&names::SysInfo_AdminInfo, &names::SysInfo_DaysCycle});
      EXPECT_TRUE(WriteAdminInfo(*CurrentAdminInfo));
    }
    TestDatabase_Make({&names::Lock_Transcript});
    EXPECT_TRUE(SqlSucceeded(SqlCreateTable_LockTables(errors, names::Lock_Transcript)));
    for (const int year : {2016, 2017}) {
      std::vector<TranscriptCourse> courses = {course(year, English, "ENGLISH", 1, 2),
                                               course(year, Algebra, "ALGEBRA", 0.5), course(year, Art, "ART", 0.5),
                                               course(year, Calculus, "CALCULUS", 1)};
      courses.back().GradingScaleType = GradingScale::Raised;
      EXPECT_TRUE(WriteTranscriptCourses(courses));
      EXPECT_TRUE(WriteTranscriptGrades(TranscriptGradesOf(year, CurrentAdminInfo->GradeValues)));
    }
  }

  static TranscriptCourse course(int year, int number, const char* name, double weight, std::uint8_t divisor = 1) {
    TranscriptCourse made = NewTranscriptCourse(number, year);
    made.CourseName = name;
    made.CourseWeight = weight;
    made.Divisor = divisor;
    return made;
  }
  // For a student who is in grade 11 now.
  static TranscriptLine line(std::int16_t year, TermType term, std::int16_t course, std::int16_t grade) {
    return {1001, course, year, term, grade, true, true, false, static_cast<std::int16_t>(year - 2007)};
  }
  static TranscriptLine transferred(TranscriptLine line) {
    line.IsTransferGrade = true;
    return line;
  }

  void record(int recordNumber, std::vector<TranscriptLine> lines, TranscriptBase base = {}) {
    base.StuRefNum = 1000 + recordNumber;
    for (TranscriptLine& each : lines) each.StuRefNum = base.StuRefNum;
    EXPECT_TRUE(WriteTranscriptLines(base.StuRefNum, lines) && WriteTranscriptBase(base));
  }
  // Each failure must be reported, once. SET statements are not made to fail.
  void failEachStatement(const std::function<bool()>& operation, const std::function<void()>& check) {
    const auto told = [&] {
      sqlFault = [this, fault = sqlFault](std::string_view text) {
        const bool fails = !text.starts_with("SET") && fault(text);
        if (fails) ui.answer("");
        return fails;
      };
      return operation();
    };
    SqlFault_EachStatement(told, [&](int) { check(); });
  }
  static void linkTranscripts() {
    CurrentAdminInfo->IsEnableTransCumLink = true;
    EXPECT_TRUE(WriteAdminInfo(*CurrentAdminInfo));
  }
  std::string carriedIn(int recordNumber) {
    const StuSchedGradesRec schedule = stored(recordNumber);
    return Fmt("%.3f %.3f %.3f", schedule.earned, schedule.attempted, schedule.gradePoints);
  }
  static StudentTranscript transcriptOf(int recordNumber) {
    return loadStudentTranscript(TranscriptTables::load().value(), 1000 + recordNumber).value();
  }
};
