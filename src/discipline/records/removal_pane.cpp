#include "discipline/records/removal_pane.h"

#include <algorithm>
#include <functional>
#include <optional>

#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/lists.h"
#include "session/record_holder.h"
#include "session/rights.h"
#include "session/session.h"
#include "session/student_index.h"
#include "sql/tables/join_students.h"
#include "state/iowa/removal_dialog.h"
#include "state/iowa/removal_list.h"
#include "state/wisconsin/incidents/incident_dialogs.h"
#include "students/records/student_records.h"

namespace discipline {
namespace {
constexpr ItemId removalsLabel = 2503, removalList = 2602, incidentsLabel = 2504, incidentList = 2604;
constexpr ItemId newButton = 1067, editButton = 1064, deleteButton = 1066;

// What removals and incidents differ in.
template <class Record, class Row>
struct Kind {
  ItemId list;
  const std::vector<ListColumn<Row>>& columns;
  std::vector<Row> (*numbered)(const std::vector<Record>&);
  std::size_t most;
  const char* tooMany;
  bool (*read)(int recordNumber, std::vector<Record>&, bool lock);
  bool (*write)(int recordNumber, const std::vector<Record>&);
  Record (*fresh)();
  bool (*dialog)(Record&, const StudentSummaryRecord&);
  std::string (*toDelete)(const Record&);
};

const Kind<RemovalRecord, NumberedRemoval> removals{
    .list = removalList,
    .columns = RemovalColumns,
    .numbered = NumberRemovals,
    .most = MaxRemovals,
    .tooMany = "A maximum of %d Removals are allowed per student.",
    .read = ReadStudentRecord_Removals,
    .write = WriteStudentRecord_Removals,
    .fresh = NewRemoval,
    .dialog = [](RemovalRecord& removal, const StudentSummaryRecord&) { return EditARemovalDialog(removal); },
    .toDelete = RemovalToDelete};

const Kind<IncidentRecord, NumberedIncident> incidents{.list = incidentList,
                                                       .columns = IncidentColumns,
                                                       .numbered = NumberIncidents,
                                                       .most = MaxIncidents,
                                                       .tooMany = "A maximum of %d incidents are allowed per student.",
                                                       .read = ReadStudentRecord_Incidents,
                                                       .write = WriteStudentRecord_Incidents,
                                                       .fresh = NewIncident,
                                                       .dialog = EditAnIncidentDialog,
                                                       .toDelete = IncidentToDelete};

template <class Record, class Row>
class PaneOf : public RemovalPane {
 public:
  explicit PaneOf(const Kind<Record, Row>& kind)
      : kind_(kind), list_(kind.list, kind.columns, {.doubleClick = editButton}) {
    Dlg_MapKey(Key::Return, editButton, kind.list);
  }

  bool show(int recordNumber) override {
    student_ = recordNumber;
    std::vector<Record> records;
    const bool read = kind_.read(student_, records, false);
    std::ranges::stable_sort(records, {}, &Record::Date);
    list_.Show(kind_.numbered(records));
    List_SelectRow(list_, -1);
    enableButtons();
    return read;
  }

  void followOthers() override {
    std::vector<Record> records;
    if (!kind_.read(student_, records, false)) return;
    std::ranges::stable_sort(records, {}, &Record::Date);
    if (!std::ranges::equal(records, list_.Rows(), std::equal_to<Record>())) show(student_);
  }

  bool accept(ItemId hit) override {
    if (hit == kind_.list) enableButtons();
    const Row* selected = list_.Selected();
    if (hit == newButton)
      edit({});
    else if (hit == editButton && selected)
      edit(*selected);
    else if (hit == deleteButton && selected &&
             Alert_Question(Alert::Delete, {kind_.toDelete(*selected)}) == Answer::Yes)
      remove(*selected);
    else
      return false;
    ReleaseRows();
    show(student_);
    return true;
  }

 private:
  void enableButtons() const {
    DlgItem_Enable(newButton, MayChange(Right::Discipline));
    DlgItem_Enable(editButton, list_.Selected());
    DlgItem_Enable(deleteButton, list_.Selected() && MayChange(Right::Discipline));
  }

  // As they are now: another desk may have changed them since they were shown.
  std::optional<std::vector<Record>> lock() const {
    std::vector<Record> records;
    SqlErrorList errors;
    if (SqlSucceeded(SqlStartTransaction(errors)))
      return kind_.read(student_, records, true) ? std::optional(records) : std::nullopt;
    BetterDisplaySqlError(errors);
    return {};
  }

  // The lock may have ended with the connection: what others have done since `asRead` stays.
  bool store(const std::vector<Record>& asRead, std::vector<Record> records) const {
    if (!RowsStillLocked()) {
      ReleaseRows();
      const auto latest = lock();
      if (!latest) return false;
      const auto join = [&](Overlap& both) { return JoinStudentList(*latest, asRead, records, &Record::Date, both); };
      records = JoinOrAsk(join, "this student's records");
    }
    SqlErrorList errors;
    const bool isStored = SqlSucceededOrTold(RefuseGoneStudent(errors, StuRefNumOf(student_)), errors, "") &&
                          kind_.write(student_, records) && CommitEdits();
    if (!isStored) ReleaseRows();  // the next attempt joins again
    return isStored;
  }

  // The list on the screen may be old.
  static void tellOvertaken() {
    WarningBox("Someone else has changed or deleted this record meanwhile.\n\nThe list shows the latest records.");
  }

  void edit(const std::optional<Record>& shown) const {
    Record edited = shown.value_or(kind_.fresh());
    if (!MayChange(Right::Discipline)) {
      if (kind_.dialog(edited, MemoryList[student_])) Alert_ReadOnlyRights();
      return;
    }
    const auto stored = lock();
    if (!stored) return;
    auto records = *stored;
    if (!shown && records.size() >= kind_.most) return WarningBox(Fmt(kind_.tooMany, static_cast<int>(kind_.most)));
    HolderNote whoHasThem;
    whoHasThem.put(names::Removals, student_);
    const auto place = shown ? std::ranges::find(records, *shown) : records.insert(records.end(), edited);
    if (place == records.end()) return tellOvertaken();
    while (kind_.dialog(edited, MemoryList[student_])) {  // again after a failure, with what was typed
      *place = edited;
      if (store(*stored, records)) return;
    }
  }

  void remove(const Record& shown) const {
    const auto stored = lock();
    if (!stored) return;
    auto records = *stored;
    if (std::erase(records, shown))
      store(*stored, records);
    else
      tellOvertaken();
  }

  const Kind<Record, Row>& kind_;
  RowList<Row> list_;
  int student_ = 0;
};
}  // namespace

std::unique_ptr<RemovalPane> RemovalPane::ofState() {
  const bool wisconsin = StateSelector == Wisconsin;
  for (const ItemId item : {removalsLabel, removalList}) DlgItem_Show(item, !wisconsin);
  for (const ItemId item : {incidentsLabel, incidentList}) DlgItem_Show(item, wisconsin);
  if (wisconsin) return std::make_unique<PaneOf<IncidentRecord, NumberedIncident>>(incidents);
  return std::make_unique<PaneOf<RemovalRecord, NumberedRemoval>>(removals);
}
}  // namespace discipline
