#include "forms/report_cards/report_card_page.h"

#include <algorithm>
#include <numeric>

#include "forms/card_items.h"
#include "forms/form_page.h"
#include "forms/form_values.h"
#include "forms/report_cards/class_table.h"
#include "grades/report_cards/card_run.h"
#include "standards/sb_definitions.h"

using namespace forms;

namespace {
std::string GetHonorRollText(std::string text, std::string_view level) {
  constexpr std::string_view mark = "<<Honor Roll>>";
  const std::size_t at = text.find(mark);
  return at == text.npos ? text : text.replace(at, mark.size(), level);
}

// Draws the texts one below the other: within the item if all fit, otherwise each in an area of the item's size.
void drawStacked(const FormItem& item, Rect place, std::span<const std::string> texts) {
  const TextMetrics font = Text_GetMetrics();
  std::vector<int> heights;
  for (const std::string& text : texts)
    heights.push_back(static_cast<int>(Text_WrapToWidth(place.width(), text).size()) * (font.ascent + font.descent));
  const bool fits = std::accumulate(heights.begin(), heights.end(), 0) <= place.height();
  for (std::size_t n = 0; n < texts.size(); ++n) {
    drawWords(item, place, texts[n]);
    place = moved(place, 0, fits ? heights[n] : place.height());
  }
}

void drawHonorRolls(const FormItem& item, const Rect& place, std::vector<std::string> levels) {
  for (std::string& level : levels) level = GetHonorRollText(*item.text, level);
  drawStacked(item, place, levels);
}

std::vector<const CardLine*> linesOfScheme(const Card& card, int scheme) {
  if (scheme < QtrQtrSem || scheme > HexHexHexSem) return {};
  return linesOfGrid(card.lines, CardGrids[static_cast<std::size_t>(scheme)]);
}

// None: the course does not run in the item's term, and gets no check box either.
std::optional<std::string> resultInCourse(const CardValues& card, const FormItem& item, const CardLine& line) {
  const auto runsThen = [&](TermType section) {
    return section != Term::None &&
           (item.sb.term.empty() || TermEndsWithin(section, TermTypeOfShortName(item.sb.term)));
  };
  if (std::ranges::none_of(line.term, runsThen)) return {};
  SBItemReference sb = item.sb;
  sb.instance = SBInstance{.course = true, .number = line.course}.id();
  return IsClassResult(item) ? ResultText(card, sb) : ResultComment(card, sb);
}

std::string fieldText(const GroupPart& group, int gradePlace, const CardLine& line) {
  if (gradePlace) return line.byPlace()[static_cast<std::size_t>(gradePlace)];
  if (!Str_CompareNoCase(group.field, "Course Name")) return line.printedName();
  if (!Str_CompareNoCase(group.field, "Teacher")) return line.teacher;
  return !Str_CompareNoCase(group.field, "Comment") ? line.comment : "";
}

// One field of a class table, for as many of the student's courses as the box has rows.
void drawClassColumn(const Form& form, const FormItem& item, const Rect& outer, const Rect& text,
                     const CardValues& card) {
  if (IsBox(form.type, item)) return;
  const std::vector<const CardLine*> lines = linesOfScheme(*card.grades, item.group.type);
  const bool rule = IsLine(form.type, item), words = IsTextItem(form.type, item),
             standards = IsClassResult(item) || IsClassResultComment(item);
  const int gradePlace = PlaceOfGradeField(item.group.type, item.group.field);
  const auto draw = [&](int row, const Rect& at) {
    const CardLine* line = row < std::ssize(lines) ? lines[static_cast<std::size_t>(row)] : nullptr;
    if (words && (line || row == 0)) drawWords(item, at, item.text.value_or(""));
    if (words || !line) return;
    if (rule)
      Rect_Fill(at, PenBlack);
    else if (const auto value =
                 standards ? resultInCourse(card, item, *line) : fieldText(item.group, gradePlace, *line))
      drawResultOrValue(form.type, item, at, *value);
  };
  draw(0, rule ? outer : text);
  forRepeats(form, item.group, rule ? outer : text, PrintJob.pixelsPerInchX / FormUnitsPerInch, draw);
}
}  // namespace

bool HasRoomForCourses(const Form& form, const Card& card) {
  return std::ranges::all_of(form.items, [&](const FormItem& item) {
    if (!IsBox(form.type, item)) return true;
    const Repeats room = repeats(form, item.group);
    return std::ssize(linesOfScheme(card, item.group.type)) <= room.rows * room.columns;
  });
}

std::string CourseWithoutTable(const Form& form, const Card& card) {
  const auto hasTable = [&](int scheme) {
    return std::ranges::any_of(
        form.items, [&](const FormItem& item) { return IsBox(form.type, item) && item.group.type == scheme; });
  };
  constexpr int schemes[] = {QtrQtrSem, HexHexTri, HexHexHexSem};
  if (std::ranges::none_of(schemes, hasTable)) return "";
  for (const int scheme : schemes)
    if (const auto lines = linesOfScheme(card, scheme); !lines.empty() && !hasTable(scheme))
      return lines.front()->printedName();
  return "";
}

void RenderReportCardForm(const Form& form, const Rect& sheet, const FormValues& values,
                          std::span<const std::string> messages) {
  drawForm(form, sheet, [&](const FormItem& item, const Rect& outer, const Rect& text) {
    if (item.kind == form.type.group)
      drawClassColumn(form, item, outer, text, *values.card);
    else if (item.kind == HonorRollKind && item.text)
      drawHonorRolls(item, text, values.card->grades->figures.honorRolls);
    else if (item.kind == MessagesKind)
      drawStacked(item, text, messages);
    else
      drawItem(form, item, outer, text, sheet, &values);
  });
}
