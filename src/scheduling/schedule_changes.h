#pragma once
// Changes to the schedules of all students of the open building, active or not. Each is stored at once, whole or not at
// all, and tells the user when it fails.
#include <optional>
#include <span>

#include "sql/tables/Sql_ScheduleChanges.h"

std::optional<int> CountStudentsInSection(int course, int section, Seated = Seated::All);  // as it is stored now
// They keep the course without a section. The locks of the open transaction stay.
bool RemoveSectionFromSchedules(int course, int section);
bool DropCoursesFromSchedules(std::span<const int> courses);  // with their grades
