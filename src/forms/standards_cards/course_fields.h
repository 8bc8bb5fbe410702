#pragma once
// What a standards report card says about those of an item's courses that the student takes.
#include <string>

#include "forms/form_items.h"

namespace forms {
std::string CourseField_Name(const FormValues&, const FormItem&);  // also a single course that the student doesn't take
std::string CourseField_Teacher(const FormValues&, const FormItem&);
std::string CourseField_Grade(const FormValues&, const FormItem&),
    CourseField_Comment(const FormValues&, const FormItem&);
}  // namespace forms
