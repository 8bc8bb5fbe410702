#pragma once
// Changes to the schedules of all students of the open building, active or not. Each is made whole or not at all, and
// tells the user when it fails.
#include <optional>
#include <span>

#include "sql/tables/Sql_ScheduleChanges.h"

std::optional<int> CountStudentsInSection(int course, int section, Seated = Seated::All);  // as it is stored now
// They keep the course without a section. A part of the open AllOrNothing.
bool RemoveSectionFromSchedules(int course, int section);
// With their grades. All schedules are locked (LockedSchedules), which keeps it.
bool DropCoursesFromSchedules(std::span<const int> courses);
