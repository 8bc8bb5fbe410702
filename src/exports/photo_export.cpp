#include "exports/photo_export.h"

#include "exports/export_files.h"
#include "session/session.h"
#include "session/student_index.h"
#include "staff/teachers_rooms.h"
#include "students/records/student_pictures.h"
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
  if (!exports::mayExport({Right::StudentGeneralData}) || !LoadAllTeachersAndRooms()) return;
  const auto path = AskOutputFile("Photo Data.tab", "Create Photo Data file:");
  if (!path) return;
  FileWriter file(Join::Tab, "\r");
  file.add(exports::headerOf(layout));
  for (const int recordNumber : StuIndex_BuildForGrade(AllGrades, true))
    file.add(layout, MemoryList[static_cast<std::size_t>(recordNumber)]);
  file.save(*path, "Error opening file.");
}
