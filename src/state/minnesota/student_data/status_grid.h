#pragma once
// Window: a student's status lines as a grid. Its check boxes add a line behind the last one, or take the last away.
#include <functional>
#include <vector>

#include "platform/edit_list.h"
#include "sql/tables/Sql_Marss.h"

namespace marss {
struct StatusRow : MarssStatusLine {
  int number = 0;  // from 1
  bool isUsed = false;
};

class StatusGrid : public EditList<StatusRow> {
 public:
  // The first of the lines as it will be when the student is read again.
  using ReadAgain = std::function<MarssStatusLine(std::vector<MarssStatusLine>)>;
  StatusGrid(ItemId, ReadAgain);
  void Show(const std::vector<MarssStatusLine>&);
  std::vector<MarssStatusLine> lines() const;
  int dayAtCursor() const;  // of a start or end date, also while it is typed; 0 in other cells

 private:
  std::vector<EditColumn<StatusRow>> columns();
  void followStudent(EditColumn<StatusRow>&);
  bool mayAddOrRemove(const StatusRow&) const;

  ItemId item_;
  ReadAgain firstLineReadAgain_;
};
}  // namespace marss
