// Students with a free period spend it in the library.
#include "sample.h"
#include "sql/names.h"
#include "sql/tables/Sql_SysInfo_Grades.h"

static bool addStudyHalls(Sample& sample) {
  constexpr std::uint8_t Library = 2;
  for (const School& school : sample.schools) {
    StudyHallGrid grid{};
    for (int grade = school.lowest; grade <= school.highest; ++grade)
      for (auto& quarter : grid[grade])
        for (auto& day : quarter) day.fill(Library);
    RegisterSysInfoTables(school.number, sample.order.year);
    if (!SqlSucceeded(SqlWriteAll_SysInfo_StudyData(sample.errors, grid))) return false;
  }
  return true;
}

const SampleStep step{"study halls", {"courses"}, addStudyHalls};
