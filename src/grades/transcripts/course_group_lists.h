#pragma once
// Window: the part of a dialog that groups courses. The courses of a transcript year (combo box 2701, list 2601) can be
// dragged into the groups (list 2602), between groups, and out again. Add (1064), Return or a double click adds a
// course to the selected group; Remove (1065), Delete or a double click takes one out.
#include "grades/transcripts/course_groups.h"
#include "platform/edit_list.h"

// False: the user has been told to bring the open year up to date first.
bool CheckOpenYearHasCourses(const TranscriptTables&);

class CourseGroupLists {
 public:
  enum class Required { Credits, OneCourse };  // from each group; with Credits, the only group stays even if empty
  CourseGroupLists(const TranscriptTables&, Required);  // create it after opening the dialog, before showing it

  void Show(CourseGroups);  // resets Changed()
  CourseGroups Groups() const;
  // Call once for each hit, before the window handles it. False: the window ignores the hit.
  bool Accept(ItemId hit);
  bool Changed() const { return changed_ || groups_.changed; }

  // Why a course can't be added, besides being in these groups already. Empty: it can.
  std::function<std::string(CourseOfYear)> refusal;
  static constexpr char AlreadyAssigned[] =
      "This course/transcript year combination is already assigned to a subject area for this graduation year.";

 private:
  struct Row {
    enum Kind { Course, Credits, NewGroup } kind;
    int group;
    CourseOfYear course = {};
    int credits = 0;
    bool endsGroup = false, endsAll = false;
  };
  std::vector<EditColumn<Row>> groupColumns() const;
  std::string nameOf(CourseOfYear) const;
  bool handle(ItemId hit);
  void enableButtons() const;
  void chooseYear(int year);
  void showGroups(CourseGroups, std::optional<CourseOfYear> selected = {});
  bool hasRoom(const CourseGroups&, int group) const;
  void add(int courseRow, int toRow);
  void move(int fromRow, std::optional<int> toRow);  // none: out of the groups

  const TranscriptTables& tables_;
  const Required required_;
  int year_;
  RowList<int> courses_;
  EditList<Row> groups_;
  bool changed_ = false;
};
