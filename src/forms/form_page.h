#pragma once
// What all designed forms have in common on paper.
#include <array>
#include <functional>
#include <string>

#include "forms/form_items.h"
#include "platform/print.h"
#include "sql/tables/Sql_Contacts.h"

PageSetup PaperOf(const Form&);

// For a page procedure: calls `draw` for every item, in its font, with the item's area and its words' area; then frames
// it. `sheet` is the paper's area, such as PrintJob.pageRect.
void drawForm(const Form&, const Rect& sheet, const std::function<void(const FormItem&, Rect outer, Rect text)>& draw);
// Tells which items the paper cuts off, if there are any.
void WarnOfItemsOffPaper(const Form&);
bool ShowsSecrets(const Form&);  // passwords or Social Security numbers: for PrivateFiles
// Draws what looks alike on all forms: texts, shapes, the mailing label, and whatever has a value in the catalog.
// Without values, it is blank.
void drawItem(const Form&, const FormItem&, const Rect& outer, const Rect& text, const Rect& sheet, const FormValues*);
// Both are aligned like the item. Words that the user typed are drawn whole, as in the designer. A value stays inside
// `text`, away from its neighbors: it is drawn smaller if necessary, and ends in "..." if even that is not enough.
void drawWords(const FormItem&, const Rect& text, std::string_view);
void drawValue(const FormItem&, const Rect& text, std::string_view);
// How far a long value may run on below its item, in design units: to the next item, frame or margin.
int roomBelow(const Form&, const FormItem&);
// A value, or the check box that stands for it.
void drawResultOrValue(const FormType&, const FormItem&, const Rect& text, std::string_view);
// At the left of the first line, in the font's size. Returns the width that it takes; 0: there is no room.
int DrawCheckboxGlyph(const Rect& text, bool checked);
Align AlignOf(const FormItem&);

// How many times a group's items fit into its box, across and down, and how far apart, in design units. The surface and
// the paper agree.
struct Repeats {
  int rows = 1, columns = 1;
  double stepX = 0, stepY = 0;
};
Repeats repeats(const Form&, const GroupPart&);
// Calls `draw` for each repeat, column by column. `n` is 1 for the first repeat, next to or below `first`. `dots`: the
// drawing's dots per design unit.
void forRepeats(const Form&, const GroupPart&, const Rect& first, double dots,
                const std::function<void(int n, const Rect&)>& draw);

// The address for a window envelope, and the mark where the sheet is folded.
using AddressLines = std::array<std::string, 3>;
AddressLines addressOf(const ContactRecord&);
void drawMailingLabel(const FormItem&, Rect text, const Rect& sheet, const AddressLines&);
