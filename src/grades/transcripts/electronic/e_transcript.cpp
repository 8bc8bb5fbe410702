#include "grades/transcripts/electronic/e_transcript.h"

#include "attendance/report_calendar.h"
#include "attendance/special_days.h"
#include "grades/transcripts/electronic/student_record.h"
#include "health/health_history.h"
#include "platform/private_file.h"
#include "platform/progress.h"
#include "reports/file_layout.h"
#include "session/codes/language_codes.h"
#include "session/district_rules.h"
#include "session/rights.h"
#include "session/school_data.h"
#include "session/settings_folder.h"
#include "session/student_index.h"
#include "students/student_values.h"

namespace transcripts {
namespace {
constexpr char SifNamespace[] = "http://www.sifinfo.org/infrastructure/2.x", ExchangeFile[] = "TranscriptExchange.txt";

struct Exchange {
  std::string extensions = "urn:qel:transcript-exchange", schema = "TranscriptExchange.xsd";

  std::string namespaces() const { return Fmt("xmlns=\"%s\" xmlns:itc=\"%s\"", SifNamespace, extensions.c_str()); }
  std::string recordTag() const {
    return Fmt("StudentRecordExchangeData xmlns:xsi=\"http://www.w3.org/2001/XMLSchema-instance\" "
               "xsi:schemaLocation=\"%s %s\" ",
               SifNamespace, schema.c_str()) +
           namespaces();
  }
};

std::optional<Exchange> readExchange() {
  std::string text;
  const OSErrorCode read = File_ReadText(DistrictSettingsFolder() / ExchangeFile, text);
  if (read == notFound) return Exchange{};
  std::vector<std::string> addresses;
  TextReader reader(filtered(text, TextClass::Printable));
  for (std::string word; reader.field(word, ' ');)
    if (!word.empty()) addresses.push_back(word);
  if (read == noErr && addresses.size() == 2 && text.find_first_of("&<>\"") == std::string::npos)
    return Exchange{addresses[0], addresses[1]};
  WarningBox(Fmt("%s must have two lines: the namespace of the state's extensions, and the address of their schema.",
                 ExchangeFile));
  return {};
}

bool ConfirmEndOfYearDay(int day, const SchoolCalendar& calendar) {
  if (!calendar.date(day)) {
    WarningBox(
        "Please edit the End of Year date on the Edit School Data screen under the Edit menu to be a valid day this "
        "year.");
    return false;
  }
  const std::string question =
      Fmt("Your End of Year day number is set to Day # %d %s.  Student Attendance and Membership will be calculated "
          "using this day number.  Use the EDIT->EDIT SCHOOL DATA screen to edit it.\n\nIs the day number correct?",
          day, calendar.text(day, 3).c_str());
  return Alert_Question(Alert::YesNo, {question}) == Answer::Yes;
}

bool ConfirmEndOfYearDays() {
  const std::optional<SchoolCalendar> calendar = LoadReportDayNames();
  for (int index = 1; calendar && index < BuildingCount; ++index)
    if (const AdminInfoRecord* building = AdminInfoOfBuilding(index))
      if (!ConfirmEndOfYearDay(building->SchoolData.YearCapture, *calendar)) return false;
  return calendar.has_value();
}

std::optional<SendingSchool> readSendingSchool(const TranscriptRun& run) {
  const SchoolDataRecord& data = CurrentAdminInfo->SchoolData;
  if (data.TranscriptContactRef == 0) {
    WarningBox(
        "Please specify a Sending Building Contact by selecting Edit - Edit School Data before generating an "
        "electronic transcript.");
    return {};
  }
  const std::optional<TranscriptCarnegie> carnegie = ReadCarnegieSettings();
  if (!carnegie) return {};
  const ContactRecord* contact = run.rows.contacts().contact(data.TranscriptContactRef);
  return SendingSchool{data, contact ? *contact : ContactRecord{}, carnegie->CarnegieDivisor};
}

// As for class ranks: from the schedule and what it carries in.
double scheduleGpa(const RunStudent& student, TermType term) {
  if (term == Term::None && !student.summary->IsRanked) return 0;
  const GpaQuery query{.asOf = term,
                       .gradeLevel = student.summary->Grade,
                       .carriedIn = true,
                       .districtBonus = term != Term::None,
                       .decimals = term == Term::None ? 2 : 3};
  return gpa(*student.grades, Counting::ThroughTerm, query).gpa;
}

// The other average: from the earlier years' lines, continued with the schedule.
double transcriptGpa(const TranscriptRun& run, const RunStudent& student) {
  if (!CurrentAdminInfo->IsEnableTransCumLink || District_OmitsCumulativeGpa()) return 0;
  const bool weighted = District_HasTwoAverages();
  const GpaSums earlier = gpaSums(run.tables, run.transcriptOf(student), *student.summary,
                                  {TranscriptSpan::Through, OpenTranscriptYear() - 1},
                                  weighted ? GpaRules::DistrictWeighted : GpaRules::None, 2);
  if (run.options.rankTerm == Term::None) return student.summary->IsRanked ? earlier.gpa : 0;
  const Gpa onto{.points = earlier.points, .attempted = earlier.attempted};
  const GpaQuery query{.asOf = run.options.rankTerm,
                       .gradeLevel = student.summary->Grade,
                       .carriedIn = true,
                       .weighted = weighted,
                       .onto = &onto};
  return gpa(*student.grades, Counting::ThroughTerm, query).gpa;
}

AcademicSummary summaryOf(const TranscriptRun& run, const RunStudent& student) {
  const ClassRank rank = run.ranks.of(student.slot);
  AcademicSummary summary{.gpa = transcriptGpa(run, student),
                          .weightedGpa = scheduleGpa(student, run.options.rankTerm),
                          .weightedRank = rank.place,
                          .classSize = rank.place ? rank.of : 0,
                          .complete = !HasBaseValues(run.transcriptOf(student).base)};
  if (District_HasTwoAverages()) {  // there schedules are unweighted
    std::swap(summary.gpa, summary.weightedGpa);
    std::swap(summary.rank, summary.weightedRank);
  }
  return summary;
}

std::string proposedName() {
  const DateTimeFields today = Date_SecondsToRecord(Date_Now());
  return Fmt("ITC_%4s%3s_%04d%02d%02d.xml", StateDistrictNumberText.c_str(), StateSchoolNumberText.c_str(), today.year,
             today.month, today.day);
}

using Students = std::vector<const StudentSummaryRecord*>;

std::string namesOf(std::span<const StudentSummaryRecord* const> students) {
  constexpr std::size_t most = 20;
  std::string names;
  for (const StudentSummaryRecord* student : students.first(std::min(students.size(), most)))
    Str_AppendTo(names, "; ", FormatStudentName_LastFirst(*student));
  return students.size() > most ? names + Fmt(" and %zu more", students.size() - most) : names;
}

class Export {
 public:
  Export(const TranscriptRun& run, const SendingSchool& school, const Exchange& exchange,
         ByStuRefNum<HealthHistoryRec> health)
      : run_(run), school_(school), exchange_(exchange), health_(std::move(health)) {}

  bool write(const fs::path& path) {  // false: stopped, or the user has been told
    const int count = static_cast<int>(run_.students.size());
    Progress progress("Exporting E-Transcripts to XML file...", count, true);
    if (count > 1) file_.tag("StudentRecordExchangeDataList " + exchange_.namespaces());
    for (int done = 0; const int recordNumber : run_.students) {
      if (!progress.Set(done++)) return false;
      add(run_.rows.at(recordNumber));
    }
    if (!written_.empty() && !WriteOutputFile(path, file_.finish(), "I/O Error.  Error creating XML file."))
      return false;
    if (!leftOut_.empty()) return true;
    progress.Set(count, "Done.");
    Sys_WaitTicks(15);
    return true;
  }

  void tellWhatIsMissing() const {
    if (!withBaseValues_.empty()) {
      const StudentSummaryRecord& first = *withBaseValues_.front();
      const std::string others = namesOf(std::span(withBaseValues_).subspan(1));
      WarningBox(Fmt("The student %s %s has transcript base values in their transcript data.  The student's "
                     "CumulativeSummary field will be marked as false.",
                     first.FirstName.c_str(), first.LastName.c_str()) +
                 (others.empty() ? "" : "\n\nThe same applies to: " + others));
    }
    if (!written_.empty() && !CurrentAdminInfo->IsEnableTransCumLink && !District_OmitsCumulativeGpa())
      WarningBox(
          "The cumulative GPA from transcripts is 0.00 for every student in this file, because "
          "\"Use transcript results for cumulative data\" is off in Administrator Options.");
    if (!leftOut_.empty())
      WarningBox("These students were left out, because their building is not open here: " + namesOf(leftOut_));
    WarnOfUnknownLanguages(written_, LanguageFiledAs::IsoCode);
  }

 private:
  void add(const RunStudent& student) {
    const int building = BuildingIndexOfNumber(student.summary->DbBuildingNumber);
    const AdminInfoRecord* settings = AdminInfoOfBuilding(building);
    if (!settings) return leftOut_.push_back(student.summary);
    const MembershipDays days = ComputeReportAttendanceDays(
        *student.attendance, building, GradeLevelIndex(*student.summary), {0, settings->SchoolData.YearCapture - 1});
    const bool alert = CountHealthAlertRows(health_[student.summary->StuRefNum]) > 0;
    const ExchangeRecord record{student, run_, school_, summaryOf(run_, student), days, alert};
    file_.tag(exchange_.recordTag());
    writeStudentRecord(file_, record);
    file_.tag("/StudentRecordExchangeData");
    written_.push_back(student.summary);
    if (!record.academic.complete) withBaseValues_.push_back(student.summary);
  }

  const TranscriptRun& run_;
  const SendingSchool& school_;
  const Exchange& exchange_;
  ByStuRefNum<HealthHistoryRec> health_;
  XmlFile file_;
  Students written_, withBaseValues_, leftOut_;
};
}  // namespace
}  // namespace transcripts

bool MayExportETranscripts() {
  return MayRead(Right::Grades) && MayRead(Right::Sensitive) && MayRead(Right::StudentGeneralData);
}

void ExportETranscripts(const TranscriptRun& run) {
  const PrivateFiles privately;
  using namespace transcripts;
  if (!MayExportETranscripts() || !ReadAdminInfo_AllBuildings() || !ReadSysInfoSchoolData() ||
      !LoadSpecialAttAllGrades())
    return;
  const std::optional<SendingSchool> school = readSendingSchool(run);
  const std::optional<Exchange> exchange = school ? readExchange() : std::nullopt;
  auto health = exchange && ConfirmEndOfYearDays() ? ListHealthHistory_Load() : std::nullopt;
  const std::optional<fs::path> path = health ? AskOutputFile(proposedName(), "Save E-Transcripts as") : std::nullopt;
  if (!path) return;
  Export file(run, *school, *exchange, std::move(*health));
  if (file.write(*path)) file.tellWhatIsMissing();
}
