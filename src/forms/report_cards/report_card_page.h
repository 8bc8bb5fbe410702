#pragma once
// Window: a designed report card on paper.
#include <span>
#include <string>

#include "forms/form_items.h"

namespace forms {
enum : int { HonorRollKind = 80, RankHeadingKind = 92, RankKind = 93, MessagesKind = 97 };
}

// For a page procedure: one copy. `sheet`: where the paper lies, or its lower half. The values have a card with grades.
void RenderReportCardForm(const Form&, const Rect& sheet, const FormValues&, std::span<const std::string> messages);
