// Grades, report cards and transcripts.
#include "forms/report_cards/report_card_designer.h"
#include "session/session.h"
#include "shell/commands.h"

namespace {
using enum Right;
using enum Login;

constexpr Command entry[] = {
    {1301, "Edit Grades", nullptr, {}, Any, true},
    Line,
    {1303, "List Entry"},
    {1304, "ZererIvor Izura", nullptr, Changes(Grades)},
    {1305, "Pinnacle Teacher To Office", nullptr, Changes(Grades), Any, false, [] { return DistrictNumber == 1477; }},
};
constexpr Command reports[] = {
    {1401, "Report Cards"},
    {1402, "Honor Roll"},
    {1403, "Class Rank"},
    {1404, "Grade Distribution"},
    {1405, "Grade Report"},
    {1406, "Grade Point Averages"},
    {1407, "Summary Labels"},
    Line,
    {1409, "Midterm Report Cards"},
    {1410, "Midterm Grade Report"},
    Line,
    {1412, "Print Progress Reports"},
    {1413, "Clear Progress Reports", nullptr, Changes(Grades)},
    Line,
    {1415, "Design Report Card Forms", Run<RunDesignReportCardForms>, Changes(Grades)},
    {1416, "Print Report Card Forms"},
};
constexpr Command utilities[] = {
    {1501, "Transfer Credits and Grade Points"},
    Line,
    {1503, "Edit Comments"},
    {1504, "Delete Comments", nullptr, Changes(Grades)},
    {1505, "Delete Midterm Grades and Comments", nullptr, Changes(Grades)},
    {1506, "Edit Grade Values"},
    Line,
    {1508, "Show GPA"},
};
constexpr Command transcripts[] = {
    {1801, "Bring %02d-%02d Up To Date", nullptr, Changes(Grades)},
    Line,
    {1803, "Edit Student Transcripts", nullptr, {}, Any, true},
    {1804, "Print Transcripts"},
    Line,
    {1806, "Edit Transcript Courses"},
    {1807, "Print Transcript Courses"},
    {1808, "Edit Transcript Grades"},
    Line,
    {1810, "Import Transcripts from 2nd QEL Building", nullptr, Changes(Grades)},
    Line,
    {1812, "Edit Student Test Scores", nullptr, {}, Any, true},
    {1813, "Test Scores Selections"},
    {1814, "Import Test Scores", nullptr, Changes(Grades)},
    {1815, "Test Scores Query"},
    {1816, "Export NWEA CRF Data"},
    {1817, "Export NWEA SPF Data"},
    {1818, "Export AIMSWeb Student Data", nullptr, Reads(Sensitive)},
    Line,
    {1820, "Edit Subject Areas"},
    {1821, "Edit Graduation Credit Requirements"},
    {1822, "Credit Check Detail for a Student"},
    {1823, "Credit Check Overview"},
    Line,
    {1825, "Course Area Query"},
};
}  // namespace

const CommandMenu GradeEntryMenu{"Entry", entry, Reads(Grades)}, GradeReportsMenu{"Reports", reports, Reads(Grades)},
    GradeUtilitiesMenu{"Utilities", utilities, Reads(Grades)},
    TranscriptsMenu{"Transcripts", transcripts, Reads(Grades)};
