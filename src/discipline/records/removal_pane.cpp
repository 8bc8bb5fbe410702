#include "discipline/records/removal_pane.h"

#include <algorithm>

#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/lists.h"
#include "session/draft.h"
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

// How removals and incidents differ.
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
  using Records = std::vector<Record>;

 public:
  explicit PaneOf(const Kind<Record, Row>& kind)
      : kind_(kind), list_(kind.list, kind.columns, {.doubleClick = editButton}) {
    Dlg_MapKey(Key::Return, editButton, kind.list);
  }

  bool show(int recordNumber) override {
    student_ = recordNumber;
    records_.emplace(kindOf(recordNumber));
    const bool read = records_->open();
    list_.Show(kind_.numbered(records_->now));
    List_SelectRow(list_, -1);
    enableButtons();
    return read;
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
    show(student_);
    return true;
  }

 private:
  void enableButtons() const {
    DlgItem_Enable(newButton, MayChange(Right::Discipline));
    DlgItem_Enable(editButton, list_.Selected());
    DlgItem_Enable(deleteButton, list_.Selected() && MayChange(Right::Discipline));
  }

  typename Draft<Records>::Kind kindOf(int student) const {
    const auto read = [=, this](bool lock) {
      std::optional<Records> records(std::in_place);
      if (!kind_.read(student, *records, lock)) return std::optional<Records>();
      std::ranges::stable_sort(*records, {}, &Record::Date);
      return records;
    };
    const auto write = [=, this](const Records& now, const Records&) {
      SqlErrorList e;
      return SqlSucceededOrTold(RefuseGoneStudent(e, StuRefNumOf(student)), e, "") && kind_.write(student, now);
    };
    return {.what = "this student's records",
            .right = Right::Discipline,
            .tables = {&names::Removals},
            .key = student,
            .row = StudentRow(student),
            .read = read,
            .write = write,
            .join = [](auto& latest, auto& stored, auto& now, Overlap& both) {
              return JoinStudentList(latest, stored, now, &Record::Date, both);
            }};
  }

  // Claims the latest records and returns all but the one to be changed. None: somebody has them, or changed that one.
  std::optional<Records> takeOthers(const std::optional<Record>& shown) {
    if (!records_->open() || !records_->take()) return {};
    if (!shown) return records_->now;
    Records others = RowsWithout(records_->now, {*shown});
    if (others != records_->now) return others;
    WarningBox(
        "Someone else has changed or deleted this record in the meantime.\n\nThe list shows the latest records.");
    return {};
  }

  void edit(const std::optional<Record>& shown) {
    Record edited = shown.value_or(kind_.fresh());
    if (!MayChange(Right::Discipline)) {
      if (kind_.dialog(edited, MemoryList[student_])) Alert_ReadOnlyRights();
      return;
    }
    const auto others = takeOthers(shown);
    if (!others) return;
    if (others->size() >= kind_.most) return WarningBox(Fmt(kind_.tooMany, static_cast<int>(kind_.most)));
    while (kind_.dialog(edited, MemoryList[student_])) {  // again after a failure, with what was typed
      records_->now = *others;
      records_->now.push_back(edited);
      if (records_->save() || !records_->changed()) return;
    }
  }

  void remove(const Record& shown) {
    const auto others = takeOthers(shown);
    if (!others) return;
    records_->now = *others;
    records_->save();
  }

  const Kind<Record, Row>& kind_;
  RowList<Row> list_;
  int student_ = 0;
  std::optional<Draft<Records>> records_;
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
