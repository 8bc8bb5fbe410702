// Window: the file from which a testing service makes bar codes for answer sheets, and combining buildings' files.
#include "platform/alerts.h"
#include "platform/open_files.h"
#include "platform/progress.h"
#include "session/codes/ell_homeless_codes.h"
#include "session/district_rules.h"
#include "session/rights.h"
#include "staff/teachers_rooms.h"
#include "state/iowa/iowa_commands.h"
#include "state/iowa/iowa_files.h"

namespace iowa {
namespace {
std::string buildingName(const Student& s) {
  return District_BarCodesNumberBuildings() ? Fmt("%04d", s.general->BuildingNumber)
                                            : ReplacePunctuationWithBlanks(DistrictNameText);
}

std::string className(const Student& s) {
  const auto& teachers = s.building().TeacherNames;
  return s.summary->Homeroom < teachers.size() ? ReplacePunctuationWithBlanks(teachers[s.summary->Homeroom]) : "";
}

std::string entryType(const Student& s) {
  const int code = lastStay(s).EntryCode;
  return code >= 1 && code <= 82 ? Fmt("%02d", code) : "";
}

std::string nothing(const Student&) { return ""; }

using enum Pad;
constexpr FileField<Student> fields[] = {
    {1, 20, Cut, cleanNameOf<&Summary::LastName>, "LAST_NAME"},
    {2, 20, Cut, cleanNameOf<&Summary::FirstName>, "FIRST_NAME"},
    {3, 0, Cut, birthDateOf, "BIRTH_DATE"},
    {4, 0, Cut, sexOf, "GENDER"},
    {5, 2, Zeros, numberOf<&Summary::Grade>, "GRADE"},
    {6, 20, Cut, buildingName, "BUILDING_NAME"},
    {7, 0, Cut, className, "CLASS_NAME"},
    {8, 10, Cut, textOf<&Summary::GeneralStateID>, "STATE_ID"},
    {9, 0, Cut, raceOf<&Personal::EthnicityIndian>, "AMERICAN_IND"},
    {10, 0, Cut, raceOf<&Personal::EthnicityAsian>, "ASIAN"},
    {11, 0, Cut, raceOf<&Personal::EthnicityBlack>, "AFROAMERICAN"},
    {12, 0, Cut, raceOf<&Personal::EthnicityHispanic>, "HISPANIC_LATINO"},
    {13, 0, Cut, raceOf<&Personal::EthnicityPacificIslander>, "HAWAII_PI"},
    {14, 0, Cut, raceOf<&Personal::EthnicityWhite>, "WHITE"},
    {15, 0, Cut, nothing, "OI_FIELD_1"},
    {16, 0, Cut, nothing, "OI_FIELD_2"},
    {17, 0, Cut, nothing, "OI_FIELD_3"},
    {18, 0, Cut, nothing, "ADM_P"},
    {19, 0, Cut, [](auto& s) { return oneOrZero(s.general->IepValue > 2); }, "PROG_SE"},
    {20, 0, Cut, oneOrZeroOf<&General::IsHas504Plan>, "PROG_504"},
    {21, 0, Cut, [](auto& s) { return oneOrZero(s.lunch->LunchStatus == 'F' || s.lunch->LunchStatus == 'R'); },
     "PROG_FRL"},
    {22, 0, Cut, oneOrZeroOf<&Summary::IsGifted>, "PROG_GT"},
    {23, 0, Cut, [](auto& s) { return oneOrZero(IsEnglishLearner_ELLStatus(s.summary->LepPart)); }, "PROG_ELL"},
    {24, 0, Cut, oneOrZeroOf<&Personal::Migrant>, "PROG_MG"},
    {25, 0, Cut, [](auto& s) { return oneOrZero(s.general->MN_TitleOneParticipation == 'Y'); }, "PROG_T1LANG"},
    {26, 0, Cut, oneOrZeroOf<&General::IsTitle1Math>, "PROG_T1MATH"},
    {27, 0, Cut, [](auto& s) { return oneOrZero(lastStay(s).FosterCare); }, "FOSTER_CARE"},
    {28, 0, Cut, oneOrZeroOf<&General::Homeless>, "HOMELESS"},
    {29, 0, Cut, numberOf<&Summary::StudentID>, "LOCAL_ID"},
    {30, 4, Zeros, [](auto& s) { return num(lastStay(s).ResidentDistrict); }, "RES_DIST"},
    {31, 4, Zeros, numberOf<&General::BuildingNumber>, "ATT_SCHOOL"},
    {32, 0, Cut, entryType, "ENR_TYPE"},
};
constexpr FileLayout<Student> layout{32, fields};
static_assert(sound(layout, Join::Tab));

FileWriter makeFile(const std::vector<Student>& students) {
  const Progress progress("Creating file for Iowa Testing Bar Code...", 1);
  FileWriter file(Join::Tab);
  std::vector<std::string> headings;
  for (const FileField<Student>& field : fields) headings.push_back(field.name);
  file.add(headings);
  for (const Student& s : students) file.add(layout, s);
  return file;
}

std::string_view withoutHeadings(std::string_view file) {  // a file that has nothing else stays whole
  const std::size_t data = file.find_first_not_of("\r\n", file.find_first_of("\r\n"));
  return data == file.npos ? file : file.substr(data);
}

std::optional<std::string> combine(const std::vector<fs::path>& files) {
  Progress progress("Combining...", static_cast<int>(files.size()), true);
  std::string combined;
  for (int done = 0; const fs::path& file : files) {
    if (!progress.Set(done++)) return {};
    std::string bytes;
    const OSErrorCode error = File_ReadText(file, bytes);
    if (error == notFound)
      WarningBox(Fmt("The file '%s' could not be opened.  It will not be included.",
                     Text_FromUtf8(file.filename().string()).c_str()));
    if (error == notFound || !File_ReportOSError(error) || bytes.empty()) continue;
    if (!combined.empty() && combined.back() != '\n' && combined.back() != '\r') combined += "\r\n";
    combined += combined.empty() ? bytes : withoutHeadings(bytes);
  }
  return combined;
}
}  // namespace
}  // namespace iowa

void CreateIowaTestingBarCodeFile() {
  using namespace iowa;
  if (!beginReport() || !updateEntryDates()) return;
  const std::vector<int> chosen = askStudents(Wanted::ActiveOnly);
  if (chosen.empty() || !LoadForReport()) return;
  const auto run = loadStudents(Rows::General | Rows::Contacts | Rows::Enrollment | Rows::Lunch);
  if (!run) return;
  std::vector<Student> students = studentsAt(*run, chosen);
  std::erase_if(students, std::not_fn(&Student::hasBuilding));
  const FileWriter file = makeFile(students);
  const auto path = AskOutputFile(fileNameOfBuilding("IowaTesting") + ".txt", "Create file named:");
  if (path && file.save(*path, errorOpeningFile)) tellProcessed(file.lines() - 1, students.size());
}

void CombineBarCodeFiles_IA() {
  if (!MayRead(Right::StateReporting)) return;
  constexpr FileKind kinds[] = {{"All Files", "*"}};
  const std::vector<fs::path> files = PickMultipleFiles("Please select the Export files to combine:", kinds);
  if (files.empty()) return;
  if (files.size() == 1)
    return WarningBox("To select multiple files to combine, please hold down the 'ctrl' key while selecting files.");
  const auto path = AskOutputFile(iowa::fileNameOfBuilding("IowaTesting"), "Create combined file named:");
  if (!path) return;
  const auto combined = iowa::combine(files);
  if (combined && WriteOutputFile(*path, *combined, "I/O Error.  Error creating output file.")) WarningBox("Done.");
}
