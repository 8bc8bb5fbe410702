#include "forms/report_cards/class_table.h"

#include <algorithm>
#include <array>

#include "forms/card_items.h"

namespace forms {
namespace {
constexpr std::string_view gradeSuffix = "Grade";
constexpr int firstPlace = 2;

// By scheme, from the left; an empty name is a gap. The field of "S1Ex" is "S1ExGrade", and its heading "Ex".
using Columns = std::array<std::string_view, 13>;
constexpr Columns columnsOfScheme[] = {
    {"", "Q1", "Q2", "S1Ex", "S1", "", "Q3", "Q4", "S2Ex", "S2", "", "YrEx", "Yr"},
    {"H1", "H2", "T1Ex", "T1", "H3", "H4", "T2Ex", "T2", "H5", "H6", "T3Ex", "T3", "Yr"},
    {"H1", "H2", "H3", "S1Ex", "S1", "H4", "H5", "H6", "S2Ex", "S2", "", "YrEx", "Yr"}};

Columns columnsOf(int scheme) {
  return scheme >= QtrQtrSem && scheme <= HexHexHexSem ? columnsOfScheme[scheme] : Columns{};
}

bool isField(const FormItem& item, std::string_view name) { return !Str_CompareNoCase(item.group.field, name); }

std::string_view columnOfField(std::string_view field) {  // "Q1" of "Q1Grade"; empty: not a grade
  if (field.size() <= gradeSuffix.size()) return "";
  const std::size_t length = field.size() - gradeSuffix.size();
  return Str_CompareNoCase(field.substr(length), gradeSuffix) ? "" : field.substr(0, length);
}
}  // namespace

std::vector<FormItem> ClassTable(const ClassFieldChoice& choice, int group) {
  std::vector<FormItem> items;
  const auto add = [&](int kind, const Rect& at) -> FormItem& {
    return items.emplace_back(FormItem{.kind = kind, .rect = at, .pointSize = 8, .alignment = AlignedLeft});
  };
  const auto addField = [&](std::string field, const Rect& at) {
    add(ReportCardForms.group, at).group = {group, choice.scheme, std::move(field)};
  };
  const auto forColumns = [&](auto&& place) {
    for (int left = 168; const std::string_view name : columnsOf(choice.scheme)) {
      if (choice.grades && !name.empty()) place(std::string(name), Rect{left, 1, left + 16, 14});
      left += 17;
    }
  };
  addField("BOX", {0, 0, 540, 180});
  if (choice.courseName) addField("Course Name", {1, 1, 73, 14});
  if (choice.teacher) addField("Teacher", {80, 1, 152, 14});
  forColumns([&](const std::string& name, const Rect& at) { addField(name + std::string(gradeSuffix), at); });
  forColumns([&](const std::string& name, const Rect& at) {
    add(ReportCardForms.text, moved(at, 0, -15)).text = name.ends_with("Ex") ? "Ex" : name;
  });
  if (choice.comment) addField("Comment", {389, 1, 533, 14});
  return items;
}

int PlaceOfGradeField(int scheme, std::string_view field) {
  const std::string_view name = columnOfField(field);
  const Columns columns = columnsOf(scheme);
  const auto found = std::ranges::find_if(columns, [&](std::string_view c) { return !Str_CompareNoCase(c, name); });
  return name.empty() || found == columns.end() ? 0 : firstPlace + static_cast<int>(found - columns.begin());
}

bool IsClassResult(const FormItem& item) { return isField(item, "BEN_RESULT") || isField(item, "STD_RESULT"); }
bool IsClassResultComment(const FormItem& item) { return isField(item, "BEN_COMMENT") || isField(item, "STD_COMMENT"); }

std::string ClassItem_SurfaceText(const FormItem& item) {
  if (item.group.field.empty()) return "??";
  if (IsClassResult(item)) return ResultLabel(item);
  if (IsClassResultComment(item)) return CommentLabel(item);
  const std::string_view column = columnOfField(item.group.field);
  return column.empty() ? "<<" + item.group.field + ">>" : std::string(column);
}

std::string ClassResult_Owner(const Form& form, const FormItem& item) {
  return IsClassResult(item) || IsClassResultComment(item) ? ResultOwner(form, item) : "";
}

}  // namespace forms
