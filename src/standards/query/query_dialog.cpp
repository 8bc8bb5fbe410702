#include "standards/query/query_dialog.h"

#include "platform/fields.h"
#include "session/course_table.h"
#include "session/rights.h"
#include "session/session.h"
#include "standards/query/query_report.h"
#include "standards/sb_choice.h"

namespace {
using namespace standards;
using enum SBKind;

enum : ItemId { studentListBox = 1002, filterButton = 1061, cutoffField = 1101 };

std::vector<SBLevel> levelsOf(SBKind item) {
  if (item == Standard) return {{2701, SubjectArea}, {2702, Standard, "All"}, {2703, StandardInstance, "All"}};
  return {{2701, SubjectArea},
          {2702, Standard},
          {2703, BenchmarkGroup},
          {2704, Benchmark, "All"},
          {2705, BenchmarkInstance, "All"}};
}

Fields<Query> fieldsOf(SBKind item) {
  const DateRule cutoffRule{.year = CurrentSchoolYear, .rollOver = true, .first = 1995, .last = 3000};
  return Fields<Query>({
      Field_Date(cutoffField, &Query::cutoff, cutoffRule, {}, "Date contains an inappropriate year."),
      Field_Choice(2707, &Query::order, {item == Standard ? "Standard" : "Benchmark", "Instance"}),
      Field_Radio(2401, 3, &Query::results),
      Field_Check(1001, &Query::composite),
      Field_Check(studentListBox, &Query::studentList),
      Field_Check(1003, &Query::inactive),
  });
}

enum class Asked { Cancelled, Incomplete, Complete };

// Area, group and options stay as they were last time; what is below them, and the date, are reset.
Asked ask(const SBDefinitions& definitions, Query& query, DemographicFilter& filter) {
  const DlgScope dialog(query.item == Standard ? 386 : 385);
  SBChoice choice(definitions, levelsOf(query.item), SBChoice::Entries::Names);
  Fields<Query> fields = fieldsOf(query.item);
  choice.start({.area = query.key.area, .group = query.key.group});
  query.cutoff = Date_Now();
  const auto takeChoice = [&] {
    query.key = choice.key();
    const bool oneInstance = !(query.key.*SBKind_Id(query.item)).empty() && !query.key.instance.empty();
    query.studentList = query.studentList && oneInstance;
    DlgItem_Enable(studentListBox, oneInstance);
    fields.Update(query);
  };
  takeChoice();
  DlgItem_SelectText(cutoffField);
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return Asked::Cancelled;
    if (choice.hit(hit)) takeChoice();
    if (!fields.Accept(hit, query)) continue;
    if (hit == filterButton) DemographicFilter_Dialog(filter);
    if (hit == OK) return choice.complete() ? Asked::Complete : Asked::Incomplete;
  }
}

void runQuery(SBKind item) {
  if (!MayRead(Right::StandardsAndBenchmarks)) return;
  const std::optional<SBDefinitions> definitions = LoadSBDefinitions();
  if (!definitions || !CheckSBDefinitionsExist(*definitions, SubjectArea) || !LoadCourseData()) return;
  Query query{item};
  DemographicFilter filter;
  for (;;) {
    switch (ask(*definitions, query, filter)) {
      case Asked::Cancelled: return;
      case Asked::Incomplete: WarningBox("Incomplete query specifications.  No report will be printed."); break;
      case Asked::Complete: PreviewQuery(*definitions, query, filter);
    }
  }
}
}  // namespace

void RunBenchmarksQuery() { runQuery(Benchmark); }
void RunStandardsQuery() { runQuery(Standard); }
