#include <cstdio>
#include <cstdlib>

#include "attendance/attendance_tally.h"
#include "bench.h"
#include "session/student_index.h"
#include "whole_district.h"

namespace {
const AttendanceTally& tally() {
  static const auto made = [] {
    if (!LoadSpecialAttAllGrades()) std::exit(1);
    return AttendanceTally::load({});
  }();
  return *made;
}
}  // namespace

static void addCases(std::vector<BenchCase>& cases) {
  cases.push_back({.name = "attendance: totals of all students",
                   .work =
                       [] {
                         const WholeDistrict open;
                         if (tally().all().back()[TallyOf::DaysPresent] == 0) std::puts("Nobody was present.");
                       },
                   .before =
                       [] {
                         const WholeDistrict open;
                         tally();
                       }});
  cases.push_back({.name = "attendance: all students' records",
                   .work =
                       [] {
                         std::vector<AttendanceRec> records;
                         InMem_InitAttendanceMem(records);
                       },
                   .before = [] { tally(); }});
}

const BenchCases announced{addCases};
