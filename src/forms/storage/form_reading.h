#pragma once
// What both ways to store forms have in common when one is read: which kind an item's name means, what the user may not
// see, and when a form is full.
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
  bool identify(FormItem&, std::string_view name) const;  // false: state or program don't know such an item
  void add(FormItem);                                     // or leaves it out and tells the user why
  std::vector<FormItem> finish();

 private:
  bool refuses(const FormItem&);

  const Form& form_;
  bool sameBuilding_;
  std::vector<FormItem> items_;
  int slots_ = 0;
  std::set<std::string> told_;
};

}  // namespace forms
