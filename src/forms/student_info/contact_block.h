#pragma once
// The items of a contact block, placed by one drop. Positions are relative to the drop.
#include <array>
#include <span>
#include <vector>

#include "forms/form_items.h"

struct ContactBlockField {
  const char *name, *label;  // of the stored field; on the form
  int row;                   // from the top, a quarter of an inch each; rows without a chosen field take no room
  int x, width, labelX, labelWidth;
};
extern const std::span<const ContactBlockField> ContactBlockFields;

struct ContactBlockChoices {
  std::vector<bool> fields;  // ordered as in ContactBlockFields
  int type = 0;              // whose: forms::ContactTypeName
  bool labels = true, lines = true;
};
std::vector<FormItem> ContactBlock(const ContactBlockChoices&, int group);
