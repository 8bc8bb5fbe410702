#include <fstream>
#include <random>

#include "attendance/daily/enter_attendance_window.h"
#include "attendance/periods/edit/period_windows.h"
#include "attendance/periods/period_school.h"
#include "attendance/periods/posting/classroom_attendance.h"
#include "attendance/periods/posting/drop_folder.h"
#include "attendance/periods/posting/mass_assign.h"
#include "attendance/periods/reports/period_reports.h"
#include "attendance/reasons/retroactive.h"
#include "session/preferences.h"
#include "support/other_editor.h"

using testing::Contains, testing::ElementsAre;
using namespace std::literals;

namespace {
class PeriodPosting : public PeriodSchool {
 protected:
  PeriodPosting() {
    fs::remove_all(folder);
    fs::create_directories(folder);
    EXPECT_EQ(OpenResourceFile.open(folder / "folders"), noErr);
    ui.system("folder", folder.string());
    ChooseAttendanceDropFolder();
  }
  ~PeriodPosting() override {
    OpenResourceFile = {};
    Preferences.DropFolderAutoRetrieve = false;
  }

  fs::path drop(const std::string& name, const std::string& bytes) {  // each is newer than the one before
    const fs::path path = folder / name;
    EXPECT_EQ(File_Replace(path, bytes), noErr);
    fs::last_write_time(path, written_ += 1s);
    return path;
  }

  const fs::path folder = fs::temp_directory_path() / "attendance drop";
  const std::string adamsOnDay2 = "101\tAdams\tJo\t9/6/17\t12\t3\tA\tE\t7";

 private:
  fs::file_time_type written_ = fs::file_time_type::clock::now() - 1h;
};

TEST_F(PeriodPosting, TakesBothFormatsOldestFirst) {
  mark(5, {{5, Cruz, {0, 0, 0, 0x80}, {0, 0, 0, 5}}});
  const auto record = [](char student, char day = 5) {
    return "\0"s + day + "\0\3\0"s + student + "AE\0\14A"s + std::string(9, '\0');
  };
  constexpr int last = SchoolDayCount;
  const fs::path first = drop("005z.ca7", record(Adams) + record(Berg) + record(Cruz) + record(StrangersNumber) +
                                              record(Adams, static_cast<char>(last)));
  drop("005a.TAT", "102\tBERG\tjo\t9-9\t12\t3\tP\tE\t0\n" + adamsOnDay2);
  drop("005lunch.ca7", "\0\5\377\377\0\0  \0\14L \0\14\377\377\47\20\0\2"s);
  const fs::path elsewhere = drop("012a.tat", adamsOnDay2);
  ui.pick(2702, 2).type(1102, "Hot").click(1062).answer("unable to be read");
  ClassroomAttendanceCommand();
  EXPECT_THAT((std::array{periodOf(Adams, 5, 3), periodOf(Berg, 5, 3), periodOf(Cruz, 5, 3), periodOf(Adams, 2, 3),
                          periodOf(StrangersNumber, 5, 3), periodOf(Adams, last, 3)}),
              ElementsAre(0xE000, -1, 0x8005, 0xE007, -1, 0xE000));
  EXPECT_FALSE(fs::exists(first));
  EXPECT_TRUE(fs::exists(elsewhere));
  EXPECT_EQ(committed(names::TeacherLunchCounts, "Count1*100+Count2+Count3+Count4", "DayNumber=5"), 1202);

  CurrentAdminInfo->TeacherNames[12] = "Olson";
  EXPECT_TRUE(SqlSucceeded(SqlWriteAll_SysInfo_Teachers(errors, *CurrentAdminInfo)));
  ui.type(1101, "5").click(OK);
  print();
  LunchCountByTeacherCommand();
  EXPECT_THAT(page(0), Contains("Olson | 12 | . | . | . | R | . | . | . | ."));
}

TEST_F(PeriodPosting, SettingsThatAnotherDeskHasAreShownUntilItLeaves) {
  constexpr ItemId restricted = 1002, minutes = 1101, firstName = 1102, readOnly = 2703;
  otherDesk("INSERT INTO " + SqlName(names::SysInfo_LunchCounts) + " VALUES (1,'Hot')");
  OtherEditor editor(names::SysInfo_LunchCounts);
  ui.check([&] { EXPECT_TRUE(ui.visible(readOnly)); });
  ui.type(firstName, "Mine").answer("has it open").click(restricted).answer("has it open").type(minutes, "7");
  ui.check([&] {
    editor.change("CountName='Cold'");
    editor.leave();
  });
  ui.type(firstName, "Mine").answer("changed the lunch counts").check([&] {
    EXPECT_FALSE(ui.visible(readOnly));
    EXPECT_EQ(ui.text(firstName) + ui.text(minutes), "Cold7");
  });
  ui.type(firstName, "Mine").click(OK);
  ClassroomAttendanceCommand();
  EXPECT_EQ(committed(names::SysInfo_LunchCounts, "CountName='Mine'", "LineNumber=1"), 1);
}

TEST_F(PeriodPosting, KeepsAFileThatIsMangledHeldOrNotCommitted) {
  const fs::path path = drop("005a.tat", adamsOnDay2 + "\r\n101\tAdams\tJo\t9/6/17\t12\t4\tA\tE\t0\r101\tAd");
  {
    File anotherDesk;
    EXPECT_EQ(anotherDesk.open(path, File::ReadWrite), noErr);
    ProcessClassroomAttendance();
  }
  for (const std::string& statement : {"INSERT INTO " + SqlName(names::PeriodAttendance),
                                       "INSERT INTO " + SqlName(names::TeacherLunchCounts), "COMMIT"s}) {
    failOnce(statement);
    ui.answer("").answer("tokenizing");
    ProcessClassroomAttendance();
    EXPECT_TRUE(fs::exists(path));
    EXPECT_EQ(periodOf(Adams, 2, 3), -1);
  }
  ui.answer("kept as '005a.tat.bad'");
  ProcessClassroomAttendance();
  EXPECT_EQ(periodOf(Adams, 2, 4), 0xE000);
  EXPECT_TRUE(fs::exists(folder / "005a.tat.bad"));
  ui.answer("Drop Folder is empty");
  ProcessClassroomAttendance();
}

TEST_F(PeriodPosting, ChangesTheDaysCodeOfMembersAlone) {
  std::string lines;
  for (const char* student : {"101\tAdams", "102\tBerg", "103\tCruz"})
    for (int period = 1; period <= 5; ++period) lines += Fmt("%s\tJo\t9/7\t1\t%d\tA\tU\t0\r", student, period);
  drop("005a.tat", lines);
  otherDesk("DELETE FROM " + SqlName(names::Attendance) + " WHERE StuRefNum=2");
  ProcessClassroomAttendance();
  const int absent = ComposeAttDayCode({AbsU, AbsU});
  EXPECT_THAT((std::array{codeOf(Adams, 3), codeOf(Berg, 3), codeOf(Cruz, 3), periodOf(Cruz, 3, 1), codeOf(Adams, 4)}),
              ElementsAre(absent, absent, NonmemberDay, -1, 0));
}

TEST_F(PeriodPosting, TimerTakesOneFileAStepAndNoneInsideACommand) {
  Preferences.DropFolderAutoRetrieve = true;
  MemList_Put(Adams, {});  // another user has added Adams
  const fs::path first = drop("005b.tat", adamsOnDay2), second = drop("005a.tat", adamsOnDay2);
  ClassroomDropFolderPoll();
  {
    const CommandRunning command;
    ClassroomDropFolderPoll();
  }
  {
    const AllOrNothing writing;
    ClassroomDropFolderPoll();
  }
  EXPECT_TRUE(fs::exists(first));
  ClassroomDropFolderPoll();
  EXPECT_FALSE(fs::exists(first));
  EXPECT_EQ(periodOf(Adams, 2, 3), 0xE007);
  EXPECT_TRUE(fs::exists(second));
  drop("005a.tat", adamsOnDay2);  // written to since the folder was listed
  ClassroomDropFolderPoll();
  EXPECT_TRUE(fs::exists(second));
}

TEST_F(PeriodPosting, TimerLeavesAStudentWhomAnotherDeskShowsForTheNextLook) {
  Preferences.DropFolderAutoRetrieve = true;
  const std::int16_t before = std::exchange(Preferences.DropFolderPollMinutes, std::int16_t{-1});  // always
  const fs::path path = drop("005a.tat", adamsOnDay2);
  fs::last_write_time(path, fs::file_time_type::clock::now() - 5min);
  otherDesk("START TRANSACTION");
  otherDesk("SELECT * FROM " + SqlName(names::Attendance) + " WHERE StuRefNum=1 LOCK IN SHARE MODE");
  for (const bool isShown : {true, false}) {
    if (!isShown) otherDesk("COMMIT");
    ClassroomDropFolderPoll();  // lists the folder
    ClassroomDropFolderPoll();  // nobody is asked to wait
    EXPECT_EQ(fs::exists(path), isShown);
  }
  Preferences.DropFolderPollMinutes = before;
}

TEST_F(PeriodPosting, TakesWhatAPausingProgramAddsLater) {
  const auto age = [&](fs::file_time_type::duration by) {
    for (const fs::directory_entry& entry : fs::directory_iterator(folder))
      if (entry.path() != folder / "folders") fs::last_write_time(entry, fs::file_time_type::clock::now() - by);
  };
  std::ofstream teacher(folder / "005a.tat");
  teacher << adamsOnDay2 << "\r\n" << std::flush;
  age(5s);
  ProcessClassroomAttendance();
  EXPECT_EQ(periodOf(Adams, 2, 3), 0xE007);
  otherDesk("DELETE FROM " + SqlName(names::PeriodAttendance));  // the office knows better
  teacher << "101\tAdams\tJo\t9/6/17\t12\t4\tA\tE\t0\r\n" << std::flush;
  age(5s);
  ProcessClassroomAttendance();
  EXPECT_THAT((std::array{periodOf(Adams, 2, 3), periodOf(Adams, 2, 4)}), ElementsAre(0, 0xE000));
  age(1h);
  ui.answer("Drop Folder is empty");
  ProcessClassroomAttendance();
  EXPECT_EQ(std::distance(fs::directory_iterator(folder), {}), 1);
}

TEST_F(PeriodPosting, KnowsAStudentWhomAnotherDeskHasAdded) {
  MemList_Put(Adams, {});
  const fs::path path = drop("005a.tat", adamsOnDay2);
  ProcessClassroomAttendance();
  EXPECT_EQ(periodOf(Adams, 2, 3), 0xE007);
  EXPECT_FALSE(fs::exists(path));
}

// Changed marks decide the day's code, unless the office has entered something other than the former marks gave.
struct ModelDay {
  int missed = 0;  // periods, the first ones
  AttendanceCutoff cutoff = {2, 5};
  int made = 0, code = 0;

  int byMarks() const { return missed >= cutoff.FullDayCutoff ? 0x1E : missed >= cutoff.HalfDayCutoff ? 0x0C : 0; }
  void make(bool overOffice) {
    const bool isOffices = code != made;
    made = byMarks();
    if (overOffice || !isOffices) code = made;
  }
};

TEST_F(PeriodPosting, WhatTheOfficeEnteredStandsInAnyMixOfEntries) {
  constexpr int steps = 12;
  constexpr ItemId done = 1061, find = 1101, allPeriods = 2603;
  ASSERT_TRUE(ReadReasonsAndCutoffs());
  for (const unsigned seed : {1u, 2u, 3u, 4u, 5u}) {
    std::mt19937 random(seed);
    const auto any = [&](unsigned count) { return static_cast<int>(random() % count); };
    const int day = static_cast<int>(seed) + 3;
    const std::string dayTyped = std::to_string(day);
    ModelDay model{.cutoff = CurrentAdminInfo->AttendanceCutoffs[9]};
    std::string story;
    for (int step = 0; step < steps; ++step) {
      switch (const int what = any(6); what) {
        case 0: {  // Enter Attendance
          const int code = any(3);
          ui.type(dayTyped).key("Return").type("101").key("Return").type(std::to_string(code)).key("Return").key("Esc");
          EnterDailyAttendanceWin();
          model.code = std::array{0, 0x06, 0x1E}[static_cast<std::size_t>(code)];
          story += Fmt(" office %02X", model.code);
          break;
        }
        case 1: {  // a teacher's file
          const int missed = any(9), before = std::exchange(model.missed, missed);
          std::string lines;
          for (int period = 0; period < 8; ++period)
            lines += Fmt("101\tAdams\tJo\t9/%d/17\t12\t%d\t%c\tU\t0\r", day + 4, period, period < missed ? 'A' : 'P');
          drop("005a.tat", lines);
          if (missed != before) model.make(false);
          if (missed != before && model.code != model.made) ui.answer("attendance for 1 student.");
          ProcessClassroomAttendance();
          story += Fmt(" teacher %d", missed);
          break;
        }
        case 2:
        case 3: {  // Edit Period Attendance, in case 2 without a change
          const int missed = what == 2 ? model.missed : any(2) * 8;
          ui.click(2402).type(1102, dayTyped).click(OK).type(find, "ad").key("Return");
          if (what == 3) ui.row(allPeriods, missed ? AbsU : Pres);
          ui.click(done);
          if (std::exchange(model.missed, missed) != missed) {
            const bool isAsked = model.code != model.made && model.code != model.byMarks();
            const bool replaces = !isAsked || any(2);
            if (isAsked) ui.answer("The office has entered", replaces ? "Yes" : "No");
            model.make(replaces);
          }
          ui.click(Cancel);
          EditPeriodAttendanceCommand();
          story += Fmt(" periods %d", missed);
          break;
        }
        default: {
          ReasonsAndCutoffs changed = *CurrentAdminInfo;
          const ReasonsAndCutoffs former = changed;
          model.cutoff = model.cutoff.HalfDayCutoff == 2 ? AttendanceCutoff{4, 7} : AttendanceCutoff{2, 5};
          changed.AttendanceCutoffs.fill(model.cutoff);
          EXPECT_TRUE(WriteReasonsAndCutoffs(changed));
          story += what == 4 ? " cutoffs" : " retroactive";
          if (what == 4) break;
          if (model.code == model.made) model.make(false);
          ui.answer("retroactively updated");
          EXPECT_TRUE(RunRetroactiveAttendance(&former));
          dropBackups();
        }
      }
      ASSERT_EQ(std::max(codeOf(Adams, day), 0), model.code) << seed << ":" << story;
    }
  }
}

TEST_F(PeriodPosting, MassAssignKeepsWhatTheDayHasRoomFor) {
  std::vector<PeriodAttendanceRow> others;
  for (std::uint32_t student = 1001; student < 1600; ++student) others.push_back({4, student, {0x80}});
  mark(4, others);
  ui.type(1101, "4")
      .pick(2702, "Absent Excused")
      .click(OK)
      .answer("left as they were:\n\nBerg, Jo\nCruz")
      .answer("updated");
  MassAssignAttendanceCommand();
  EXPECT_THAT((std::array{periodOf(Adams, 4, 0), periodOf(Berg, 4, 0), codeOf(Berg, 4), periodOf(1599, 4, 0)}),
              ElementsAre(0xE000, -1, 0, 0x8000));
}

TEST_F(PeriodPosting, MassAssignOverwritesReasonsButNoNonmember) {
  mark(3, {{3, Berg, {0x80}, {5}}});
  ui.type(1101, "3").pick(2702, "Absent Excused").pick(2703, 2).click(OK).answer("successfully updated");
  MassAssignAttendanceCommand();
  EXPECT_THAT((std::array{periodOf(Adams, 3, 7), periodOf(Berg, 3, 0), periodOf(Cruz, 3, 0), codeOf(Cruz, 3)}),
              ElementsAre(0xE001, 0xE001, -1, NonmemberDay));
  EXPECT_EQ(halvesOf(static_cast<std::uint8_t>(codeOf(Berg, 3))), (Halves{AbsE, AbsE}));
}

TEST_F(PeriodPosting, MassAssignLeavesOutWhoHasMovedMeanwhile) {
  ui.type(1101, "4").pick(2702, "Absent Excused").check([&] {
    otherDesk("UPDATE " + SqlName(names::Students) + " SET DbBuildingNumber=12 WHERE StuRefNum=1");
  });
  ui.click(OK).answer("successfully updated");
  MassAssignAttendanceCommand();
  EXPECT_THAT((std::array{periodOf(Adams, 4, 0), periodOf(Berg, 4, 0)}), ElementsAre(-1, 0xE000));
}

TEST_F(PeriodPosting, MassAssignSetsADayWhoseMarksAreTheSameAlready) {
  ui.type("4").key("Return").type("101").key("Return").type("1").key("Return").key("Esc");
  EnterDailyAttendanceWin();
  EXPECT_EQ(codeOf(Adams, 4), 0x06);
  ui.type(1101, "4").click(OK).answer("successfully updated");
  MassAssignAttendanceCommand();
  EXPECT_EQ(codeOf(Adams, 4), 0);
}
}  // namespace
