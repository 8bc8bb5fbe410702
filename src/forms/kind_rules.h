#pragma once
// Rules for where kinds of items exist or are offered.
#include "session/session.h"

namespace forms {
inline bool never() { return false; }
inline bool inMinnesota() { return StateSelector == Minnesota; }
inline bool inIowa() { return StateSelector == Iowa; }
inline bool outsideIowa() { return !inIowa(); }
// Minnesota and South Dakota have one ID number for a student, the other states two.
inline bool withOneId() { return StateSelector == Minnesota || StateSelector == SouthDakota; }
inline bool withTwoIds() { return !withOneId(); }
}  // namespace forms
