#pragma once
// Values in old rows that windows and the states' files could not handle. Whoever reads rows of students repairs them
// so.
#include "sql/tables/Sql_EnrollmentHistoryV3.h"
#include "sql/tables/Sql_Removals.h"
#include "sql/tables/Sql_Students.h"

void NormaliseGeneralData(GeneralStudentRow&);
void NormaliseRemoval(RemovalRecord&);
void NormaliseIncident(IncidentRecord&);
void NormaliseEnrollHist(EnrollmentHistoryRecord&);
