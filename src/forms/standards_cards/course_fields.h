#pragma once
// What a standards report card says of an item's courses: of those of them that the student takes.
#include <string>

#include "forms/form_items.h"

namespace forms {
std::string CourseField_Name(const FormValues&, const FormItem&);  // of a single course also if the student doesn't
std::string CourseField_Teacher(const FormValues&, const FormItem&);
std::string CourseField_Grade(const FormValues&, const FormItem&),
    CourseField_Comment(const FormValues&, const FormItem&);
}  // namespace forms
