// Report cards of standards and benchmarks.
#include "forms/form_items.h"
#include "forms/kind_rules.h"

using namespace forms;

namespace {
// clang-format off
constexpr ItemKind kinds[] = {
    {.number = 1, .width = 10, .name = "Text", .text = "Text..."},
    {2, 30, "Line"},
    {3, 10, "Rectangle"},
    {4, 10, "<<School Year>>"},
    {5, 10, "<<Student ID>>", "<<Stu ID>>"},
    {6, 33, "<<Name (L,F)>>"},
    {7, 40, "<<Name (L,FM)>>"},
    {8, 2, "<<Grade>>", "<<Gr>>"},
    {9, 2, "<<Sex>>"},
    {10, 6, "<<Locker>>"},
    {11, 3, "<<Bus #>>", "<<Bus>>"},
    {12, 12, "<<Birth Date>>"},
    {13, 10, "<<Soc Sec #>>"},
    {.number = 14, .width = 15, .name = "<<ID #>>", .known = withTwoIds},
    {.number = 15, .width = 15, .name = "<<State ID>>", .known = withOneId},
    {.number = 16, .width = 15, .name = "<<State ID>>", .known = withTwoIds},
    {17, 5, "<<Building #>>", "<<Bldg #>>"},
    {18, 9, "<<Resident Dist>>", "<<Res Dist>>"},
    {19, 17, "<<Advisor>>"},
    {20, 20, "<<Advisor Email>>"},
    {21, 50, "<<Benchmark>>"},
    {22, 2, "<<Benchmark Result>>"},
    {23, 30, "<<Benchmark Comment>>"},
    {24, 50, "<<Standard>>"},
    {25, 2, "<<Standard Result>>"},
    {26, 30, "<<Standard Comment>>"},
    {27, 2, "<<Attendance>>"},
    {28, 25, "Attendance Grid Qtrs"},
    {29, 25, "Attendance Grid Tris"},
    {30, 16, "<<Course Name>>"},
    {31, 2, "<<Course Grade>>"},
    {32, 16, "<<Course Teacher>>"},
    {33, 32, "<<Course Comment>>"},
};
// clang-format on
}  // namespace

const FormType SnBForms{.title = "Design Standards and Benchmarks Report Card - %s",
                        .root = "SnB_ReportCardForm",
                        .table = TemplateTable::StandardsBenchmarkForms,
                        .settingsKind = 4,
                        .sizeSlot = 42,
                        .kinds = kinds,
                        .text = 1,
                        .line = 2,
                        .rectangle = 3};
