#pragma once
// Which disabilities a student can have together.
#include <set>
#include <string>

#include "sql/tables/Sql_Students.h"

constexpr std::int16_t GeneralStudentRow::*SecondaryDisabilityPlaces[] = {
    &GeneralStudentRow::SD_MultipleDisability1, &GeneralStudentRow::SD_MultipleDisability2,
    &GeneralStudentRow::SD_MultipleDisability3, &GeneralStudentRow::SD_MultipleDisability4,
    &GeneralStudentRow::SD_MultipleDisability5};

std::set<int> SecondaryDisabilities(const GeneralStudentRow&);
std::string DisabilityFault(const std::set<int>& secondary, int primary);  // what the user is told; empty: none
