#include "state/wisconsin/files/wisconsin_file.h"

#include <algorithm>
#include <set>

#include "platform/alerts.h"
#include "platform/progress.h"
#include "session/district_rules.h"
#include "session/ensure_tables.h"

namespace wisconsin {
namespace {
std::string AdjustCodeForDistrict_WI(std::int32_t building) {
  return Fmt("%04d", District_ReportsBuilding101As40() && building == 101 ? 40 : building);
}
}  // namespace

StateFile::StateFile(const Kind& kind, const std::vector<Student>& allReported) : kind_(kind) {
  std::set<std::int32_t> numbers;
  for (const Student& s : allReported) numbers.insert(s.general->BuildingNumber);
  buildings_.assign(numbers.begin(), numbers.end());
}

void StateFile::addBuilding(std::int32_t number, const std::vector<std::string>& furtherColumns) {
  std::vector<std::string> columns{"02", AdjustCodeForDistrict_WI(number)};
  columns.insert(columns.end(), furtherColumns.begin(), furtherColumns.end());
  lines.add(columns);
}

std::string StateFile::name(std::int32_t number, const DateTimeFields& now) const {
  const std::string building = buildings_.size() == 1 ? AdjustCodeForDistrict_WI(buildings_[0]) : "0000";
  return Fmt("S_%04d_%s_%02d%02d%04d_%s_%05d.csv", DistrictNumber, building.c_str(), now.month, now.day, now.year,
             kind_.name, number);
}

std::string StateFile::text(std::int32_t number, const DateTimeFields& now) const {
  std::vector<std::string> columns{
      "01", Fmt("%02d-%02d-%04d %02d:%02d:%02d CST", now.month, now.day, now.year, now.hour, now.minute, now.second),
      Fmt("%05d", number), kind_.collection, Fmt("%04d", DistrictNumber)};
  std::erase(columns, "");
  FileWriter first(Join::Quoted), last(Join::Quoted);
  first.add(columns);
  last.add({kind_.lastType, "EOF"});
  return first.text() + lines.text() + last.text();
}

std::optional<std::int32_t> StateFile::lastNumber(bool lock) const {
  SqlErrorList e;
  if (std::int32_t number = 0; SqlSucceeded(SqlGetValue_SequenceNumbers(e, number, kind_.counter, lock))) return number;
  DisplaySqlError(Fmt("An error occurred reading the %sSequence Number file.\n\nAn error occurred incrementing the "
                      "%sSequence Number required for exporting.",
                      kind_.readWord, kind_.word),
                  e, SqlTextAlone);
  return {};
}

// One short transaction takes the number and writes the file.
StateFile::Written StateFile::write(const fs::path& path, std::int32_t number, const DateTimeFields& now) const {
  AllOrNothing numbering;
  const std::optional<std::int32_t> last = lastNumber(true);
  if (!last) return Written::No;
  if (*last + 1 != number) return Written::NumberIsTaken;
  SqlErrorList e;
  if (SqlSucceeded(SqlSetValue_SequenceNumbers(e, number, kind_.counter))) {
    if (!WriteOutputFile(path, text(number, now), "An error occurred opening the CSV file.")) return Written::No;
    if (SqlSucceeded(numbering.commit(e))) return Written::Yes;
  }
  DisplaySqlError(Fmt("An error occurred incrementing the %sSequence Number for exporting.", kind_.word), e,
                  SqlTextAlone);
  return Written::No;
}

bool StateFile::save() const {
  if (!SqlEnsureTableExists(names::SequenceNumbers)) return false;
  const DateTimeFields now = Date_SecondsToRecord(Date_Now());
  const auto lookAtLastNumber = [&] {
    const AllOrNothing undone;  // reading a new table adds its row
    return lastNumber(false);
  };
  while (const auto last = lookAtLastNumber()) {
    const auto path = AskOutputFile(name(*last + 1, now), "Create CSV file named:");
    if (!path) return false;
    Progress progress(kind_.creating, 1);
    const Written written = write(*path, *last + 1, now);
    if (written == Written::Yes) {
      progress.Set(1, "Done.");
      Sys_WaitTicks(30);
    }
    if (written != Written::NumberIsTaken) return written == Written::Yes;
    WarningBox(
        Fmt("Another user has just created a file with the number %d. Your file gets the next number.", *last + 1));
  }
  return false;
}

std::vector<Student> studentsOf(std::int32_t building, const std::vector<Student>& students) {
  std::vector<Student> found;
  std::ranges::copy_if(students, std::back_inserter(found),
                       [&](const Student& s) { return s.general->BuildingNumber == building; });
  return found;
}

std::string dateOr2004(Seconds1904 date) { return date ? longDate(date) : "06/30/2004"; }
}  // namespace wisconsin
