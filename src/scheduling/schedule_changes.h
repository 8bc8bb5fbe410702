#pragma once
// Changes to the schedules of all students of the open building, active or not. Each is made completely or not at all,
// and tells the user when it fails.
#include <optional>
#include <span>

#include "sql/tables/Sql_ScheduleChanges.h"

std::optional<int> CountStudentsInSection(int course, int section, Seated = Seated::All);  // as it is stored now
// The students keep the course without a section. Call inside an AllOrNothing.
bool RemoveSectionFromSchedules(int course, int section);
// Drops their grades, too. Lock all schedules first (LockedSchedules), and call its keep().
bool DropCoursesFromSchedules(std::span<const int> courses);
