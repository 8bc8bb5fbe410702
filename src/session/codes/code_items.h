#pragma once
// Window: combo boxes that list codes.
#include <memory>

#include "platform/fields.h"
#include "session/codes/code_table.h"

// The text as combo boxes show it: ; ^ ! < / ( become hyphens, and a leading hyphen becomes a blank.
std::string Combo_Text(std::string_view);

void Combo_Fill(ItemId, const CodeList&);
void Combo_Fill(ItemId, const std::vector<std::string>& texts);
void FillBuildingCombo(ItemId, bool withDistrict);  // in the order of BuildingTable

// What a combo box offers for a record with this code.
struct CodeChoices {
  std::function<const CodeList&(int code)> of;

  CodeChoices(const CodeTable& table) : of([&table](int) -> const CodeList& { return table(); }) {}
  CodeChoices(const CodeList& (*list)()) : of([list](int) -> const CodeList& { return list(); }) {}
  CodeChoices(const CodeList& (*list)(int code)) : of(list) {}
};

class CodeBox {  // remembers what it shows
 public:
  explicit CodeBox(ItemId item) : item_(item) {}
  void Show(const CodeList&, int position);
  bool Choose(int& code);  // false: the choice has not changed

 private:
  ItemId item_;
  const CodeList* list_ = nullptr;
  int position_ = 0;
};

// The member holds the code, or its text. A value that no row has stays until the user chooses another.
template <class Rec, class T>
Field<Rec> Field_Code(ItemId item, T Rec::*member, CodeChoices choices) {
  const auto box = std::make_shared<CodeBox>(item);
  return {.item = item,
          .show =
              [=](const Rec& r) {
                if constexpr (std::integral<T>) {
                  const CodeList& list = choices.of(r.*member);
                  box->Show(list, list.index(r.*member));
                } else {
                  const CodeList& list = choices.of(0);
                  box->Show(list, list.indexOfText(r.*member));
                }
              },
          .take =
              [=](Rec& r) {
                int code;
                if (!box->Choose(code)) return true;
                if constexpr (std::integral<T>)
                  r.*member = static_cast<T>(code);
                else
                  r.*member = choices.of(0).text(code);
                return true;
              }};
}
