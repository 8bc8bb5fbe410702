#pragma once
// Names of the database's tables. Most exist once per school year (1718_Students), many once per building and year
// (005_1718_Courses). Statements take a table's current name from its variable here.
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "sql/errors.h"

std::string MakeYearTableName(std::string_view base, int year);  // year: when the school year begins
std::string MakeBuildingTableName(std::string_view base, std::int32_t building);
std::string MakeYearBuildingTableName(std::string_view base, int year, std::int32_t building);

std::string SqlName(std::string_view);  // a table's or column's name as a statement needs it: in backquotes

class TableName {
 public:
  enum class Form { Plain, Year, Building, YearBuilding, Settings };  // Settings: as YearBuilding, but set separately

  explicit TableName(const char* base, Form = Form::Plain);
  TableName(const TableName&) = delete;
  TableName& operator=(const TableName&) = delete;

  const std::string& text() const { return text_; }
  operator std::string_view() const { return text_; }
  const char* base() const { return base_; }
  Form form() const { return form_; }
  std::string made(int year, std::int32_t building) const;  // the name in that year and building
  void set(std::string text) { text_ = std::move(text); }

  class Switch {  // another name until the end of the scope
   public:
    Switch(TableName& name, std::string other) : name_(name), former_(name.text()) { name.set(std::move(other)); }
    ~Switch() { name_.set(former_); }
    Switch(const Switch&) = delete;
    Switch& operator=(const Switch&) = delete;

   private:
    TableName& name_;
    std::string former_;
  };

 private:
  const char* base_;
  Form form_;
  std::string text_;
};
std::span<TableName* const> AllTableNames();

void RegisterTableNames(int year);                             // all, at start-up
void RegisterBuildingTables(std::int32_t building, int year);  // a building's own, when it is chosen
void RegisterSysInfoTables(std::int32_t building, int year);   // its settings

namespace names {
inline TableName Students("Students", TableName::Form::Year);
inline TableName EnrollmentHistoryV3("EnrollmentHistoryV3", TableName::Form::Year);
inline TableName ProgramsFact("ProgramsFact", TableName::Form::Year);
inline TableName Marss("Marss", TableName::Form::Year);
inline TableName Sims("Sims", TableName::Form::Year);
inline TableName EarlyEducation("EarlyEducation", TableName::Form::Year);
inline TableName Removals("Removals", TableName::Form::Year);
inline TableName CreditRequirements("CreditRequirements", TableName::Form::Year);
inline TableName ScheduleGrades("ScheduleGrades", TableName::Form::Year);
inline TableName ScheduleGradesOther("ScheduleGradesOther", TableName::Form::Year);
inline TableName StarCodes("StarCodes", TableName::Form::Year);
inline TableName PerkinsCodes("PerkinsCodes", TableName::Form::Year);
inline TableName Attendance("Attendance", TableName::Form::Year);
inline TableName AttCodes("AttCodes", TableName::Form::Year);
inline TableName AttLastLocation("AttLastLocation", TableName::Form::Year);
inline TableName DayNames("DayNames", TableName::Form::Year);
inline TableName Staff_Licensed("Staff_Licensed", TableName::Form::Year);
inline TableName Staff_Nonlicensed("Staff_Nonlicensed", TableName::Form::Year);
inline TableName Staff_Assignments("Staff_Assignments", TableName::Form::Year);
inline TableName VisitLog_Main("VisitLog_Main", TableName::Form::Year);
inline TableName VisitLog_Actions("VisitLog_Actions", TableName::Form::Year);
inline TableName VisitLog_Reasons("VisitLog_Reasons", TableName::Form::Year);
inline TableName StudentLunch("StudentLunch", TableName::Form::Year);
inline TableName FamilyLunchBalance_View("FamilyLunchBalance_View", TableName::Form::Year);
inline TableName StudentLunchTransactions("StudentLunchTransactions", TableName::Form::Year);
inline TableName ContactLunchTransactions("ContactLunchTransactions", TableName::Form::Year);
inline TableName MealPrices_MealDefs("MealPrices_MealDefs", TableName::Form::Year);
inline TableName MealPrices_AlaCarteDefs("MealPrices_AlaCarteDefs", TableName::Form::Year);
inline TableName MealPrices_PricingGroups("MealPrices_PricingGroups", TableName::Form::Year);
inline TableName PurchLunch("PurchLunch", TableName::Form::Year);
inline TableName PurchBreakfast("PurchBreakfast", TableName::Form::Year);
inline TableName ReportSettings("ReportSettings", TableName::Form::Year);
inline TableName Lock_DayNames("Lock_DayNames", TableName::Form::Year);
inline TableName Lock_ImportingData("Lock_ImportingData", TableName::Form::Year);
inline TableName Lock_ReportCardMessages("Lock_ReportCardMessages", TableName::Form::Year);
inline TableName Lock_Schedule("Lock_Schedule", TableName::Form::Year);
inline TableName Lock_Standards("Lock_Standards", TableName::Form::Year);
inline TableName Lock_VisitLog("Lock_VisitLog", TableName::Form::Year);
inline TableName Contacts("Contacts");
inline TableName StuContactRef("StuContactRef");
inline TableName StuContactRefOther("StuContactRefOther");
inline TableName MarssContacts("MarssContacts");
inline TableName IncomingContactSubmissions("IncomingContactSubmissions");
inline TableName SIF_Events("SIF_Events");
inline TableName IncomingGrades("IncomingGrades");
inline TableName IncomingStandardsAndBenchmarks("IncomingStandardsAndBenchmarks");
inline TableName IncomingStandardsMN("IncomingStandardsMN");
inline TableName GraduationRequirements("GraduationRequirements");
inline TableName TestScores("TestScores");
inline TableName Standards_Basic("Standards_Basic");
inline TableName Standards_High("Standards_High");
inline TableName Standards_Narratives("Standards_Narratives");
inline TableName HealthHistory("HealthHistory");
inline TableName HealthNotes("HealthNotes");
inline TableName Immunizations("Immunizations");
inline TableName LunchPOSSettings("LunchPOSSettings");
inline TableName LunchPOSAllowedAlaCartes("LunchPOSAllowedAlaCartes");
inline TableName Templates_ReportCardForms("Templates_ReportCardForms");
inline TableName Templates_StandardsBenchmarkForms("Templates_StandardsBenchmarkForms");
inline TableName Templates_StudentInfoForms("Templates_StudentInfoForms");
inline TableName DatabaseVersion("DatabaseVersion");
inline TableName LockStatus("LockStatus");
inline TableName SequenceNumbers("SequenceNumbers");
inline TableName Lock_ActivityFiles("Lock_ActivityFiles");
inline TableName Lock_CreditReqsFile("Lock_CreditReqsFile");
inline TableName Lock_GSY("Lock_GSY");
inline TableName Lock_HealthHistory("Lock_HealthHistory");
inline TableName Lock_HealthNotes("Lock_HealthNotes");
inline TableName Lock_Immunizations("Lock_Immunizations");
inline TableName Lock_TestScoresFile("Lock_TestScoresFile");
inline TableName Lock_Transcript("Lock_Transcript");
inline TableName CustomFields_TableDescriptions("CustomFields_TableDescriptions", TableName::Form::Building);
inline TableName CustomFields_StudentData("CustomFields_StudentData", TableName::Form::Building);
inline TableName Transcript_Students("Transcript_Students", TableName::Form::Building);
inline TableName Transcript_Courses("Transcript_Courses", TableName::Form::Building);
inline TableName Transcript_Grades("Transcript_Grades", TableName::Form::Building);
inline TableName Transcript_Base("Transcript_Base", TableName::Form::Building);
inline TableName Transcript_Carnegie("Transcript_Carnegie", TableName::Form::Building);
inline TableName Activities_DefsMain("Activities_DefsMain", TableName::Form::Building);
inline TableName Activities_DefsRef("Activities_DefsRef", TableName::Form::Building);
inline TableName Activities_YearSpecificDefs("Activities_YearSpecificDefs", TableName::Form::Building);
inline TableName Activities_Commendations("Activities_Commendations", TableName::Form::Building);
inline TableName Activities_Student("Activities_Student", TableName::Form::Building);
inline TableName CustomFields_TableListing("CustomFields_TableListing", TableName::Form::YearBuilding);
inline TableName Courses("Courses", TableName::Form::YearBuilding);
inline TableName CourseSections("CourseSections", TableName::Form::YearBuilding);
inline TableName Prerequisites("Prerequisites", TableName::Form::YearBuilding);
inline TableName Removals_WI("Removals_WI", TableName::Form::Year);
inline TableName Incidents_WI("Incidents_WI", TableName::Form::Year);
inline TableName ReportCardMessagesForAGrade("ReportCardMessagesForAGrade", TableName::Form::YearBuilding);
inline TableName ReportCardMessagesForEveryone("ReportCardMessagesForEveryone", TableName::Form::YearBuilding);
inline TableName Standards_Courses("Standards_Courses", TableName::Form::YearBuilding);
inline TableName EndingDays("EndingDays", TableName::Form::YearBuilding);
inline TableName SB_SubjectAreas("SB_SubjectAreas", TableName::Form::YearBuilding);
inline TableName SB_Standards("SB_Standards", TableName::Form::YearBuilding);
inline TableName SB_StandardInstances("SB_StandardInstances", TableName::Form::YearBuilding);
inline TableName SB_BenchmarkGroups("SB_BenchmarkGroups", TableName::Form::YearBuilding);
inline TableName SB_Benchmarks("SB_Benchmarks", TableName::Form::YearBuilding);
inline TableName SB_BenchmarkInstances("SB_BenchmarkInstances", TableName::Form::YearBuilding);
inline TableName SB_ResultDefs("SB_ResultDefs", TableName::Form::YearBuilding);
inline TableName SB_StandardResults("SB_StandardResults", TableName::Form::YearBuilding);
inline TableName SB_StandardResultsCalculated("SB_StandardResultsCalculated", TableName::Form::YearBuilding);
inline TableName SB_BenchmarkResults("SB_BenchmarkResults", TableName::Form::YearBuilding);
inline TableName SB_BenchmarkResultsCalculated("SB_BenchmarkResultsCalculated", TableName::Form::YearBuilding);
inline TableName PeriodAttendance("PeriodAttendance", TableName::Form::YearBuilding);
inline TableName TeacherAttendanceCounts("TeacherAttendanceCounts", TableName::Form::YearBuilding);
inline TableName TeacherLunchCounts("TeacherLunchCounts", TableName::Form::YearBuilding);
inline TableName Discipline("Discipline", TableName::Form::YearBuilding);
inline TableName Violations("Violations", TableName::Form::YearBuilding);
inline TableName Consequences("Consequences", TableName::Form::YearBuilding);
inline TableName CashAccounts("CashAccounts", TableName::Form::YearBuilding);
inline TableName Lock_Prerequisites("Lock_Prerequisites", TableName::Form::YearBuilding);
inline TableName SysInfo_AdminInfo("SysInfo_AdminInfo", TableName::Form::Settings);
inline TableName SysInfo_DaysCycle("SysInfo_DaysCycle", TableName::Form::Settings);
inline TableName SysInfo_Teachers("SysInfo_Teachers", TableName::Form::Settings);
inline TableName SysInfo_Rooms("SysInfo_Rooms", TableName::Form::Settings);
inline TableName SysInfo_Reasons("SysInfo_Reasons", TableName::Form::Settings);
inline TableName SysInfo_Cutoffs("SysInfo_Cutoffs", TableName::Form::Settings);
inline TableName SysInfo_RestrictCAESubmissionDate("SysInfo_RestrictCAESubmissionDate", TableName::Form::Settings);
inline TableName SysInfo_GradeValues("SysInfo_GradeValues", TableName::Form::Settings);
inline TableName SysInfo_Comments("SysInfo_Comments", TableName::Form::Settings);
inline TableName SysInfo_StudyData("SysInfo_StudyData", TableName::Form::Settings);
inline TableName SysInfo_ReportCardFormattingOptions("SysInfo_ReportCardFormattingOptions", TableName::Form::Settings);
inline TableName SysInfo_ReportCardFormattingOptionsHeaderSeries("SysInfo_ReportCardFormattingOptionsHeaderSeries",
                                                                 TableName::Form::Settings);
inline TableName SysInfo_SchoolData("SysInfo_SchoolData", TableName::Form::Settings);
inline TableName SysInfo_LunchCounts("SysInfo_LunchCounts", TableName::Form::Settings);
inline TableName SysInfo_LunchNoticeMsg("SysInfo_LunchNoticeMsg", TableName::Form::Settings);
inline TableName SysInfo_SpecialAtt_KA("SysInfo_SpecialAtt_KA", TableName::Form::Settings);
inline TableName SysInfo_SpecialAtt_KB("SysInfo_SpecialAtt_KB", TableName::Form::Settings);
inline TableName SysInfo_SpecialAtt_KC("SysInfo_SpecialAtt_KC", TableName::Form::Settings);
inline TableName SysInfo_SpecialAtt_KD("SysInfo_SpecialAtt_KD", TableName::Form::Settings);
inline TableName SysInfo_SpecialAtt_EC("SysInfo_SpecialAtt_EC", TableName::Form::Settings);
inline TableName SysInfo_SpecialAtt_HK("SysInfo_SpecialAtt_HK", TableName::Form::Settings);
inline TableName SysInfo_SpecialAtt_KG("SysInfo_SpecialAtt_KG", TableName::Form::Settings);
inline TableName SysInfo_SpecialAtt_01("SysInfo_SpecialAtt_01", TableName::Form::Settings);
inline TableName SysInfo_SpecialAtt_02("SysInfo_SpecialAtt_02", TableName::Form::Settings);
inline TableName SysInfo_SpecialAtt_03("SysInfo_SpecialAtt_03", TableName::Form::Settings);
inline TableName SysInfo_SpecialAtt_04("SysInfo_SpecialAtt_04", TableName::Form::Settings);
inline TableName SysInfo_SpecialAtt_05("SysInfo_SpecialAtt_05", TableName::Form::Settings);
inline TableName SysInfo_SpecialAtt_06("SysInfo_SpecialAtt_06", TableName::Form::Settings);
inline TableName SysInfo_SpecialAtt_07("SysInfo_SpecialAtt_07", TableName::Form::Settings);
inline TableName SysInfo_SpecialAtt_08("SysInfo_SpecialAtt_08", TableName::Form::Settings);
inline TableName SysInfo_SpecialAtt_09("SysInfo_SpecialAtt_09", TableName::Form::Settings);
inline TableName SysInfo_SpecialAtt_10("SysInfo_SpecialAtt_10", TableName::Form::Settings);
inline TableName SysInfo_SpecialAtt_11("SysInfo_SpecialAtt_11", TableName::Form::Settings);
inline TableName SysInfo_SpecialAtt_12("SysInfo_SpecialAtt_12", TableName::Form::Settings);
inline TableName Privs("1617_Privs");  // whatever year is open
}  // namespace names
