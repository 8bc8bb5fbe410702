#include "mail/version_check.h"

#include <array>

#include "mail/mail_message.h"
#include "mail/net_link.h"
#include "platform/alerts.h"
#include "platform/dates.h"
#include "platform/text.h"
#include "session/session.h"

namespace {
// The version file's names for this program. The file knows only one platform, which stands for all.
constexpr std::string_view program = "Bramblecourt", platform = "windows", released = "020717";

constexpr char versionFile[] = "chkversionsql1718.txt";
constexpr std::int64_t longestFile = 4095;
constexpr HttpHeader headers[] = {
    {"Accept", "*/*"},  {"Accept-Language", "en"}, {"User-Agent", "Mozilla/4.0 (compatible; MSIE 5.23; Mac_PowerPC)"},
    {"UA-OS", "MacOS"}, {"UA-CPU", "PPC"},         {"Extension", "Security/Remote-Passphrase"}};

bool isForThisState(const std::string& code) {
  static constexpr std::array codes = {"--", "MN", "SD", "AZ", "IA", "WI", "NE"};
  const auto state = static_cast<std::size_t>(StateSelector);
  return Str_CompareNoCase(code, "ALL") == 0 || Str_CompareNoCase(code, codes[state < codes.size() ? state : 0]) == 0;
}

bool isForThisYear(const std::string& years) {  // "2017-2018"
  const auto both = mail::split(years, "-");
  return both.size() == 2 &&
         (Num_FromText(both[0]) == CurrentSchoolYear || Num_FromText(both[1]) == CurrentSchoolYear + 1);
}

Seconds1904 dateOf(std::string_view text) {  // "020717"
  if (text.size() != 6) return 0;
  const std::string typed = Fmt("%.2s/%.2s/%.2s", text.data(), text.data() + 2, text.data() + 4);
  return Date_FromTyped(typed, CurrentSchoolYear).value_or(0);
}
}  // namespace

std::optional<Release> ReleaseInVersionFile(std::string_view file) {
  for (const std::string& line : mail::split(file, "\r\n")) {
    const auto fields = mail::split(line, "\t");
    if (fields.size() < 6 || fields[0] != program || !isForThisYear(fields[1]) ||
        Str_CompareNoCase(fields[2], platform) != 0 || !isForThisState(fields[3]))
      continue;
    return Release{dateOf(fields[4]) > dateOf(released), fields[5]};
  }
  return {};
}

std::optional<Release> CheckProgramVersion(const std::string& server) {
  const auto file = Http_Get(server, versionFile, headers, longestFile);
  if (!file) {
    WarningBox("Unable to locate current version.");
    return {};
  }
  const auto release = ReleaseInVersionFile(*file);
  if (!release) WarningBox("Unable to determine the current version of this QEL application from the QEL website.");
  return release;
}
