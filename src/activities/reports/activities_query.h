#pragma once
// Window: the Activities Query: who lacks a physical exam or a parent's permission, and who has a commendation.
#include "activities/activity_data.h"

void ActivitiesQueryCommand();

struct ActivitiesQueryOptions {
  enum Kind { ActivityCompliance = 1, Physical, Permission, PhysicalAndPermission, Commendations };
  enum Sort { ByStudent = 1, ByActivity };

  Kind kind = ActivityCompliance;
  Sort sort = ByStudent;
  CommendationDef commendation = {};
  Seconds1904 physicalCutoff = 0, permissionCutoff = 0;  // 0: not asked for
};
void RunActivitiesQuery(const ActivitiesQueryOptions&);
