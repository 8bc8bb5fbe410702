#pragma once
// Everything that report cards say about their students, worked out once for every kind of output.
#include <array>
#include <optional>
#include <string>
#include <vector>

#include "grades/gpa/gpa.h"
#include "grades/rank/class_rank.h"
#include "grades/report_cards/card_lines.h"
#include "grades/report_cards/card_options.h"
#include "grades/report_cards/ending_days.h"
#include "students/runs/mailing.h"

struct CardFigure {
  std::string heading;  // "Q2 GPA"; empty: the card does not show this figure
  double value = 0;
  bool incomplete = false;                // a grade that counts is missing
  std::string text(int width = 6) const;  // " 3.250", " 3.250*"; empty when it is not shown
};

struct CardAttendance {
  bool isCounted = false;                         // false: an ending day was never entered
  double absent = 0, excused = 0, unexcused = 0;  // days
  double tardies = 0;                             // the excused ones too, if the formatting options say so
};

struct CardFigures {
  CardFigure term, credits, cumulative, year;  // year: in some districts the average of responsibility marks
  Gpa totals;                                  // the points and the attempted credits behind `cumulative`
  ClassRank rank;                              // if the switch classRank is on
  std::vector<std::string> honorRolls;         // if the switch honorRoll is on: the names of the levels attained
  std::vector<CardAttendance> attendance;      // one per span of the run, and then their sum

  std::array<const CardFigure*, 4> inOrder() const { return {&term, &credits, &cumulative, &year}; }
  std::string rankText() const;  // "3/120"; empty: not ranked
};

struct Card {
  RunStudent student;
  CardFigures figures;
  std::vector<CardLine> lines;
};

// Loads courses, grade values, comments, teachers and special days. Call it after the user has chosen what to print:
// others may change them until then. False: the user has been told.
bool LoadCardNames();
bool LoadReportCardTables();  // also the formatting options

// Needs those tables. Ranks and the honor roll cover the whole building, whichever students are chosen.
struct CardRun {
  // None: the user has been told why, or has stopped it. `moreRows`: besides schedules, attendance and contacts.
  static std::optional<CardRun> load(const ReportCardOptions&, unsigned moreRows = 0);

  ReportCardOptions options;
  std::vector<AttendanceSpan> spans;
  StudentRun rows;
  std::vector<Card> cards;  // in the order of printing

  std::vector<Addressee> addressees() const;  // each gets a copy
};

std::string HomeroomLine(const StudentSummaryRecord&);   // "Adv - Olson"; empty: no advisor
std::string CounselorLine(const StudentSummaryRecord&);  // empty except in the district that names counselors
std::string CardDateText();                              // "2017-2018  December 26, 2017"
