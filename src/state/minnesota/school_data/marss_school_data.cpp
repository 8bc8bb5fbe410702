#include "state/minnesota/school_data/marss_school_data.h"

#include "attendance/special_days.h"
#include "state/school_data_dialog.h"

namespace {
constexpr int form = 186, kindergartenLines = 7, gradeLines = 12;
constexpr ItemId kindergartenGrid = 1401, gradesGrid = 1301, adjustButton = 1062;

std::vector<SchoolDataColumn> gradeColumns() {
  return {SchoolData_Number("Days\nSess", &SchoolDataLine::SchoolGradeData03),
          SchoolData_Number("Non\nInst", &SchoolDataLine::SchoolGradeData04),
          SchoolData_Number("Day\nLen", &SchoolDataLine::SchoolGradeData05),
          SchoolData_Number("Sch\nNum", &SchoolDataLine::BuildingNumber, 3),
          SchoolData_Letter("Title\nI", &SchoolDataLine::TitleOne, 'E')};
}

std::vector<SchoolDataColumn> kindergartenColumns() {
  std::vector<SchoolDataColumn> columns = gradeColumns();
  columns.push_back(SchoolData_Letter("KG\nInd", &SchoolDataLine::KindergartenIndicator, 'H'));
  return columns;
}

class MarssSchoolData : public SchoolDataDialog {
 public:
  MarssSchoolData() : SchoolDataDialog(form, Right::StateReporting) {}

 private:
  void Show() override {
    kindergarten_.Show(data_);
    grades_.Show(data_);
  }

  bool Accept(ItemId hit) override {
    if (!kindergarten_.Accept(hit, data_) || !grades_.Accept(hit, data_)) return false;
    if (hit == adjustButton) adjustDays();
    return true;
  }

  void adjustDays() {
    if (data_.YearCapture == 0)
      WarningBox("Please set the End of Year Day Number before Adjusting Days in Session.");
    else if (AdjustDaysInSession(data_.YearCapture, data_))
      Show();
  }

  SchoolDataGrid kindergarten_{kindergartenGrid, 0, kindergartenLines, kindergartenColumns()};
  SchoolDataGrid grades_{gradesGrid, kindergartenLines, gradeLines, gradeColumns()};
};
}  // namespace

void MarssSchoolDataDialog() { MarssSchoolData().Run(); }
