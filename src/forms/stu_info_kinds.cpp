// Student information forms: emergency cards, registration sheets, letters.
#include "forms/form_items.h"
#include "forms/kind_rules.h"

using namespace forms;

namespace {
bool atSchool() { return !Login_IsDistrictLevel(); }
bool withPeriodAttendance() { return atSchool() && MayRead(Right::PeriodAttendance); }

std::string contactText(const FormItem& item) {
  if (item.group.field.empty()) return "Any";
  return item.group.field == "LINE" ? "" : "<<" + item.group.field + ">>";
}

std::string reasonsText(const std::string& chosen) {
  if (chosen.find('0') == std::string::npos) return "All";
  std::string text;
  for (std::size_t n = 0; n < chosen.size(); ++n)
    if (chosen[n] == '1') text += (text.empty() ? "" : ",") + std::to_string(n);
  return text;
}

// "Period Attendance Summary: Absent >=2.0 Excused Day12-40 Per:All Reas:0,3"
std::string summaryText(const FormItem& item) {
  const auto& part = item.summary;
  const auto flag = [&](std::size_t n) { return part[SummaryFlags].size() > n && part[SummaryFlags][n] == 'Y'; };
  const auto choice = [&](SummaryPart of, std::array<const char*, 4> names) {
    const int n = Num_FromText(part[of]);
    return names[n >= 1 && n <= 3 ? static_cast<std::size_t>(n) : 0];
  };
  constexpr const char* counted[] = {"Absent", "Tardy", "Absent/Tardy"};
  const bool byPeriod = item.kind < 142;
  std::string text = byPeriod ? "Period Attendance " : "AM/PM Attendance ";
  text += flag(0) ? "Summary" : "";
  text += flag(0) && flag(1) ? " and " : "";
  text += flag(1) ? "Student Details" : "";
  text += Fmt(": %s %s%s %s Day%s-%s ", counted[item.kind - (byPeriod ? 138 : 142)],
              choice(SummaryCompare, {">=", "<=", ">=", "="}),
              Num_DecimalText(Num_FromDecimal(part[SummaryCount], 1, true).value_or(0), 1).c_str(),
              choice(SummaryExcused, {"Unknown E/U", "Excused", "Unexcused", "Exc/Unexc"}),
              part[SummaryBeginDay].c_str(), part[SummaryEndDay].c_str());
  if (!byPeriod) return text + (flag(2) ? "Only Count Full Days" : "");
  const int period = Num_FromText(part[SummaryPeriod]);
  return text + "Per:" + (period == 1 ? "All" : std::to_string(period - 2)) +
         " Reas:" + reasonsText(part[SummaryReasons]);
}

// clang-format off
constexpr ItemKind kinds[] = {
    {.number = 0, .width = 10, .name = "Text", .text = "Text..."},
    {1, 30, "Line"},
    {2, 10, "Rectangle"},
    {.number = 3, .width = 20, .name = "Contact", .surface = contactText},
    {.number = 4, .width = 20, .name = "Mailing Label", .offered = never},
    {5, 20, "<<Current Date>>"},
    {6, 10, "<<School Year>>"},
    {7, 10, "<<Student ID>>", "<<Stu ID>>"},
    {8, 33, "<<Name (First Last)>>", "<<Name (F L)>>"},
    {9, 12, "<<Name (First)>>", "<<Name (F)>>"},
    {10, 33, "<<Name (L,F)>>"},
    {11, 40, "<<Name (L,FM)>>"},
    {12, 18, "<<Name (Last)>>", "<<Name (L)>>"},
    {13, 12, "<<Name (Middle)>>", "<<Name (M)>>"},
    {14, 2, "<<Grade>>", "<<Gr>>"},
    {15, 2, "<<Sex>>"},
    {16, 6, "<<Locker>>"},
    {17, 10, "<<Combination>>", "<<Combin>>"},
    {18, 3, "<<Bus #>>", "<<Bus>>"},
    {19, 12, "<<Birth Date>>"},
    {20, 25, "<<Birthplace>>"},
    {21, 25, "<<Birth Country>>", "<<Country>>"},
    {22, 25, "<<Last Sch Attend>>"},
    {23, 12, "<<Entry Date District>>", "<<Entr Dt Dist>>"},
    {24, 12, "<<Entry Date School>>", "<<Entr Dt Sch>>"},
    {25, 10, "<<Soc Sec #>>"},
    {.number = 26, .width = 15, .name = "<<ID #>>", .known = withTwoIds},
    {.number = 27, .width = 15, .name = "<<State ID>>", .known = withOneId},
    {.number = 28, .width = 15, .name = "<<State ID>>", .known = withTwoIds},
    {29, 5, "<<Building #>>", "<<Bldg #>>"},
    {30, 9, "<<Resident Dist>>", "<<Res Dist>>"},
    {31, 17, "<<Advisor>>"},
    {32, 20, "<<Advisor Email>>"},
    {33, 7, "<<County>>"},
    {.number = 34, .width = 4, .name = "<<Resident>>", .label = "<<Res>>", .offered = outsideIowa},
    {35, 5, "<<Transported>>", "<<Tran>>"},
    {36, 4, "<<Hispanic-Latino>>", "<<Hispan>>"},
    {37, 4, "<<Am Indian - Alaskan>>", "<<AmInd>>"},
    {38, 4, "<<Asian>>"},
    {39, 4, "<<Black - Afr Am>>", "<<Black>>"},
    {40, 4, "<<Hawaiian - Pacif Isl>>", "<<PacIsl>>"},
    {41, 4, "<<White>>"},
    {42, 4, "<<Ethnicity>>", "<<Eth>>"},
    {43, 20, "Ethnicity Grid"},
    {.number = 44, .width = 20, .name = "<<Home Lang (Num)>>", .label = "<<Hm Lng (Num)>>", .offered = inMinnesota},
    {.number = 45, .width = 20, .name = "<<Prim Lang (Num)>>", .label = "<<Pri Lng (Num)>>", .offered = inIowa},
    {.number = 46, .width = 22, .name = "<<Prim Lang (Alpha)>>", .label = "<<Pri Lng (Alpha)>>", .offered = inIowa},
    {47, 20, "<<Comment>>"},
    {48, 20, "<<Student Email1>>"},
    {49, 20, "<<Student Email2>>"},
    {50, 20, "<<Username>>"},
    {51, 20, "<<Password>>"},
    {52, 12, "<<Graduation Date>>", "<<Grad Date>>"},
    {.number = 53, .width = 9, .name = "<<Lunch Status>>", .label = "<<Lunch>>", .right = Right::Sensitive},
    {.number = 54, .width = 4, .name = "<<Economic Indicator>>", .label = "<<Econ Ind>>",
     .right = Right::Sensitive, .offered = inMinnesota},
    {55, 4, "<<Special Education>>", "<<Spec Ed>>"},
    {56, 4, "<<504 Plan>>"},
    {57, 20, "<<Siblings>>"},
    {.number = 58, .width = 20, .name = "<<Health - Other>>", .label = "<<Other>>", .retired = true},
    {.number = 59, .width = 20, .name = "<<Health - Allergies>>", .label = "<<Allergies>>", .retired = true},
    {.number = 60, .width = 20, .name = "<<Health - Conditions>>", .label = "<<Conditions>>", .retired = true},
    {.number = 61, .width = 20, .name = "<<Health - Medications>>", .label = "<<Medications>>", .retired = true},
    {62, 30, CustomFieldKind},
    {.number = 132, .width = 15, .name = "<<Last Physical Date>>", .right = Right::Health},
    {.number = 133, .width = 15, .name = "<<Last Par Permission Date>>", .right = Right::Health},
    {.number = 134, .width = 28, .name = "<<Health Hist - Conditions>>", .right = Right::Health},
    {.number = 135, .width = 28, .name = "<<Health Hist - Insurance>>", .right = Right::Health},
    {.number = 136, .width = 28, .name = "<<Health Hist - Med Em Plan>>", .right = Right::Health},
    {.number = 137, .width = 28, .name = "<<Health Hist - Medicines>>", .right = Right::Health},
    {.number = 138, .width = 20, .name = "<<Per Attend - Absences>>",
     .right = Right::PeriodAttendance, .offered = atSchool, .surface = summaryText},
    {.number = 139, .width = 20, .name = "<<Per Attend - Tardies>>",
     .right = Right::PeriodAttendance, .offered = atSchool, .surface = summaryText},
    {.number = 140, .width = 20, .name = "<<Per Attend - Abs/Tdy>>",
     .right = Right::PeriodAttendance, .offered = atSchool, .surface = summaryText},
    {.number = 141, .width = 20, .name = "<<Per Attend - Reasons>>", .label = "<<PA Reasons>>",
     .offered = withPeriodAttendance},
    {.number = 142, .width = 20, .name = "<<AM/PM Attend - Absences>>",
     .right = Right::Attendance, .surface = summaryText},
    {.number = 143, .width = 20, .name = "<<AM/PM Attend - Tardies>>",
     .right = Right::Attendance, .surface = summaryText},
    {.number = 144, .width = 20, .name = "<<AM/PM Attend - Abs/Tdy>>",
     .right = Right::Attendance, .offered = never, .surface = summaryText},
};
// clang-format on
}  // namespace

const FormType StuInfoForms{.title = "Design Student Information Form - %s",
                            .root = "StudentDesignForm",
                            .table = TemplateTable::StudentInfoForms,
                            .settingsKind = 5,
                            .sizeSlot = 46,
                            .kinds = kinds,
                            .text = 0,
                            .line = 1,
                            .rectangle = 2,
                            .mailingLabel = 4,
                            .group = 3,
                            .customField = 62,
                            .mostCustomFields = 70,
                            .gapX = 0.25,
                            .gapY = 0.25,
                            .repeatedTypes = 8};
