#pragma once
// Window: a designed report card on paper.
#include <span>
#include <string>

#include "forms/form_items.h"

struct Card;

namespace forms {
enum : int { HonorRollKind = 80, RankHeadingKind = 92, RankKind = 93, MessagesKind = 97 };
}

bool HasRoomForCourses(const Form&, const Card&);  // each class table for all of its own
// Of a term for which the form has no class table, though it has others. Empty: there is none.
std::string CourseWithoutTable(const Form&, const Card&);

// For a page procedure: one copy. `sheet`: where the paper lies, or its lower half. The values have a card with grades.
void RenderReportCardForm(const Form&, const Rect& sheet, const FormValues&, std::span<const std::string> messages);
