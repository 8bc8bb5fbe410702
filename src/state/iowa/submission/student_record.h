#pragma once
// Window: the "SD" line of the file for the Department of Education: all that Iowa asks about a student.
#include <span>

#include "sql/tables/Sql_TestScores.h"
#include "state/iowa/iowa_files.h"

namespace iowa {
// `scores`: the student's own, for kindergarten.
void addStudentRecord(FileWriter&, const Student&, std::span<const TestScoreRec> scores);
}  // namespace iowa
