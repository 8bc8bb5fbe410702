#pragma once
// Days on which some grades of a building have no school, or half a day. They are not in a student's record, but are
// applied when attendance is counted. Grade columns: GradeLevelIndex.
#include "session/admin_info.h"
#include "students/records/attendance_record.h"

enum SpecialDayCode : std::uint8_t { SchoolAllDay, NoMorning, NoAfternoon, NoSchool };  // in a SpecialDaysGrid

// Loads every open building's into its AdminInfoRecord, before they are used. These tell the user when they fail.
bool LoadSpecialAttAllGrades();
bool WriteSpecialAtt(const SpecialDaysGrid&);  // of the open building, also in CurrentAdminInfo; false: nothing changed

struct SpecialDayCounts {
  int noSchool = 0, halfDays = 0;
};
SpecialDayCounts TallySpecialDaysByBuildingGrade(int buildingIndex, int gradeColumn, DayRange);

// Days without school become nonmember days. A half day without school is no absence. False: building unknown.
bool ApplySpecialDaysToAttendance(int recordNumber, DayRange, AttendanceRec&);
// The same for one grade of a building, no matter whose record it is.
void ApplySpecialDays(const SpecialDaysGrid&, int gradeColumn, DayRange, AttendanceRec&);

int DaysInSession(int buildingIndex, int gradeColumn, int endDay);  // up to `endDay`, except days without school
// Sets the days in session up to `endDay` for the grades that have students. False: the user has been told why not.
bool AdjustDaysInSession(int endDay, SchoolDataRecord&);
