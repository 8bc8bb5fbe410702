#pragma once
// What forms show of a student's health history. Entries are separated by "; ".
#include <string>

#include "forms/form_values.h"

namespace forms {
constexpr HealthType HealthTypesOfForms[] = {HealthType::PhysicalExam, HealthType::ParentPermission,
                                             HealthType::MedEmPlan,    HealthType::Insurance,
                                             HealthType::Condition,    HealthType::Medicine};

std::string HealthField_LastPhysicalDate(const FormValues&), HealthField_LastPermissionDate(const FormValues&);
std::string HealthField_Conditions(const FormValues&), HealthField_Insurance(const FormValues&);
std::string HealthField_MedEmPlan(const FormValues&), HealthField_Medicines(const FormValues&);
}  // namespace forms
