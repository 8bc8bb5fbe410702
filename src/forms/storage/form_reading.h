#pragma once
// What both ways of storing forms share when one is read: which kind an item's name means, what the user may not see,
// what the building doesn't have, and when a form is full.
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "forms/form_items.h"

namespace forms {

constexpr std::string_view CustomFieldPrefix = "<<Custom Field ";  // of CustomFieldKind

class FormReading {
 public:
  FormReading(const Form&, bool sameBuilding);
  bool identify(FormItem&, std::string_view name) const;  // false: the state or program has no such item
  void add(FormItem);                                     // tells the user what won't be shown
  std::vector<FormItem>& items() { return items_; }       // all that were added
  void finish(Form&);                                     // moves them to the form

 private:
  enum Place { Shown, Hidden, Dropped };
  Place placeOf(const FormItem&);

  const Form& form_;
  bool sameBuilding_;
  std::vector<FormItem> items_;
  std::vector<Place> places_;  // of each item
  int slots_ = 0;
  std::set<std::string> told_;
};

}  // namespace forms
