#include "discipline/codes/code_editor.h"
#include "discipline/records/discipline_window.h"
#include "discipline/reports/discipline_query.h"
#include "discipline/reports/student_report.h"
#include "shell/commands.h"

namespace {
constexpr Command data[] = {
    {4901, "Edit Student Records", Run<OpenDisciplineWindow>, {}, Login::Building},
    Line,
    {4903, "Edit Violations", Run<EditViolations>, {}, Login::Building},
    {4904, "Edit Consequences", Run<EditConsequences>, {}, Login::Building},
};
constexpr Command reports[] = {
    {5301, "Student", Run<RunDisciplineStudentReport>, {}, Login::Building},
    {5302, "Discipline Query", Run<RunDisciplineQuery>, {}, Login::Building},
    {5303, "Discipline Summary", Run<RunDisciplineSummary>, {}, Login::Building},
};
}  // namespace

const CommandMenu DisciplineMenu{"Data", data, Reads(Right::Discipline)},
    DisciplineReportsMenu{"Reports", reports, Reads(Right::Discipline)};
