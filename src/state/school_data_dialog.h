#pragma once
// Window: what Edit School Data is in every state: the right, the lock, the head, the End of Year day, Save and Done.
// A state adds its grids and fields. Its form has the items 1 Done, 1061 Save, 2501 school name, 2503 school year,
// 2504 district number and type, 2701 End of Year day and 2505 its date.
#include <optional>

#include "platform/edit_list.h"
#include "platform/fields.h"
#include "session/draft.h"
#include "session/school_calendar.h"
#include "sql/tables/Sql_SysInfo.h"

struct SchoolDataRow : SchoolDataLine {
  int line = 0;  // its place in the record's Lines
};
using SchoolDataColumn = EditColumn<SchoolDataRow>;

// Some lines of the record, each behind the name of its grade.
class SchoolDataGrid : public EditList<SchoolDataRow> {
 public:
  SchoolDataGrid(ItemId, int firstLine, int lineCount, std::vector<SchoolDataColumn>);
  void Show(const SchoolDataRecord&);
  bool Accept(ItemId hit, SchoolDataRecord&);

 private:
  int firstLine_, lineCount_;
};

SchoolDataColumn SchoolData_Number(std::string title, std::int16_t SchoolDataLine::*, int leadingZeros = 0);  // to 999
SchoolDataColumn SchoolData_Letter(std::string title, char SchoolDataLine::*, char last);  // from A, or blank

class SchoolDataDialog {
 public:
  SchoolDataDialog(int form, Right right);
  virtual ~SchoolDataDialog() = default;
  void Run();

 protected:
  virtual void Show() = 0;                         // data_ in the state's own items; what is being typed there is gone
  virtual bool Accept(ItemId hit) = 0;             // from them into data_, for every hit. False: a value was refused
  virtual bool IsSound() const { return true; }    // asked before a save. False: the user has been told
  virtual void Repair(SchoolDataRecord&) const {}  // what has been read, where no item could show it
  const SchoolCalendar& calendar() const { return *calendar_; }  // from the first Show on

 private:
  std::optional<SchoolDataRecord> read() const;
  void edit();

  DlgScope dialog_;
  const Right right_;
  std::optional<SchoolCalendar> calendar_;
  Draft<SchoolDataRecord> edited_;

 protected:
  SchoolDataRecord& data_ = edited_.now;
};
