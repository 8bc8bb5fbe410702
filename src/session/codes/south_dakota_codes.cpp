#include "session/codes/south_dakota_codes.h"

namespace {
constexpr CodeTable inSouthDakota(CodeList list) { return CodesOf(SouthDakota, list); }
}  // namespace

constexpr CodeRow race[] = {
    {1, "IN", "IN"}, {2, "AS", "AS"}, {3, "BL", "BL"}, {4, "HI", "HI"}, {5, "WH", "WH"},
};
constexpr CodeTable Race_SD = inSouthDakota({.rows = race});

constexpr CodeRow mealEligibility[] = {
    {0, "", "  "},
    {1, "", "Free"},
    {2, "", "Reduced"},
};
constexpr CodeTable MealEligibility_SD = inSouthDakota({.rows = mealEligibility});

constexpr CodeRow graduateStatus[] = {
    {0, "N ", "N  - Not applicable"},
    {1, "01", "01 - College In state"},
    {2, "02", "02 - College Out of state"},
    {3, "03", "03 - Post-Secondary Technical Institute In state"},
    {4, "04", "04 - Post-Secondary Technical Institute Out of state"},
    {5, "05", "05 - Other school In state"},
    {6, "06", "06 - Other school Out of state"},
    {7, "07", "07 - Full time work In state"},
    {8, "08", "08 - Full time work Out of state"},
    {9, "09", "09 - Military"},
    {10, "10", "10 - No information"},
    {11, "11", "11 - Unemployed"},
};
constexpr CodeTable GraduateStatus_SD = inSouthDakota({.rows = graduateStatus});

constexpr CodeRow enrollmentStatus[] = {
    {0, " ", "     "},
    {1, "P", "P - Tuition Paid for Student by Public School District"},
    {2, "W", "W - Tuition Waived for Student"},
    {3, "O", "O - Open Enrolled Student"},
    {4, "C", "C - Contracting Student"},
    {5, "T", "T - Tuition Paid by Other"},
    {6, "S", "S - Placed and paid for by State of South Dakota"},
};
constexpr CodeTable EnrollmentStatus_SD = inSouthDakota({.rows = enrollmentStatus});

constexpr CodeRow spEdCategory[] = {
    {0, "N   ", "N    - Not applicable"},
    {1, "0100", "0100 - Regular Classroom with modifications"},
    {2, "0110", "0110 - Resource Classroom"},
    {3, "0120", "0120 - Self-Contained Classroom"},
    {4, "0130", "0130 - Day Program"},
    {5, "0140", "0140 - 24 Hour Program"},
    {6, "0150", "0150 - Home/Hospital Program"},
    {7, "0305", "0305 - Home"},
    {8, "0315", "0315 - Early Childhood Setting"},
    {9, "0325", "0325 - Part-time Early Childhood/Special Education Setting"},
    {10, "0335", "0335 - Early Childhood Special Education Setting"},
    {11, "0345", "0345 - Separate School"},
    {12, "0355", "0355 - Residential Facility"},
};
constexpr CodeTable SpEdCategory_SD = inSouthDakota({.rows = spEdCategory});

constexpr CodeRow instructionalProgram[] = {
    {0, " ", "    Not applicable"},
    {1, "A", "A - Mild to Moderate Disabilities"},
    {2, "B", "B - Severe Disabilities"},
    {3, "C", "C - Speech Only"},
    {4, "D", "D - Early Childhood (ages 3-5)"},
    {5, "E", "E - Day Program"},
    {6, "F", "F - Residential Program"},
    {7, "G", "G - Homebound Program"},
};
constexpr CodeTable InstructionalProgram_SD = inSouthDakota({.rows = instructionalProgram});

constexpr CodeRow primaryDisability[] = {
    {0, "N   ", "N    - Not applicable"},
    {1, "0500", "0500 - Deaf-Blind"},
    {2, "0505", "0505 - Emotionally Disturbed"},
    {3, "0510", "0510 - Mental Retardation"},
    {4, "0515", "0515 - Hearing Impairments"},
    {5, "0525", "0525 - Specific Learning Disabled"},
    {6, "0530", "0530 - Multiple Disabilities"},
    {7, "0535", "0535 - Orthopedic Impairments"},
    {8, "0540", "0540 - Visually Impaired"},
    {9, "0545", "0545 - Deafness"},
    {10, "0550", "0550 - Speech/Language Impairments"},
    {11, "0555", "0555 - Other Health Impaired"},
    {12, "0560", "0560 - Autism"},
    {13, "0565", "0565 - Traumatic Brain Injury"},
    {14, "0570", "0570 - Preschool (age 3-5)"},
};
constexpr CodeTable PrimaryDisability_SD = inSouthDakota({.rows = primaryDisability});

constexpr CodeRow multipleDisability[] = {
    {0, "    ", "       Not Applicable"},
    {1, "0505", "0505 - Emotionally Disturbed"},
    {2, "0510", "0510 - Mental Retardation"},
    {3, "0535", "0535 - Orthopedic Impairments"},
    {4, "0540", "0540 - Visually Impaired"},
    {5, "0545", "0545 - Deafness"},
    {6, "0550", "0550 - Speech/Language Impairments"},
    {7, "0555", "0555 - Other Health Impaired"},
    {8, "0565", "0565 - Traumatic Brain Injury"},
};
constexpr CodeTable MultipleDisability_SD = inSouthDakota({.rows = multipleDisability});
