#include "grades/transcripts/electronic/optional_fields_dialog.h"

#include "platform/dialogs.h"
#include "platform/edit_list.h"

namespace {
constexpr ItemId fieldList = 2601;
constexpr std::array<const char*, ETranscriptOptionalFields{}.size()> fieldNames = {
    "Student Suffix",
    "Foster Care Indicator",
    "Local Student ID",
    "Social Security Number",
    "Resident District Code",
    "Resident District Name",
    "Entry Date into Sending District",
    "Most Recent Exit Date from Sending District",
    "Days Enrolled",
    "Days Present",
    "Gifted/Talented Indicator",
    "Immigrant Indicator",
    "Migrant Indicator",
    "Homeless Indicator",
    "Early Intervening Services",
    "Assessments",
    "Reason For No Assessment",
    "Excessive GPA"};

struct Row {
  const char* name;
  bool included;
};

std::vector<EditColumn<Row>> columns() {
  const auto store = [](Row& row, const std::string& checked) {
    row.included = checked == "1";
    return "";
  };
  return {
      Cell_Check<Row>({"Include", 7, Align::Center, [](const Row& row) { return row.included ? "1" : "0"; }}, store),
      Cell_Shown<Row>({"Optional Field", 0, Align::Left, [](const Row& row) { return row.name; }})};
}
}  // namespace

bool ETranscriptsOptionalFieldsDialog(ETranscriptOptionalFields& included) {
  const DlgScope dialog(568);
  EditList<Row> list(fieldList, columns());
  std::vector<Row> rows;
  for (std::size_t n = 0; n < included.size(); ++n) rows.push_back({fieldNames[n], included[n]});
  list.Show(std::move(rows));
  Win_Show(dialog);
  for (ItemId hit = 0; hit != OK; list.Accept(hit))
    if ((hit = Dlg_Modal()) == Cancel) return false;
  for (std::size_t n = 0; n < included.size(); ++n) included[n] = list.rows[n].included;
  return true;
}
