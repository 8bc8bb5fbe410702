#pragma once
// Window: the grid of Edit Schedules and Grades: a row for each slot of a schedule, with its lock, section, course,
// grades and comment.
#include "platform/edit_list.h"
#include "scheduling/schedule_draft.h"
#include "scheduling/schedules/schedule_edits.h"
#include "session/rights.h"

namespace scheduling {
class ScheduleGrid {
 public:
  struct Window {
    std::function<const std::optional<SectionTally>&()> tally;
    Right entered = Right::Schedules;  // what the user came to enter: the keyboard begins there
    ItemId find = 0;                   // the field that finds the next student
  };
  ScheduleGrid(ItemId, std::optional<ScheduleDraft>&, Window);

  void Show(Marks);       // sorts again, from the top; drops an open cell
  void Select(int slot);  // its Section cell
  // The selected cell. GoBack selects it again after the schedule was read again, even if its class is now in another
  // row. False: others have removed that class.
  struct Place {
    int course = 0, section = 0, column = -1;  // -1: none is selected
  };
  Place place() const;
  bool GoBack(const Place&);
  bool Accept(ItemId hit);  // false: a value was refused, and its cell stays open
  bool IsTyping() const { return list_.IsTyping(); }
  Marks marks() const { return marks_; }

 private:
  using Column = EditColumn<int>;
  using Text = std::function<std::string(const ScheduleSlot&)>;
  std::vector<Column> Columns();
  Column Shown(std::string title, int chars, Align, Text) const;
  Column Choice(Column, std::function<std::vector<SlotChoice>(const ScheduleSlot&)>, std::uint8_t ScheduleSlot::*,
                std::function<void(ScheduleSlot&, int value)> apply);
  Column CourseNumber(), Grade(const GradeHeading&), Comment();
  GradeSet& GradesOf(int slot) const;
  ListCell FirstGrade() const;
  bool HasHeading(int slot) const, LacksHeading() const;  // of typedUnder_
  bool HasGrade(int slot, int heading) const;

  ItemId item_;
  std::optional<ScheduleDraft>& schedule_;
  Window window_;
  Marks marks_ = Marks::Final;
  std::vector<SlotChoice> offered_;  // by the popup that is open
  std::vector<int> groupEnds_;       // slots
  std::vector<GradeHeading> headings_;
  // The heading of the first new grade of the last student who got any. Until then, the chosen period's.
  std::optional<int> typedUnder_;
  bool hasTyped_ = false;  // for the student shown, or clicked another heading
  EditList<int> list_;     // last: its columns use the others
};
}  // namespace scheduling
