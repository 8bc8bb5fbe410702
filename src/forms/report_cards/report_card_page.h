#pragma once
// Window: a designed report card on paper.
#include <span>
#include <string>

#include "forms/form_items.h"

struct Card;

namespace forms {
enum : int { HonorRollKind = 80, RankHeadingKind = 92, RankKind = 93, MessagesKind = 97 };
}

bool HasRoomForCourses(const Form&, const Card&);  // each class table, for all of its courses
// A course whose term has no class table on the form, though other terms have one. Empty: there is none.
std::string CourseWithoutTable(const Form&, const Card&);

// For a page procedure: draws one copy. `sheet`: the paper's area, or its lower half. The values need a card of grades.
void RenderReportCardForm(const Form&, const Rect& sheet, const FormValues&, std::span<const std::string> messages);
