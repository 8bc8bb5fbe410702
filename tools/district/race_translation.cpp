// The letters that reports and files use for the five former ethnicity codes.
#include "sample.h"
#include "sql/names.h"
#include "sql/tables/Sql_Transcript.h"

static bool addRaceTranslation(Sample& sample) {
  for (const School& school : sample.schools) {
    RegisterBuildingTables(school.number, sample.order.year);
    if (!SqlSucceeded(SqlWriteAll_Transcript_Carnegie(sample.errors, {.RaceCode = {"I", "A", "H", "B", "C"}})))
      return false;
  }
  return true;
}

const SampleStep step{"race translation", {"school"}, addRaceTranslation};
