#pragma once
// Window: what all states share in Edit School Data: the rights, lock, heading, End of Year day, Save and Done. Each
// state adds its grids and fields. Its form has the items 1 Done, 1061 Save, 2501 school name, 2503 school year, 2504
// district number and type, 2701 End of Year day and 2505 its date.
#include <optional>

#include "platform/edit_list.h"
#include "platform/fields.h"
#include "session/draft.h"
#include "session/school_calendar.h"
#include "sql/tables/Sql_SysInfo.h"

struct SchoolDataRow : SchoolDataLine {
  int line = 0;  // its index in the record's Lines
};
using SchoolDataColumn = EditColumn<SchoolDataRow>;

// Some lines of the record, each after the name of its grade.
class SchoolDataGrid : public EditList<SchoolDataRow> {
 public:
  SchoolDataGrid(ItemId, int firstLine, int lineCount, std::vector<SchoolDataColumn>);
  void Show(const SchoolDataRecord&);
  bool Accept(ItemId hit, SchoolDataRecord&);

 private:
  int firstLine_, lineCount_;
};

SchoolDataColumn SchoolData_Number(std::string title, std::int16_t SchoolDataLine::*, int leadingZeros = 0);  // to 999
SchoolDataColumn SchoolData_Letter(std::string title, char SchoolDataLine::*, char last);  // A to `last`, or blank

class SchoolDataDialog {
 public:
  SchoolDataDialog(int form, Right right);
  virtual ~SchoolDataDialog() = default;
  void Run();

 protected:
  virtual void Show() = 0;                         // shows data_ in the state's own items, and drops unfinished typing
  virtual bool Accept(ItemId hit) = 0;             // reads them into data_ after every hit. False: a value was refused
  virtual bool IsSound() const { return true; }    // called before a save. False: the user has been told
  virtual void Repair(SchoolDataRecord&) const {}  // replaces values just read that no item can show
  const SchoolCalendar& calendar() const { return *calendar_; }  // set before the first Show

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
