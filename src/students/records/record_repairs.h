#pragma once
// Repairs values in old rows that windows and the states' files could not handle. Call after reading rows of students.
#include "sql/tables/Sql_EnrollmentHistoryV3.h"
#include "sql/tables/Sql_Removals.h"
#include "sql/tables/Sql_Students.h"

void NormaliseGeneralData(GeneralStudentRow&);
void NormaliseRemoval(RemovalRecord&);
void NormaliseIncident(IncidentRecord&);
void NormaliseEnrollHist(EnrollmentHistoryRecord&);
