#include "shell/commands.h"

namespace {
constexpr Command data[] = {
    {4901, "Edit Student Records", nullptr, {}, Login::Any, true},
    Line,
    {4903, "Edit Violations"},
    {4904, "Edit Consequences"},
};
constexpr Command reports[] = {{5301, "Student"}, {5302, "Discipline Query"}, {5303, "Discipline Summary"}};
}  // namespace

const CommandMenu DisciplineMenu{"Data", data, Reads(Right::Discipline)},
    DisciplineReportsMenu{"Reports", reports, Reads(Right::Discipline)};
