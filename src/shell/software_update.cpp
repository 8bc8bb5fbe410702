// Checks for a newer release of the program, which the user's browser can then download.
#include "mail/version_check.h"
#include "platform/alerts.h"
#include "platform/desktop.h"
#include "platform/dialogs.h"
#include "session/preferences.h"
#include "session/session.h"
#include "shell/shell.h"

namespace {
void offer(const std::string& location) {
  const DlgScope dialog(362);
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return;
    if (hit != OK) continue;
    if (!Url_Open(location)) WarningBox("This address could not be opened:\n\n" + location);
    return;
  }
}
}  // namespace

void SoftwareUpdateCheck() {
  if (UpdateServer.empty()) return WarningBox("No update server is set for this installation.");
  const auto release = CheckProgramVersion(UpdateServer);
  if (!release) return;
  if (release->newer)
    offer(release->location);
  else
    WarningBox("Your QEL software is up to date.");
  Preferences.LastUpdateCheck = static_cast<std::uint32_t>(Date_Now());
}
