#pragma once
// The 56 fields of MARSS lists: names, texts, and how their values are selected and sorted.
#include <functional>
#include <optional>
#include <span>

#include "lists/fields/field_kinds.h"
#include "session/rights.h"
#include "students/runs/student_run.h"

namespace marss {
struct ListedLine : RunStudent {
  MarssStatusLine line;
  bool showsRefNum = false;  // instead of the state number
};

// Fields that need special treatment. A field's number is its index in listFields().
struct ListFieldId {
  enum : int { None = -1, StudentID, Name, Grade, BirthDate = 5, SocialSecurity, Advisor = 8, Economic = 14 };
};

struct FieldValue {
  FieldKind kind;
  std::function<std::string(const ListedLine&)> text;
  std::function<FieldKey(const ListedLine&)> key;
};

// When a field makes a list show every status line, and not just a student's first. Each includes those before it.
enum class EveryLine { Never, IfPrinted, IfPrintedOrSelected };

struct MarssListField {
  const char *name, *heading;
  int width;
  FieldValue value;
  EveryLine everyLine = EveryLine::Never;
};

std::span<const MarssListField> listFields();
std::optional<int> listFieldNamed(std::string_view);
Right rightToShow(int field);
inline bool mayShowField(int field) { return MayRead(rightToShow(field)); }
inline FieldKind kindOf(int field) { return field < 0 ? FieldKind::None : listFields()[field].value.kind; }

// In its texts, a grade is the Grade number of a status line; "PS" is -1.
KeyRange rangeOfField(int field, std::string_view from, std::string_view to);
}  // namespace marss
