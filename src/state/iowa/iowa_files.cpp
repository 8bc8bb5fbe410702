#include "state/iowa/iowa_files.h"

#include <algorithm>

#include "platform/alerts.h"

namespace iowa {
namespace {
constexpr int preschoolGroup = 1, kindergartenGroup = 2;  // of KGGroupCode
}

Batch::Batch(FileWriter& file, const std::vector<std::string>& restOfHeader) : file_(file) {
  constexpr std::int64_t firstNumber = 2'900'000'000;
  const Seconds1904 now = Date_Now();
  const DateTimeFields time = Date_SecondsToRecord(now);
  number_ = num(now - firstNumber);
  std::vector<std::string> header{"TH", longDate(now), Fmt("%02d:%02d:%02d", time.hour, time.minute, time.second),
                                  number_};
  header.insert(header.end(), restOfHeader.begin(), restOfHeader.end());
  file_.add(header);
}

void Batch::end() const { file_.add({"TT", number_, num(file_.lines() + 1)}); }

std::string fileNameOfBuilding(const char* kind) {
  return Fmt("%s_%02d%04d%03d", kind, springYear() % 100, DistrictNumber, LoggedInBuilding());
}

std::string ReplacePunctuationWithBlanks(std::string_view text) {
  constexpr std::string_view signs = R"(!"#$%&'*+,./<=>?\^~@)";
  std::string clean(text);
  std::ranges::replace_if(
      clean, [&](char c) { return signs.find(c) != signs.npos; }, ' ');
  return clean;
}

void tellProcessed(int records, std::size_t students) {
  WarningBox(Fmt("%d records for %zu students were processed.", records, students));
}

bool isInPreschool(const Student& s) { return GetKGGroupCode_Student(*s.summary, s.school()) == preschoolGroup; }
bool isInKindergarten(const Student& s) { return GetKGGroupCode_Student(*s.summary, s.school()) == kindergartenGroup; }

std::string gradeOf(const Student& s) {
  if (s.summary->Grade) return Fmt("%02d", s.summary->Grade);
  return isInPreschool(s) ? "PK" : "KG";
}

const EnrollmentHistoryRecord& lastStay(const Student& s) {
  static const EnrollmentHistoryRecord none;
  return s.enrollment.empty() ? none : s.enrollment.back();
}
}  // namespace iowa
