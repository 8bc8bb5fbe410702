#pragma once
// What all designed forms have in common on paper.
#include <array>
#include <functional>
#include <string>

#include "forms/form_items.h"
#include "platform/print.h"
#include "sql/tables/Sql_Contacts.h"

PageSetup PaperOf(const Form&);

// For a page procedure: calls `draw` for every item, in its font, with its place and the place of its words; then
// frames it. `sheet` is where the paper lies, as PrintJob.pageRect.
void drawForm(const Form&, const Rect& sheet, const std::function<void(const FormItem&, Rect outer, Rect text)>& draw);
// Tells which items the paper cuts off, if there are any.
void WarnOfItemsOffPaper(const Form&);
bool ShowsSecrets(const Form&);  // passwords or Social Security numbers: for PrivateFiles
// What looks alike on all sorts of forms: texts, shapes, the mailing label, and whatever has a value in the catalogue.
// Without values it is blank.
void drawItem(const Form&, const FormItem&, const Rect& outer, const Rect& text, const Rect& sheet, const FormValues*);
// Both are aligned as the item. What the user has typed stands whole, as the designer showed it. A value stays inside
// `text`, off its neighbours: it is set smaller if it has to be, and ends in "..." where even that is not enough.
void drawWords(const FormItem&, const Rect& text, std::string_view);
void drawValue(const FormItem&, const Rect& text, std::string_view);
// How far a long value may run on below its item, in design units: to the next item, frame or margin.
int roomBelow(const Form&, const FormItem&);
// A value, or the check box that stands for it.
void drawResultOrValue(const FormType&, const FormItem&, const Rect& text, std::string_view);
// At the left of the first line, in the font's size. What it takes of the width; 0: there is no room for it.
int DrawCheckboxGlyph(const Rect& text, bool checked);
Align AlignOf(const FormItem&);

// How often the items of a group fit into its box, side by side and one below the other, and how far apart, in design
// units. Surface and paper agree.
struct Repeats {
  int rows = 1, columns = 1;
  double stepX = 0, stepY = 0;
};
Repeats repeats(const Form&, const GroupPart&);
// The places of the repeats, column by column; n: 1 for the first one, which lies beside or below `first`. `dots`: of
// the drawing in a design unit.
void forRepeats(const Form&, const GroupPart&, const Rect& first, double dots,
                const std::function<void(int n, const Rect&)>& draw);

// The address behind the window of an envelope, and the mark where the sheet is folded.
using AddressLines = std::array<std::string, 3>;
AddressLines addressOf(const ContactRecord&);
void drawMailingLabel(const FormItem&, Rect text, const Rect& sheet, const AddressLines&);
