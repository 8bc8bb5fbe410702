#include "forms/form_templates.h"

#include <algorithm>
#include <utility>

#include "forms/form_document.h"
#include "forms/form_settings_text.h"
#include "platform/alerts.h"
#include "session/session.h"
#include "sql/tables/Sql_ReportSettings.h"

namespace {
using Settings = ReportSettingsRow;

// Success, or 100: there is no such form.
Rc fetch(SqlErrorList& e, const Form& form, bool older, std::string& content, bool& sameBuilding) {
  if (!older) {
    std::int32_t building = 0;
    const Rc rc = SqlFetchByName_Templates(e, form.type.table, form.name, content, &building);
    sameBuilding = building == LoggedInBuilding();
    return rc;
  }
  Settings row;
  const Rc rc = Settings::table().one(e, {.where = Settings::table().keyOf({.Name = form.name})}, row);
  content = std::move(row.Text);
  sameBuilding = row.Type.view() == ReportSettingsTypeText(form.type.settingsKind, LoggedInBuilding());
  const std::string_view type = row.Type;
  const auto ofBuilding = std::min(type.find_first_not_of("0123456789"), type.size());
  const bool anotherReport = type.substr(ofBuilding) != ReportSettingsTypeText(form.type.settingsKind, -1);
  return SqlSucceeded(rc) && anotherReport ? Rc{100} : rc;
}

Rc findOwner(SqlErrorList& e, const FormType& type, std::string_view name, bool older, bool& ours) {
  if (older) {
    Settings row;
    const Rc rc = Settings::table().one(e, {.where = Settings::table().keyOf({.Name = name}), .only = {2}}, row);
    ours = row.Type.view() == ReportSettingsTypeText(type.settingsKind, LoggedInBuilding());
    return rc;
  }
  std::int32_t building = 0;
  const Rc rc = SqlFetchBuilding_Templates(e, type.table, name, building);
  ours = building == LoggedInBuilding();
  return rc;
}

Rc store(SqlErrorList& e, const Form& form, std::string_view name, bool replace, bool older) {
  const std::int32_t building = LoggedInBuilding();
  if (!older) return SqlSave_Templates(e, form.type.table, {name, building}, Form_ToXml(form), replace);
  const Settings row{name, ReportSettingsTypeText(form.type.settingsKind, building), Form_ToSettingsText(form)};
  return replace ? Settings::table().save(e, row) : Settings::table().insert(e, row);
}
}  // namespace

bool ReadTemplate(Form& form, bool older) {
  SqlErrorList e;
  std::string content;
  bool sameBuilding = false;
  const Rc rc = fetch(e, form, older, content, sameBuilding);
  if (SqlIsNoData(rc)) {
    WarningBox(Fmt("The form \"%s\" was not found.  It may have been deleted.", form.name.c_str()));
    return false;
  }
  if (!SqlSucceeded(rc)) {
    DisplaySqlError("There was a problem reading the form.", e);
    return false;
  }
  if (!(older ? Form_FromSettingsText : Form_FromXml)(form, content, sameBuilding)) return false;
  PutEdgesInOrder(form);
  return true;
}

NameUse TemplateExists(const FormType& type, std::string_view name, bool older) {
  SqlErrorList e;
  bool ours = false;
  const Rc rc = findOwner(e, type, name, older, ours);
  if (SqlIsNoData(rc)) return NameUse::Free;
  if (!SqlSucceeded(rc)) {
    DisplaySqlError("There was a problem looking for a form of this name.", e);
    return NameUse::Refused;
  }
  if (ours) return NameUse::Taken;
  WarningBox(
      Fmt("A report settings file with that name already exists for a different building%s.  "
          "Please choose a different name.",
          older ? " or report" : ""));
  return NameUse::Refused;
}

Stored WriteTemplate(const Form& form, std::string_view name, bool replace, bool older) {
  SqlErrorList e;
  if (SqlSucceeded(store(e, form, name, replace, older))) return Stored::Yes;
  constexpr int duplicateKey = 4;
  if (!replace && SqlStateToErrorCode(e) == duplicateKey) return Stored::NameTaken;
  DisplaySqlError("There was a problem saving the form.", e);
  return Stored::No;
}
