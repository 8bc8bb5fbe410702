#pragma once
// The fields that can be changed for many students at once.
#include <optional>
#include <string>
#include <vector>

#include "sql/connection.h"
#include "sql/names.h"

struct MassChangeField {
  enum Kind { Number, Date, Text, Credential };

  const char* name;    // in the dialog
  const char* plural;  // in messages
  const TableName* table;
  const char* column;
  Kind kind;
  std::string proposed = {};
  IntRange range = {};  // of a number; of a text its length
  std::string refused = {};
  bool hasDefault = false;          // it is never empty: 0 reads as the district's own
  const char* ofStudent = nullptr;  // a column of Students that follows the status lines
  bool ofMembers = false;           // who has left keeps his

  // What was typed as a value, and the text as messages show it. None: refused.
  std::optional<Value> valueOf(std::string& typed) const;
  bool isEmpty(const Value&) const;
};

std::vector<MassChangeField> MassChangeFields();  // of this state, for this user
