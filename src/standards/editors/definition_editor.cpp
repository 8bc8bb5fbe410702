#include "standards/editors/definition_editor.h"

#include <algorithm>

#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/lists.h"
#include "reports/definition_dialog.h"
#include "session/preferences.h"
#include "session/read_only.h"
#include "standards/editors/dependants.h"
#include "standards/editors/editor_kinds.h"
#include "standards/editors/instance_dialog.h"
#include "standards/sb_choice.h"

namespace {
using namespace standards;
using enum SBKind;

enum : ItemId {
  done = 1,
  openRow = 97,  // a double click's hit, even if Edit is gray
  nextRow = 98,  // Return's
  saveButton = 1061,
  deleteButton = 1063,
  editButton = 1064,
  addButton = 1065,
  addAllButton = 1066,
  definitionList = 2601,
  readOnlyLabel = 2705
};
constexpr SBLevel parentBoxes[] = {{2701, SubjectArea}, {2702, Standard}, {2703, BenchmarkGroup}, {2704, Benchmark}};
constexpr std::size_t symbolsOfOlderGradeBooks = 6;

std::vector<SBLevel> showParentBoxes(const EditorKind& editor) {
  std::vector<SBLevel> shown;
  for (const SBLevel& box : parentBoxes) {
    if (std::ranges::count(editor.parents, box.kind))
      shown.push_back(box);
    else
      DlgItem_Hide(box.item);
  }
  return shown;
}

// Standard instances can't be edited in an area without standards.
bool mayEditIn(const SBDefinitions& definitions, SBKind kind, const SBKey& area) {
  if (kind != StandardInstance || !definitions.list(Standard, area).empty()) return true;
  WarningBox(Fmt("No standards have been defined for the subject area: %s.",
                 definitions.find(SubjectArea, area)->text.c_str()));
  return false;
}

class Editor {
 public:
  Editor(SBKind kind, SBDefinitions& definitions, bool editable, SBAddAll addAll)
      : kind_(kind), definitions_(definitions), editable_(editable) {
    Win_SetTitle(dialog_, editor_.title);
    ReadOnly_Show(readOnlyLabel, ReadOnly_ByRight(Right::StandardsAndBenchmarks, "standards"));
    DlgItem_Show(addAllButton, addAll == SBAddAll::Offered);
    List_SetNone(list_, "None has been defined yet.");
    Dlg_MapKey(Key::Return, nextRow, definitionList);
    parents_.start();
    showFamily();
    DlgItem_SelectText(definitionList);
    Win_RememberSize(dialog_, Preferences.WindowGrowth[editor_.sizeSlot]);
    Win_Show(dialog_);
  }

  void run() {
    do {
      if (changed_ && !editable_) Alert_ReadOnlyRights();
      changed_ = changed_ && editable_;
      enableButtons();
    } while (accept(Dlg_Modal()) == Then::Stay);
  }

 private:
  using Rows = std::vector<SBDefinition>;

  Then accept(ItemId hit) {
    switch (hit) {
      case done: return AskSaveChanges(changed_, [&] { return save(); }) == Leaving::Stay ? Then::Stay : Then::Close;
      case nextRow: List_SelectNext(list_); break;
      case saveButton: save(); break;
      case addButton: add(); break;
      case addAllButton: addToAllBenchmarks(); break;
      case openRow:
      case editButton: edit(); break;
      case deleteButton: remove(); break;
      default:
        if (parents_.hit(hit)) changeParent();
    }
    return Then::Stay;
  }

  void enableButtons() const {
    // If there are no groups at all, benchmarks need none.
    const auto isChosen = [&](SBKind parent) {
      return parent == BenchmarkGroup || !(parent_.*SBKind_Id(parent)).empty();
    };
    for (const ItemId button : {addButton, addAllButton})
      DlgItem_Enable(button, editable_ && std::ranges::all_of(editor_.parents, isChosen));
    for (const ItemId button : {editButton, deleteButton}) DlgItem_Enable(button, editable_ && list_.Selected());
    DlgItem_Enable(saveButton, changed_);
  }

  void showFamily() {
    parent_ = parents_.key();
    const auto family = definitions_.list(kind_, parent_);
    list_.Show({family.begin(), family.end()});
  }

  void showChanged(Rows rows, const SBKey& selected) {
    SortSBDefinitions(kind_, rows);
    const auto at = std::ranges::find(rows, selected, &SBDefinition::key);
    const int row = at == rows.end() ? -1 : static_cast<int>(at - rows.begin());
    list_.Show(std::move(rows));
    List_SelectRow(list_, row);
    changed_ = true;
  }

  void changeParent() {
    const Leaving leaving = AskSaveChanges(changed_, [&] { return save(); }, {.canCancel = false});
    if (leaving == Leaving::Stay || !mayEditIn(definitions_, kind_, parents_.key())) return parents_.start(parent_);
    if (kind_ == ResultDef) changed_ = false;  // the other editors go on offering Save
    showFamily();
  }

  bool save(std::vector<SBDefinitions::Family> others = {}) {
    const std::vector<std::string> refusals =
        kind_ == ResultDef ? SBSymbols_Refusals(list_.Rows()) : std::vector<std::string>();
    for (const std::string& refusal : refusals) WarningBox(refusal);
    if (!refusals.empty()) return false;
    others.push_back({parent_, list_.Rows()});
    if (!definitions_.replace(kind_, others)) return false;
    const SBDefinition* selected = list_.Selected();
    const auto family = definitions_.list(kind_, parent_);
    if (!std::ranges::equal(family, list_.Rows()))  // others have changed it, too
      showChanged({family.begin(), family.end()}, selected ? selected->key : SBKey{});
    changed_ = false;
    return true;
  }

  bool hasId(const SBDefinition& row, std::string_view id) const {
    return editor_.anyCase ? Str_CompareNoCase(row.key.*id_, id) == 0 : row.key.*id_ == id;
  }

  // The refusal of an ID that a definition other than `own` has.
  auto takenBeside(const SBDefinition* own) const {
    return [this, own](std::string_view id) -> std::string {
      const auto takes = [&](const SBDefinition& row) { return &row != own && hasId(row, id); };
      return std::ranges::any_of(list_.Rows(), takes) ? editor_.taken : "";
    };
  }

  std::optional<SBDefinition> askIdAndText(const SBDefinition* existing) const {
    SBDefinition definition = existing ? *existing : SBDefinition{parent_};
    std::string id = (definition.key.*id_).str(), text = definition.text.str();
    const DefinitionText texts{.title = Fmt(existing ? "Edit %s Definition" : "Add %s Definition", editor_.captionNoun),
                               .nameLabel = kind_ == SubjectArea ? "Subject Area Name" : "",
                               .idLength = SBId::Max,
                               .nameLength = editor_.longestText,
                               .taken = takenBeside(existing),
                               .form = editor_.form};
    if (!DefinitionDialog(texts, id, text, kind_ == ResultDef ? &definition.cutoff : nullptr)) return {};
    definition.key.*id_ = id;
    definition.text = text;
    return definition;
  }

  bool mayAddSymbol() {
    if (list_.Rows().size() >= MostSBSymbols) {
      WarningBox("Cannot exceed maximum number of result definitions per subject area.");
      return false;
    }
    if (list_.Rows().size() >= symbolsOfOlderGradeBooks && !std::exchange(toldOfGradeBooks_, true))
      WarningBox(
          "If using more than 6 results per subject area, make sure your teachers are using the latest build of the "
          "QEL GradeBook");
    return true;
  }

  Rows askNew() {
    if (isInstance()) return AddInstancesDialog(kind_, parent_);
    if (kind_ == ResultDef && !mayAddSymbol()) return {};
    const std::optional<SBDefinition> typed = askIdAndText(nullptr);
    return typed ? Rows{*typed} : Rows{};
  }

  Rows add() {  // returns what was added: several instances only up to the first that exists
    Rows added = askNew();
    const auto exists = [&](const SBDefinition& row) { return !takenBeside(nullptr)(row.key.*id_).empty(); };
    if (const auto first = std::ranges::find_if(added, exists); first != added.end()) {
      WarningBox(Refusal_Text(((*first).key.*id_).str(), editor_.taken));
      added.erase(first, added.end());
    }
    if (added.empty()) return {};
    Rows rows = list_.Rows();
    rows.insert(rows.end(), added.begin(), added.end());
    showChanged(std::move(rows), added.back().key);
    return added;
  }

  void addToAllBenchmarks() {
    const Rows added = add();
    if (added.empty()) return;
    std::vector<SBDefinitions::Family> others;
    for (const SBDefinition& benchmark : definitions_.list(Benchmark, parent_)) {
      if (benchmark.key == parent_) continue;
      const auto own = definitions_.list(kind_, benchmark.key);
      others.push_back({benchmark.key, {own.begin(), own.end()}});
      for (SBDefinition instance : added) {
        instance.key.benchmark = benchmark.key.benchmark;
        if (!definitions_.find(kind_, instance.key)) others.back().members.push_back(instance);
      }
    }
    save(std::move(others));
  }

  void edit() {
    const SBDefinition* selected = list_.Selected();
    if (!selected) return;
    const std::optional<SBDefinition> edited =
        isInstance() ? EditInstanceDialog(kind_, *selected, takenBeside(selected)) : askIdAndText(selected);
    if (!edited || (edited->key != selected->key && !mayChangeId(kind_, selected->key))) return;
    Rows rows = list_.Rows();
    rows[List_FirstSelected(list_)] = *edited;
    showChanged(std::move(rows), edited->key);
  }

  // What depends on the definition leaves the database right away; the definition itself goes with the next Save.
  void remove() {
    const SBDefinition* selected = list_.Selected();
    if (!selected) return;
    const std::string id = (selected->key.*id_).str();
    if (Alert_Question(Alert::Delete, {id + Fmt(" (this %s definition)", editor_.noun)}) != Answer::Yes)
      return List_SelectRow(list_, -1);
    if (!deleteDependants(kind_, selected->key)) return;
    Rows rows = list_.Rows();
    rows.erase(rows.begin() + List_FirstSelected(list_));
    showChanged(std::move(rows), {});
  }

  bool isInstance() const { return id_ == &SBKey::instance; }

  const SBKind kind_;
  SBDefinitions& definitions_;
  const bool editable_;
  const EditorKind& editor_ = editorKindOf(kind_);
  SBId SBKey::*const id_ = SBKind_Id(kind_);
  DlgScope dialog_{377};
  SBChoice parents_{definitions_, showParentBoxes(editor_), SBChoice::Entries::Names};
  RowList<SBDefinition> list_{definitionList, editor_.columns, {.doubleClick = openRow}};  // with the unsaved edits
  SBKey parent_;                                                                           // of what it lists
  bool changed_ = false, toldOfGradeBooks_ = false;
};
}  // namespace

void SBDefinitionsWindow_Open(SBKind kind, SBAddAll addAll) {
  if (!MayRead(Right::StandardsAndBenchmarks)) return;
  std::optional<SBDefinitions> definitions = LoadSBDefinitions();
  if (!definitions) return;
  if (!editorKindOf(kind).parents.empty()) {
    if (!CheckSBDefinitionsExist(*definitions, SubjectArea)) return;
    if (!mayEditIn(*definitions, kind, definitions->list(SubjectArea).front().key)) return;
  }
  Editor(kind, *definitions, MayChange(Right::StandardsAndBenchmarks), addAll).run();
}

void EditSBBenchmarkInstances() {
  SBDefinitionsWindow_Open(BenchmarkInstance, Dlg_Event().alt ? SBAddAll::Offered : SBAddAll::Hidden);
}
