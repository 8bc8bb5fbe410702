#include "grades/transcripts/catalogues/course_list.h"
#include "grades/transcripts/catalogues/courses_window.h"
#include "grades/transcripts/catalogues/grades_window.h"
#include "grades/transcripts/editing/edit_transcripts_window.h"
#include "grades/transcripts/editing/line_editing.h"
#include "platform/dialogs.h"
#include "platform/edit_list.h"
#include "session/codes/state_course_codes.h"
#include "session/right_names.h"
#include "sql/locks.h"
#include "transcript_school.h"

using namespace testing;

namespace {
constexpr ItemId list = 2601, cellEditor = CellEditorOf(list);

class EditTranscripts : public TranscriptSchool {
 protected:
  static constexpr ItemId deleteButton = 1061, printButton = 1062, saveButton = 1063, readOnly = 2703;
  enum { Year, TermColumn, Number, Course, Grade, Earned = 6, Transfer = 10, ForGpa, ForCredit };
  enum { BaseRow, TopNewRow, FirstLine = 4, SecondLine, NewRow, YearTotals };

  EditTranscripts() {
    enroll("Adams", 11, schedule({graded(Art, A)}));
    enroll("Berg", 11, {});
    lines[0].InstitutionProviding = "06230000";
    record(1, lines);
  }
  void expectRow(std::size_t row, const char* text) {
    ui.check([=, this] { EXPECT_THAT(ui.rows(list).at(row), HasSubstr(text)); });
  }

  std::vector<TranscriptLine> lines{line(2017, Term::Sem1, English, A), line(2017, Term::Sem1, Algebra, C)};
};

TEST_F(EditTranscripts, WhatMayBeTyped) {
  ASSERT_TRUE(WriteTranscriptCourses(
      {{course(2016, 7, "ART", 1), course(2031, 260, "ART", 1), course(1998, 260, "X", 1), course(2017, 30, "", 1)}}));
  const TranscriptTables tables = TranscriptTables::load().value();
  const struct {
    const char* typed;
    std::string becomes;  // year, grade level, course, grade
  } years[] = {{"15-16", "2016 9 3 10"},
               {"15", "2016 9 3 10"},
               {"30-31", ""},  // has no such grade
               {"97-98", ""},  // has no such course
               {"2015", ""},
               {"15-13", ""},
               {"5", ""},
               {"65-66", ""},
               {"ab", ""}};
  for (const auto& [typed, becomes] : years) {
    TranscriptLine art = line(2017, Term::Sem1, Art, B);
    const TranscriptLine before = art;
    if (transcripts::typeYear(tables, art, typed, 11).empty())
      EXPECT_EQ(Fmt("%d %d %d %d", art.Year, art.GradeLevel, art.CourseNum, art.GradeNumber), becomes);
    else
      EXPECT_TRUE(becomes.empty() && art == before) << typed;
  }
  TranscriptLine old = line(1998, Term::Sem1, 0, 0), recent = line(2017, Term::Sem1, 0, 0);
  EXPECT_NE(transcripts::typeCourse(tables, old, "260"), "");
  EXPECT_NE(transcripts::typeCourse(tables, recent, "30"), "");  // no course: it has no name
  EXPECT_NE(transcripts::typeGrade(tables, recent, "A"), "");
  EXPECT_EQ(transcripts::typeCourse(tables, recent, "601") + transcripts::typeGrade(tables, recent, "b+"), "");
  EXPECT_THAT(transcripts::typeCourse(tables, recent, ""), HasSubstr("the line's grade \"B+\""));
  EXPECT_EQ(recent, line(2017, Term::Sem1, Calculus, BPlus));
}

TEST_F(EditTranscripts, ALineIsAddedFromTheKeyboardAndTheTotalsFollow) {
  linkTranscripts();
  ui.cell(list, {NewRow, Year}).key("Tab").type("s3").key("Tab").answer("The terms are");
  ui.type("s2").key("Tab").type("ca");
  ui.check([&] { EXPECT_EQ(ui.text(cellEditor), "CALCULUS"); }).key("Backspace");
  ui.check([&] { EXPECT_EQ(ui.text(cellEditor), "CA"); }).type("l").key("Tab").type("B").key("Tab").type("AB");
  ui.key("Tab", 4).key("Tab");  // past the check boxes into one more line, which stays empty
  expectRow(YearTotals + 2, "2.000 | 2.000 | 7.000 | 3.500");
  ui.cell(list, {BaseRow, Year}).type("2").key("Tab").type("10012").key("Tab").answer("\"10012\" can't");
  ui.type("0").key("Tab").key("Tab").type("From Ely");
  ui.click(saveButton).check([&] { EXPECT_FALSE(ui.enabled(saveButton)); }).click(OK);
  OpenEditTranscripts();
  lines.push_back(line(2017, Term::Sem2, Calculus, B));
  lines.back().Comment = "AB";
  EXPECT_EQ(transcriptOf(1), (StudentTranscript{{1001, 2, 0, 0, "From Ely"}, lines}));
  EXPECT_EQ(carriedIn(1), "4.000 2.000 7.000");
  EXPECT_EQ(stored(1).slots[0], graded(Art, A));
}

TEST_F(EditTranscripts, ALineBeginsWhereverItIsTypedAndWithReturn) {
  ui.cell(list, {SecondLine, TermColumn}).key("Esc").stream("Down S1 Tab calculus Tab b Return", UiScript::OneByOne);
  ui.stream("16-17 Tab S2 Tab art Tab b Return", UiScript::OneByOne);  // into the next line, not an earlier year's
  ui.cell(list, {SecondLine, Year}).key("Esc").key("Home").key("Down").stream("Return 15-16", UiScript::OneByOne);
  ui.stream("Tab S2 Tab art Tab a Tab Alt+S", UiScript::OneByOne).click(OK);
  OpenEditTranscripts();
  EXPECT_THAT(transcriptOf(1).lines,
              UnorderedElementsAre(lines[0], lines[1], line(2017, Term::Sem1, Calculus, B),
                                   line(2017, Term::Sem2, Art, B), line(2016, Term::Sem2, Art, A)));
}

TEST_F(EditTranscripts, LinesStayUnderTheMouseAfterOneWasAddedAboveThem) {
  ASSERT_TRUE(WriteTranscriptCourses({{course(2018, Art, "ART", 1)}}));  // a new line may start in this year
  ui.cell(list, {TopNewRow, Year}).stream("15-16 Tab S1 Tab art Tab b", UiScript::OneByOne);
  ui.cell(list, {FirstLine + 1, Grade}).type("C").cell(list, {SecondLine + 1, Grade}).type("B").click(saveButton);
  ui.click(OK);
  OpenEditTranscripts();
  lines[0].GradeNumber = C;
  lines[1].GradeNumber = B;
  EXPECT_THAT(transcriptOf(1).lines, UnorderedElementsAre(lines[0], lines[1], line(2016, Term::Sem1, Art, B)));
}

TEST_F(EditTranscripts, LinesStayUnderTheMouseAfterOneWasLeftEmptyAboveThem) {
  ASSERT_TRUE(WriteTranscriptCourses({{course(2018, Art, "ART", 1)}}));  // a new line may start in this year
  ui.cell(list, {TopNewRow, Year}).stream("16-17 Tab S2 Tab art Tab b Return", UiScript::OneByOne);
  ui.cell(list, {FirstLine + 1, ForGpa}).cell(list, {FirstLine + 1, ForCredit}).click(saveButton).click(OK);
  OpenEditTranscripts();
  lines[0].IsStudentInGPA = lines[0].IsStudentInGCR = false;
  EXPECT_THAT(transcriptOf(1).lines, UnorderedElementsAre(lines[0], lines[1], line(2017, Term::Sem2, Art, B)));
}

TEST_F(EditTranscripts, ACourseIsTypedAtItsNumberToo) {
  ui.cell(list, {SecondLine, Number}).type(std::to_string(Art)).key("Tab").type("B");
  ui.cell(list, {NewRow, Number}).type(std::to_string(Calculus)).cell(list, {NewRow, TermColumn}).type("S1");
  ui.cell(list, {NewRow, Grade}).type("A").click(saveButton).click(OK);
  OpenEditTranscripts();
  EXPECT_THAT(transcriptOf(1).lines,
              UnorderedElementsAre(lines[0], line(2017, Term::Sem1, Art, B), line(2017, Term::Sem1, Calculus, A)));
}

TEST_F(EditTranscripts, ANewLineHasTheMarksOfThoseAddedBesideItNotOfAnotherCourseOrStudent) {
  ui.cell(list, {FirstLine, ForGpa})
      .cell(list, {NewRow, TermColumn})
      .stream("S1 Tab calculus Tab b", UiScript::OneByOne);
  ui.cell(list, {NewRow, Transfer}).cell(list, {NewRow + 1, TermColumn}).stream("S2 Tab art Tab a", UiScript::OneByOne);
  ui.click(saveButton).key("PgDown").cell(list, {TopNewRow, TermColumn});
  ui.stream("S1 Tab art Tab a", UiScript::OneByOne).click(saveButton).click(OK);
  OpenEditTranscripts();
  lines[0].IsStudentInGPA = false;
  EXPECT_THAT(transcriptOf(1).lines,
              UnorderedElementsAre(lines[0], lines[1], transferred(line(2017, Term::Sem1, Calculus, B)),
                                   transferred(line(2017, Term::Sem2, Art, A))));
  TranscriptLine others = line(2017, Term::Sem1, Art, A);
  others.StuRefNum = 1002;
  EXPECT_THAT(transcriptOf(2).lines, ElementsAre(others));
}

TEST_F(EditTranscripts, ACommentStandsAloneAndAMistypedYearCostsNoGrade) {
  ui.cell(list, {BaseRow, Year}).cell(list, {BaseRow + 1, Course}).type("Transferred from Ely");
  ui.cell(list, {FirstLine + 1, Year}).type("13").click(saveButton).answer("delete the course and its grade");
  ui.type("16-17").click(saveButton).click(printButton).click(OK).answer("have different courses or grades");
  print().click(OK);
  OpenEditTranscripts();
  EXPECT_EQ(transcriptOf(1), (StudentTranscript{{1001, 0, 0, 0, "Transferred from Ely"}, lines}));
  EXPECT_THAT(page(0), Contains("Comment: | Transferred from Ely"));
}

TEST_F(EditTranscripts, AnEmptyLineIsNoChangeAndOthersAreAskedAbout) {
  ui.cell(list, {NewRow, Year}).key("Down").key("Down").cell(list, {TopNewRow, Year}).key("PgDown").key("PgUp");
  ui.cell(list, {FirstLine, ForCredit});
  expectRow(YearTotals, "0.500 | 1.000");
  ui.key("Alt+F").key("PgDown").answer("Save changes?", "No").key("PgUp");
  ui.cell(list, {SecondLine, Grade}).click(deleteButton).answer("from this transcript?", "Yes");
  ui.click(OK).answer("Save changes?", "Yes");
  OpenEditTranscripts();
  EXPECT_THAT(transcriptOf(1).lines, ElementsAre(lines[0]));
  EXPECT_THAT(transcriptOf(2).lines, IsEmpty());
}

TEST_F(EditTranscripts, ASaveIsWholeOrNotAtAllAndAFailureKeepsTheWindow) {
  const StudentTranscript before = transcriptOf(1), after{{1001, 1}, {lines[0], line(2016, Term::Sem1, Art, B)}};
  failEachStatement([&] { return transcripts::SaveTranscript(after); }, [&] { EXPECT_EQ(transcriptOf(1), before); });
  record(1, lines);
  sqlFault = [](std::string_view text) { return text.starts_with("INSERT"); };
  ui.cell(list, {FirstLine, Grade}).type("B").click(OK).answer("Save changes?", "Yes").answer("");
  ui.check([] { sqlFault = {}; }).click(OK).answer("Save changes?", "Yes");
  OpenEditTranscripts();
  EXPECT_EQ(transcriptOf(1).lines[0].GradeNumber, B);
}

TEST_F(EditTranscripts, WhoMayOnlyReadReadsAndPrints) {
  SessionPrivileges = Rights_AllAt(RightLevel::ReadOnly);
  ui.cell(list, {1, ForCredit}).check([&] {
    EXPECT_TRUE(ui.visible(readOnly));
    EXPECT_FALSE(ui.enabled(deleteButton) || ui.enabled(saveButton));
  });
  ui.click(printButton).click(OK).answer("have different courses or grades");
  print().click(OK);
  OpenEditTranscripts();
  EXPECT_THAT(page(0), Contains("16-17 | S1 | ALGEBRA | C | 0.500"));
}

TEST_F(EditTranscripts, OthersWorkMeanwhileAndWhatTheyHaveChangedIsAskedAbout) {
  const auto isSaved = [&](int grade, const char* comment) {
    EXPECT_EQ(transcriptOf(1).lines[0].GradeNumber, grade);
    EXPECT_EQ(transcriptOf(1).lines[1].Comment.str(), comment);
  };
  std::optional<TableLock> saving(names::Lock_Transcript);  // while this window opens
  ui.check([&] { saving.reset(); });
  ui.cell(list, {FirstLine, Grade}).type("C").click(saveButton).cell(list, {FirstLine, Grade}).type("B").check([&] {
    const TableLock otherDesk(names::Lock_Transcript);
    EXPECT_TRUE(otherDesk.held());
    SqlErrorList e;
    SqlDefaultConnection.run(e, "UPDATE " + SqlName(names::Transcript_Students.text()) + " SET Comment='ZZ'");
  });
  ui.click(saveButton).answer("Someone else has changed this student's transcript", "No").check([&] {
    isSaved(C, "ZZ");
    EXPECT_FALSE(ui.enabled(saveButton));
  });

  int questions = 0;
  ui.cell(list, {FirstLine, Grade}).type("A").check([&] {
    saving.emplace(names::Lock_Transcript);
    sqlFault = [&](std::string_view text) {
      if (text.find("INTERVAL") != text.npos && ++questions == 3) saving.reset();
      return false;
    };
  });
  ui.click(saveButton).check([] { sqlFault = {}; }).click(OK);
  OpenEditTranscripts();
  isSaved(A, "ZZ");  // others' changes elsewhere in the transcript stay
  EXPECT_EQ(questions, 3);
}

TEST_F(EditTranscripts, WhatTwoDesksTypeIntoATranscriptIsJoined) {
  const TranscriptLine &english = lines[0], &algebra = lines[1], art = line(2017, Term::Sem1, Art, B);
  const auto other = [](TranscriptLine of, int grade) {
    of.GradeNumber = static_cast<std::int16_t>(grade);
    return of;
  };
  using Lines = std::vector<TranscriptLine>;
  TranscriptLine inSpring = english, lastYear = english;
  inSpring.TermNumber = Term::Sem2;
  lastYear.Year = 2016;
  lastYear.GradeLevel = 9;
  const struct {
    const char* what;
    Lines latest, typed, joined;
    bool isAsked = false;
  } cases[] = {
      {"two lines", {english, other(algebra, A)}, {other(english, B), algebra}, {other(english, B), other(algebra, A)}},
      {"one new and one deleted", {english, algebra, art}, {algebra}, {algebra, art}},
      {"the same", {other(english, B), algebra}, {other(english, B), algebra}, {other(english, B), algebra}},
      {"one line", {other(english, C), algebra}, {other(english, B), algebra}, {other(english, B), algebra}, true},
      {"changed and deleted", {other(english, C), algebra}, {algebra}, {algebra}, true},
      {"deleted and changed", {algebra}, {other(english, B), algebra}, {other(english, B), algebra}, true},
      {"the same new one",
       {english, algebra, art},
       {english, algebra, other(art, A)},
       {english, algebra, other(art, A)},
       true},
      {"one that each has moved counts once", {inSpring, algebra}, {lastYear, algebra}, {lastYear, algebra}, true},
  };
  for (const auto& each : cases) {
    Overlap both;
    EXPECT_EQ(transcripts::JoinedWith({{}, each.latest}, {{}, lines}, {{}, each.typed}, both).lines, each.joined)
        << each.what;
    EXPECT_EQ(both.found, each.isAsked) << each.what;
  }
  ui.cell(list, {FirstLine, Grade}).type("C").check([&] {
    run("UPDATE " + SqlName(names::Transcript_Students) + " SET Comment='ZZ' WHERE CourseNum=2");
  });
  ui.click(saveButton).click(OK);
  OpenEditTranscripts();
  EXPECT_EQ(transcriptOf(1).lines[0].GradeNumber, C);
  EXPECT_EQ(transcriptOf(1).lines[1].Comment.str(), "ZZ");
}

TEST_F(EditTranscripts, OtherDesksChangeCoursesAndGradesMeanwhile) {
  linkTranscripts();
  Connection otherDesk;
  TestDatabase_Open(otherDesk);
  const auto onOtherDesk = [&](const TableName& table, const std::string& change) {
    const std::string text = "UPDATE " + SqlName(table.text()) + " SET " + change;
    return [&otherDesk, text] {
      SqlErrorList e;
      EXPECT_EQ(otherDesk.run(e, text), 0) << e.message;
    };
  };
  const std::string a = " WHERE GradeNumber=" + std::to_string(A);
  ui.check(onOtherDesk(names::Transcript_Students, "Comment='ZZ'")).click(printButton).click(Cancel).check([&] {
    EXPECT_THAT(ui.rows(list).at(FirstLine), HasSubstr("ZZ"));
    for (TranscriptLine& line : lines) line.Comment = "ZZ";
  });
  ui.check(onOtherDesk(names::Transcript_Courses, "CourseName='BAND' WHERE CourseNum=" + std::to_string(Art)));
  ui.cell(list, {SecondLine, Course}).type("BAND").cell(list, {SecondLine, Grade}).type("A");
  ui.check(onOtherDesk(names::Transcript_Grades, "GradeName='X'" + a));
  ui.click(saveButton).answer("16-17 BAND A is now 16-17 BAND X").check([&] {
    EXPECT_EQ(transcriptOf(1).lines, lines);
    EXPECT_THAT(ui.rows(list).at(SecondLine), HasSubstr("BAND | X"));
  });
  ui.check(onOtherDesk(names::Transcript_Grades, "GradeValue=2" + a)).click(saveButton).click(OK);
  OpenEditTranscripts();
  EXPECT_EQ(transcriptOf(1).lines.at(1).GradeNumber, A);
  EXPECT_EQ(carriedIn(1), "1.000 1.000 2.000");
}

TEST_F(EditTranscripts, AScheduleThatIsOpenElsewhereHoldsUpNobodyElse) {
  linkTranscripts();
  Connection otherDesk;
  TestDatabase_Open(otherDesk);
  SqlErrorList e;
  ASSERT_EQ(otherDesk.run(e, "START TRANSACTION"), 0);
  ASSERT_EQ(otherDesk.run(e, "UPDATE " + SqlName(names::ScheduleGrades.text()) + " SET StuRefNum=StuRefNum"), 0);
  int locked = -1;
  sqlFault = [&](std::string_view) {
    if (Dlg_Depth() == 2 && locked < 0) {
      locked = 2;  // the query below calls this again
      otherDesk.rows(e, "SELECT IsLocked FROM " + SqlName(names::Lock_Transcript.text()), {},
                     [&](std::span<const ::Value> row) { locked = static_cast<int>(row[0].i); });
    }
    return false;
  };
  ui.cell(list, {FirstLine, Grade}).type("C").click(saveButton).whilePolling(Cancel, 2);
  ui.answer("use 'Bring 17-18 Up To Date'").click(OK);
  OpenEditTranscripts();
  sqlFault = {};
  EXPECT_EQ(locked, 0);
  EXPECT_EQ(transcriptOf(1).lines[0].GradeNumber, C);
}

class Catalogues : public TranscriptSchool {
 protected:
  static constexpr ItemId find = 1112, name = 1101, credit = 1105, number = 2713, saveButton = 1061;
  UiScript& chooseYear(const char* year) { return ui.pick(2701, year).click(OK); }
  static TranscriptCourse storedCourse(int year, int n) { return *TranscriptTables::load()->course(year, n); }
};

TEST_F(Catalogues, GradesOfAnEarlierYearAreSavedAndThoseOfTheOpenOneAreNot) {
  enroll("Adams", 11, {});
  record(1, {line(2017, Term::Sem1, Art, F)});
  linkTranscripts();
  chooseYear("2016-2017").cell(list, {F - 1, 2}).type("1.5").click(OK).answer("Save changes?", "Yes");
  EditTranscriptGradesCommand();
  EXPECT_EQ(carriedIn(1), "0.000 0.500 0.750");

  chooseYear("2001-2002").cell(list, {1, 1}).type("A").click(saveButton).cell(list, {2, 1}).type("B");
  ui.click(saveButton).click(OK);
  EditTranscriptGradesCommand();
  std::vector<TranscriptGrade> grades;
  SqlFetchByYear_Transcript_Grades(errors, 2002, grades);
  EXPECT_EQ(grades.size(), 297U);

  ASSERT_TRUE(WriteTranscriptGrades(TranscriptGradesOf(2018, CurrentAdminInfo->GradeValues)));
  chooseYear("2017-2018").check([&] { EXPECT_TRUE(ui.visible(2702)); }).click(OK);
  EditTranscriptGradesCommand();
}

TEST_F(Catalogues, ACourseOfItsOwnIsEditedWholeAndOneOfTheCourseTableIsNot) {
  StateSelector = Iowa;
  StateDistrictNumberText = "0623";
  Preferences.CourseSort = 1;
  chooseYear("2016-2017").type(find, "eng").key("Return").check([&] {
    EXPECT_EQ(ui.text(number), "1");
    EXPECT_FALSE(ui.visible(name) || ui.enabled(1115) || ui.visible(1111));
  });
  ui.type(find, "600").key("Return").answer("600").type(find, "700").key("Return");
  ui.type(name, "BAND").type(credit, "1.5").pick(2703, 3).type(1115, "01001G10011").pick(2710, 13);
  ui.check([] { sqlFault = [](std::string_view text) { return text.starts_with("INSERT"); }; });
  ui.key("Alt+F").key("PgUp").answer("Save changes?", "Yes").answer("").check([] { sqlFault = {}; });
  ui.type(credit, "2").click(saveButton).type(credit, "1.5").click(saveButton);
  ui.key("PgDown").check([&] { EXPECT_EQ(ui.text(name), "CALCULUS"); }).click(OK);
  EditTranscriptCoursesCommand();
  const TranscriptCourse band = storedCourse(2017, 700);
  EXPECT_EQ(Fmt("%s %.1f %s %d %d", band.CourseName.c_str(), courseCredit(band), FormatStateCourseId(band).c_str(),
                band.CourseSite, GetInstitutionNumber(band)),
            "BAND 0.5 01001G10011 51 623");

  chooseYear("2017-2018").answer("No 17-18 Transcript Courses exist yet.  Please use 'Bring 17-18 Up To Date'.");
  EditTranscriptCoursesCommand();
}

TEST_F(Catalogues, ACourseIsShownAsAnotherDeskHasLeftIt) {
  chooseYear("2016-2017").type(find, "700").key("Return").type(name, "BAND").check([&] {
    TranscriptCourse band = course(2017, 700, "CHOIR", 1);
    EXPECT_TRUE(WriteTranscriptCourses({&band, 1}));
  });
  ui.click(saveButton).answer("Someone else has changed this course", "No");
  ui.check([&] { EXPECT_EQ(ui.text(name), "CHOIR"); }).click(OK);
  EditTranscriptCoursesCommand();
}

TEST_F(Catalogues, EarlyCodesStandAsNumbersAndByName) {
  chooseYear("2008-2009").type(find, "12").key("Return").type(1102, "40").key("Tab").answer("from 0 to 29");
  ui.type(1102, "29").type(1104, "3").check([&] { EXPECT_EQ(ui.text(2705), "Vocational Home Economics"); });
  ui.pick(2705, 1).pick(2706, "Forestry").check([&] { EXPECT_EQ(ui.text(1103), "14"); });
  ui.click(OK).answer("Save changes?", "Yes");
  EditTranscriptCoursesCommand();
  const TranscriptCourse coded = storedCourse(2009, 12);
  EXPECT_EQ(Fmt("%d %d %d", coded.CourseArea, coded.CourseTitle, coded.NcesCourseLevel), "1 14 3");

  StateSelector = Iowa;
  chooseYear("2009-2010").check([&] { EXPECT_TRUE(ui.visible(1115)); }).click(OK);
  EditTranscriptCoursesCommand();
}

TEST_F(Catalogues, ThePrintedListHasTheCoursesByNumberOrName) {
  chooseYear("2016-2017");
  print();
  PrintTranscriptCoursesCommand();
  EXPECT_EQ(ui.printed.size(), 1u);
  EXPECT_THAT(page(0), Contains("1 | ENGLISH | 0.500"));
  Preferences.CourseSort = 1;
  ui.printed.clear();
  ui.click(OK);
  print();
  PrintTranscriptCoursesCommand();
  EXPECT_THAT(page(0), IsSupersetOf({"Transcript Courses for 2016-2017 - Number and Name", "2 | ALGEBRA | 0.500"}));
  EXPECT_EQ(page(0).back(), "1 | ENGLISH | 0.500");
}
}  // namespace
