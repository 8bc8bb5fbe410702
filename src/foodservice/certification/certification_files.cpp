#include "foodservice/certification/certification_files.h"

#include "platform/files.h"
#include "session/session.h"
#include "session/student_index.h"

namespace foodservice {
namespace {
using Line = CertificationFormat::Line;
using Read = CertificationFormat::Read;

constexpr const char *title = "Import Lunch Status via Direct Certification", *isEmpty = "The selected file is empty.";

bool isBlank(Line line) { return line.size() == 1 && line[0].empty(); }
bool beginsWith(std::string_view text, std::string_view start) {
  return Str_CompareNoCase(text, start, start.size()) == 0;
}
std::string kept(std::string_view field, std::size_t longest) { return Str_TrimTrailing(field.substr(0, longest)); }
std::vector<std::string> noRefusals(Line) { return {}; }

constexpr std::size_t longestLast = 19, longestFirst = 10;  // of Wisconsin's names
Read readWisconsin(Line line, Certified& child) {
  if (Str_Trim(line[0]).empty()) return Read::Nothing;
  if (line.size() < 6) return Read::Failed;
  child = {.last = kept(line[0], longestLast),
           .first = kept(line[1], longestFirst),
           .initial = kept(line[2], 1),
           .birth = line[3].substr(0, 10),
           .code = line[5].empty() ? ' ' : line[5][0]};
  return Read::Record;
}

bool fitsWisconsin(const Certified& child, const StudentSummaryRecord& s) {
  return beginsWith(s.LastName, child.last) && beginsWith(s.FirstName, child.first) &&
         Str_CompareNoCase(kept(s.MiddleName, 1), child.initial) == 0 &&
         Fmt("%02d/%02d/%04d", s.BirthMonth, s.BirthDate, s.BirthYear) == child.birth;
}

constexpr CertificationFormat wisconsin{
    .delimiter = '\t',
    .emptyFile = isEmpty,
    .isHeader = [](Line first) { return first[0].starts_with("School District"); },
    .refusals = noRefusals,
    .read = readWisconsin,
    .fits = fitsWisconsin,
    .fitsWhole =
        [](const Certified& c, const StudentSummaryRecord& s) {
          return Str_CompareNoCase(kept(s.LastName, longestLast), c.last) == 0 &&
                 Str_CompareNoCase(kept(s.FirstName, longestFirst), c.first) == 0;
        },
    .unknownLine = [](const Certified& c) { return c.birth + "   " + c.last + ", " + c.first + " " + c.initial; },
    .certifiedLine = [](const Certified& c) { return c.last + ", " + c.first + "   Eligibility Cd is " + c.code; },
    .windowTitle = title,
    .unknownTitle =
        "Import Direct Certification Data: Unable to find these students in this database (criteria: Last Name, First "
        "Name, Middle Initial, Birth Date)",
    .hasCodesOfInterest = true};

// The user picks the columns on the state's page, so the first record shows whether they are the right ones.
std::vector<std::string> iowaRefusals(Line first) {
  const std::string badRecord = "There was a problem with a record in the direct certification file.";
  if (first.size() < 4 || first[0].size() > 20) return {badRecord};
  if (first[1].size() > 10) return {"A state ID in this file appears to be invalid.", badRecord};
  if (first[2].size() > 60 || first[3].size() > 100) return {badRecord};
  return {};
}

Read readIowa(Line line, Certified& child) {
  if (line.size() < 8) return Read::Failed;
  child = {.last = line[2].substr(0, 60),
           .first = line[3].substr(0, 100),
           .birth = line[6].substr(0, 64),
           .id = line[1].substr(0, 10),
           .grade = line[5].substr(0, 19)};
  return Read::Record;
}

constexpr CertificationFormat iowa{
    .delimiter = '\t',
    .emptyFile = "",
    .isHeader = [](Line) { return true; },
    .refusals = iowaRefusals,
    .read = readIowa,
    .fits = [](const Certified& c,
               const StudentSummaryRecord& s) { return !c.id.empty() && beginsWith(s.GeneralStateID, c.id); },
    .fitsWhole = [](const Certified& c,
                    const StudentSummaryRecord& s) { return s.GeneralStateID.view().size() == c.id.size(); },
    .unknownLine =
        [](const Certified& c) {
          return "Grade: " + c.grade + "  Birthdate: " + c.birth + "  Name: " + c.last + ", " + c.first;
        },
    .certifiedLine = [](const Certified& c) { return c.last + ", " + c.first; },
    .windowTitle = title,
    .unknownTitle =
        "Import Direct Certification Data: Unable to find these students in this database (matching criterion: State "
        "ID)"};

Read readMinnesota(Line line, Certified& child) {
  const std::string& text = line[0];
  if (text.size() < 236) return Read::Failed;
  const auto columns = [&](std::size_t first, std::size_t last) { return text.substr(first - 1, last - first + 1); };
  child = {.last = Str_TrimTrailing(columns(46, 85)), .birth = columns(38, 45), .id = columns(4, 16)};
  return Read::Record;
}

constexpr CertificationFormat minnesota{
    .delimiter = '\0',  // fixed columns
    .emptyFile = isEmpty,
    .isHeader = [](Line) { return false; },
    .refusals = noRefusals,
    .read = readMinnesota,
    .fits = [](const Certified& c,
               const StudentSummaryRecord& s) { return s.MarssAlternateID.view() == c.id && !Str_Trim(c.id).empty(); },
    .fitsWhole = [](const Certified&, const StudentSummaryRecord&) { return true; },
    .unknownLine = [](const Certified& c) { return c.birth + "   " + c.id + "   " + c.last; },
    .certifiedLine = [](const Certified& c) { return c.last; },
    .windowTitle = "Import Lunch Status via Direct Certification - MN",
    .unknownTitle =
        "Import Direct Certification Data: Unable to find these students in this database (matching criterion: MARSS "
        "ID)"};
}  // namespace

const CertificationFormat* certificationFormatOf(int state) {
  switch (state) {
    case Wisconsin: return &wisconsin;
    case Iowa: return &iowa;
    case Minnesota: return &minnesota;
    default: return nullptr;
  }
}

CertificationFile readCertifications(std::string text, const CertificationFormat& format) {
  CertificationFile file;
  TextReader reader(std::move(text));
  std::vector<std::string> line;
  for (int number = 1; reader.row(line, format.delimiter); ++number) {
    if (number == 1 && format.isHeader(line)) continue;
    ++file.lines;
    if (file.failedLine || isBlank(line)) continue;
    if (file.records.empty()) file.refusals = format.refusals(line);
    if (!file.refusals.empty()) break;
    Certified child;
    const Read read = format.read(line, child);
    if (read == Read::Record) file.records.push_back(std::move(child));
    if (read == Read::Failed) file.failedLine = number;
  }
  return file;
}

int findCertifiedStudent(const Certified& child, const CertificationFormat& format) {
  const auto isHere = [](int n) { return IsActiveGradeStudentInBuilding(MemoryList[static_cast<std::size_t>(n)]); };
  std::vector<int> whole, partly;  // the file may mean a twin in another school
  for (int n = 1; n < std::ssize(MemoryList); ++n) {
    const StudentSummaryRecord& student = MemoryList[static_cast<std::size_t>(n)];
    if (student.IsInUse && student.Grade <= 12 && format.fits(child, student))
      (isHere(n) && format.fitsWhole(child, student) ? whole : partly).push_back(n);
  }
  const std::vector<int>& fitting = whole.empty() ? partly : whole;
  if (std::ranges::none_of(fitting, isHere)) return 0;
  return fitting.size() == 1 ? fitting.front() : SeveralStudents;
}

}  // namespace foodservice
