#include "forms/student_info/contact_block.h"

#include <iterator>
#include <set>

#include "forms/student_info/contact_fields.h"

namespace {
constexpr int rowHeight = 18, textHeight = 15, firstRow = 3;

// Phones by position and by type share their rows: a block has one or the other.
constexpr ContactBlockField fields[] = {
    {"Phone1", "Phone 1", 5, 56, 131, 6, 50},
    {"Phone2", "Phone 2", 6, 56, 131, 6, 50},
    {"Phone3", "Phone 3", 7, 56, 131, 6, 50},
    {"Phone4", "Phone 4", 8, 56, 131, 6, 50},
    {"Phone5", "Phone 5", 9, 56, 131, 6, 50},
    {"Phone6", "Phone 6", 10, 56, 131, 6, 50},
    {"Phone7", "Phone 7", 11, 56, 131, 6, 50},
    {"Phone8", "Phone 8", 12, 56, 131, 6, 50},
    {"Phone1 Descr", "Ph1 Descr", 5, 256, 108, 189, 65},
    {"Phone2 Descr", "Ph2 Descr", 6, 256, 108, 189, 65},
    {"Phone3 Descr", "Ph3 Descr", 7, 256, 108, 189, 65},
    {"Phone4 Descr", "Ph4 Descr", 8, 256, 108, 189, 65},
    {"Phone5 Descr", "Ph5 Descr", 9, 256, 108, 189, 65},
    {"Phone6 Descr", "Ph6 Descr", 10, 256, 108, 189, 65},
    {"Phone7 Descr", "Ph7 Descr", 11, 256, 108, 189, 65},
    {"Phone8 Descr", "Ph8 Descr", 12, 256, 108, 189, 65},
    {"PhoneHome", "Home Phone", 5, 78, 108, 6, 72},
    {"PhoneWork1", "Work Phone1", 6, 78, 108, 6, 72},
    {"PhoneWork2", "Work Phone2", 7, 78, 108, 6, 72},
    {"PhoneCell1", "Cell Phone1", 8, 78, 108, 6, 72},
    {"PhoneCell2", "Cell Phone2", 9, 78, 108, 6, 72},
    {"PhHome Descr", "HmPh Descr", 5, 256, 108, 189, 65},
    {"PhWork1 Descr", "WkPh1 Descr", 6, 256, 108, 189, 65},
    {"PhWork2 Descr", "WkPh2 Descr", 7, 256, 108, 189, 65},
    {"PhCell1 Descr", "CPh1 Descr", 8, 256, 108, 189, 65},
    {"PhCell2 Descr", "CPh2 Descr", 9, 256, 108, 189, 65},
    {"Email", "Email(s)", 14, 78, 286, 6, 72},
    {"Password", "Password", 15, 78, 144, 6, 72},
    {"Mailings", "Mailings", 10, 288, 29, 230, 54},
    {"Reports", "Reports", 11, 288, 29, 230, 54},
    {"Type", "Type", 0, 36, 54, 6, 29},
    {"Relation", "Relation", 0, 164, 72, 108, 54},
    {"Name", "Name", 1, 78, 180, 6, 72},
    {"Address", "Address Line 1", 2, 78, 180, 6, 72},
    {"Address2", "Address Line 2", 3, 78, 180, 6, 72},
    {"City, State Zip", "City, State Zip", 4, 78, 180, 6, 72},
    {"City", "City", 4, 37, 94, 6, 29},
    {"State", "State", 4, 177, 50, 138, 36},
    {"Zip", "Zip", 4, 277, 50, 230, 43},
};
}  // namespace

const std::span<const ContactBlockField> ContactBlockFields = fields;

std::vector<FormItem> ContactBlock(const ContactBlockChoices& choices, int group) {
  std::vector<FormItem> items;
  const auto add = [&](const std::string& field, const Rect& at, std::optional<std::string> text = {}) {
    items.push_back({.kind = StuInfoForms.group,
                     .rect = at,
                     .alignment = AlignedLeft,
                     .text = std::move(text),
                     .group = {group, choices.type, field}});
  };
  std::vector<ContactBlockField> chosen;
  std::set<int> rows;
  for (std::size_t n = 0; n < ContactBlockFields.size() && n < choices.fields.size(); ++n)
    if (choices.fields[n]) rows.insert(chosen.emplace_back(fields[n]).row);
  const auto forChosen = [&](auto&& place) {  // rows without a field take no room
    for (const ContactBlockField& f : chosen)
      place(f, firstRow + static_cast<int>(std::distance(rows.begin(), rows.find(f.row))) * rowHeight);
  };
  add("BOX", {0, 0, 396, 302});
  const std::string ofType = " (" + forms::ContactTypeShortName(choices.type) + ")";
  forChosen([&](const ContactBlockField& f, int top) {
    add(f.name + ofType, {f.x, top, f.x + f.width, top + textHeight});
  });
  if (choices.labels)
    forChosen([&](const ContactBlockField& f, int top) {
      add("TXT", {f.labelX, top, f.labelX + f.labelWidth, top + textHeight}, f.label);
    });
  if (choices.lines)
    forChosen([&](const ContactBlockField& f, int top) {
      const int under = top + textHeight + 1;
      add("LINE", {f.x, under, f.x + f.width, under + 1});
    });
  return items;
}
