#pragma once
// Window: the lists in the panes of Edit Student Data, and their editors.
#include <optional>
#include <string>

#include "office/student_data/edited_student.h"
#include "platform/lists.h"
#include "state/iowa/removal_list.h"
#include "state/wisconsin/incidents/incident_dialogs.h"
#include "students/records/custom_fields.h"

class PaneLists {
 public:
  static constexpr ItemId removals = 2719, editRemovals = 1071, editHistory = 1072, editSecondary = 1073,
                          editFacts = 1074, editPreschool = 1083, editEarly = 1084, customFields = 2752,
                          editCustom = 1082;
  PaneLists();

  void Show(const StudentRecords&);
  void ShowCustomFields(std::uint32_t stuRefNum);  // read only when the user looks at them

  // The button that a hit means: a click on a list counts as one on its Edit button.
  static ItemId ButtonOf(ItemId hit);
  // Runs the editor of a list's button, except for custom fields. True: something may have changed.
  static bool Edit(ItemId button, int recordNumber, StudentRecords&);

 private:
  struct CustomValue {
    std::string name, value;
  };
  std::optional<RowList<NumberedRemoval>> removals_;
  std::optional<RowList<NumberedIncident>> incidents_;
  std::optional<RowList<ProgramFactRecord>> programFacts_;
  std::optional<RowList<EarlyEducationRecord>> earlyEducation_;
  std::optional<RowList<CustomValue>> customValues_;
  std::optional<CustomFieldSet> customSet_;
};
