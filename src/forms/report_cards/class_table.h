#pragma once
// The table of a student's classes on a report card: a box, and in it one row that repeats for every course.
#include <string>
#include <string_view>
#include <vector>

#include "forms/form_items.h"

namespace forms {
enum GradeScheme : int { QtrQtrSem, HexHexTri, HexHexHexSem };  // as stored: a table's GroupPart::type

struct ClassFieldChoice {
  bool courseName = true, teacher = true, grades = true, comment = true;
  int scheme = QtrQtrSem;
  bool operator==(const ClassFieldChoice&) const = default;
};
// Positions are relative to the box's corner. The headings above it are ordinary texts.
std::vector<FormItem> ClassTable(const ClassFieldChoice&, int group);

int PlaceOfGradeField(int scheme, std::string_view field);  // index in CardLine::byPlace() of "Q1Grade"; 0: none

// The fields for standards and benchmarks: "BEN_RESULT", "BEN_COMMENT", "STD_RESULT", "STD_COMMENT".
bool IsClassResult(const FormItem&), IsClassResultComment(const FormItem&);

std::string ClassItem_SurfaceText(const FormItem&), ClassResult_Owner(const Form&, const FormItem&);
}  // namespace forms
