#pragma once
// Window: a student's status lines as a grid. Its check boxes add a line after the last one, or remove the last.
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
  // Returns the first of the lines as it will be when the student is read again.
  using ReadAgain = std::function<MarssStatusLine(std::vector<MarssStatusLine>)>;
  StatusGrid(ItemId, ReadAgain);
  void Show(const std::vector<MarssStatusLine>&);
  std::vector<MarssStatusLine> lines() const;
  int dayAtCursor() const;  // for a start or end date, even while it is typed; 0 in other cells

 private:
  std::vector<EditColumn<StatusRow>> columns();
  void followStudent(EditColumn<StatusRow>&);
  bool mayAddOrRemove(const StatusRow&) const;

  ItemId item_;
  ReadAgain firstLineReadAgain_;
};
}  // namespace marss
