#pragma once
// Window: adds, changes and deletes definitions, for the editors of activities and of commendations.
#include <algorithm>

#include "activities/activity_data.h"
#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "reports/definition_dialog.h"

namespace activities {
constexpr ItemId DefinitionList = 2601, SaveButton = 1061, PrintButton = 1062, DeleteButton = 1063, EditButton = 1064,
                 AddButton = 1065;

template <class Def, std::size_t IdLength>
class DefinitionSteps {
 public:
  struct Kind {
    FixedText<IdLength> Def::*id;
    FixedText<35> Def::*name;
    const char *addTitle, *editTitle, *nameLabel, *taken, *editWarning;
    const char *what, *toDelete;
  };
  explicit DefinitionSteps(const Kind& kind) : kind_(kind) {}

  // selected: -1 for none. If the definitions have changed, returns the ID to select, or an empty one.
  std::optional<FixedText<IdLength>> accept(ItemId hit, std::vector<Def>& definitions, int selected) {
    if (hit == AddButton) {
      Def added;
      if (!ask(kind_.addTitle, definitions, added)) return {};
      return definitions.emplace_back(added).*kind_.id;
    }
    if (selected < 0 || (hit != EditButton && hit != DeleteButton)) return {};
    Def& definition = definitions[selected];
    if (hit == EditButton && !std::exchange(warned_, true)) WarningBox(kind_.editWarning);
    if (!warnOfRecords(definition)) return {};
    if (hit == EditButton)
      return ask(kind_.editTitle, definitions, definition) ? std::optional(definition.*kind_.id) : std::nullopt;
    const std::string row = (definition.*kind_.id).str() + " " + (definition.*kind_.name).str();
    if (Alert_Question(Alert::Delete, {row + " (" + kind_.toDelete + ")"}) != Answer::Yes) return {};
    definitions.erase(definitions.begin() + selected);
    if (definitions.empty()) return "";
    return definitions[std::min<std::size_t>(selected, definitions.size() - 1)].*kind_.id;
  }

  const std::set<FixedText<IdLength>>& toldOf() const { return toldOf_; }

  int rowOf(const std::vector<Def>& definitions, const FixedText<IdLength>& id) const {  // -1: none
    const auto found = std::ranges::find(definitions, id, kind_.id);
    return found == definitions.end() ? -1 : static_cast<int>(found - definitions.begin());
  }

 private:
  bool ask(const char* title, const std::vector<Def>& definitions, Def& definition) const {
    std::string id = (definition.*kind_.id).str(), name = (definition.*kind_.name).str();
    const auto taken = [&](std::string_view typed) { return rowOf(definitions, typed) < 0 ? "" : kind_.taken; };
    if (!DefinitionDialog({title, kind_.nameLabel, IdLength, FixedText<35>::Max, taken}, id, name)) return false;
    definition.*kind_.id = id;
    definition.*kind_.name = name;
    return true;
  }

  bool warnOfRecords(const Def& definition) {  // false: they can't be read, and the user knows
    const std::optional<StudentActivities> records = ReadAllStudentActivities();
    if (!records) return false;
    int latest = 0;
    for (const StudentActivityRec& record : *records)
      if (RefersTo(record, definition)) latest = std::max<int>(latest, record.Year);
    if (latest) toldOf_.insert(definition.*kind_.id);
    if (latest)
      WarningBox(
          Fmt("Student activity records as recent as %d-%d exist for this %s. Modifying or deleting this %s "
              "definition may render these student activity records inaccurate or useless.",
              latest, latest + 1, kind_.what, kind_.what));
    return true;
  }

  const Kind& kind_;
  bool warned_ = false;
  std::set<FixedText<IdLength>> toldOf_;  // IDs that had student records
};
}  // namespace activities
