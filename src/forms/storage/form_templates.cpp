#include "forms/storage/form_templates.h"

#include <algorithm>
#include <utility>

#include "forms/storage/form_document.h"
#include "forms/storage/form_settings_text.h"
#include "platform/alerts.h"
#include "session/session.h"
#include "sql/tables/Sql_ReportSettings.h"

namespace {
using Settings = ReportSettingsRow;

// Success, or SqlNoData: there is no such form.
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
  return SqlSucceeded(rc) && anotherReport ? SqlNoData : rc;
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
  const char* failure =
      older ? "There was a problem reading the report settings file." : "There was a problem reading the form.";
  if (!SqlSucceededOrTold(rc, e, failure)) return false;
  if (!(older ? Form_FromSettingsText : Form_FromXml)(form, content, sameBuilding)) return false;
  PutEdgesInOrder(form);
  form.older = older;
  return true;
}

Stored WriteTemplate(const Form& seen, std::string_view name, bool replace, bool older) {
  Form form = seen;
  form.items = seen.unseen.with(seen.items);
  return SaveSetting(static_cast<SettingsKind>(form.type.settingsKind), name,
                     older ? Form_ToSettingsText(form) : Form_ToXml(form), replace, older);
}
