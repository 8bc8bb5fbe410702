#include "office/reports/photo_export.h"

#include "platform/alerts.h"
#include "platform/progress.h"
#include "reports/file_layout.h"
#include "session/rights.h"
#include "session/session.h"
#include "session/student_index.h"
#include "staff/teachers_rooms.h"
#include "students/student_pictures.h"
#include "students/student_values.h"

namespace {
using Student = StudentSummaryRecord;

constexpr FileField<Student> columns[] = {
    {1, 0, Pad::Cut, PhotographersID, "ID"},
    {2, 0, Pad::Cut, FormatStudentName_Full, "Full_Name"},
    {3, 0, Pad::Cut, [](const Student& s) { return num(s.Grade); }, "Grade"},
    {4, 0, Pad::Cut, AdvisorText, "Teacher/Adv"},
    {5, 0, Pad::Cut, BirthDateText, "Birthdate"},
    {6, 0, Pad::Cut, [](const Student& s) { return s.LastName.str(); }, "Last_Name"},
    {7, 0, Pad::Cut, [](const Student& s) { return s.FirstName.str(); }, "First_Name"},
    {8, 0, Pad::Cut, [](const Student& s) { return s.MiddleName.str(); }, "Middle_Name"}};
constexpr FileLayout<Student> layout{8, columns};
static_assert(sound(layout, Join::Tab));
}  // namespace

void ExportPhotoData() {
  if (!MayRead(Right::StudentGeneralData))
    return WarningBox("You do not have read/write access to Student General Data.");
  if (!LoadAllTeachersAndRooms()) return;
  const auto path = AskOutputFile("Photo Data.tab", "Create Photo Data file:");
  if (!path) return;
  const WaitCursor wait;
  FileWriter file(Join::Tab, "\r");
  std::vector<std::string> titles;
  for (const auto& column : columns) titles.push_back(column.name);
  file.add(titles);
  for (const int recordNumber : StuIndex_BuildForGrade(AllGrades, true))
    file.add(layout, MemoryList[static_cast<std::size_t>(recordNumber)]);
  file.save(*path, "Error opening file.");
}
