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
  IntRange range = {};  // of a number, or of a text's length
  std::string refused = {};
  bool hasDefault = false;          // never empty: 0 means the district's own number
  const char* ofStudent = nullptr;  // a column of Students that gets the same value
  bool ofMembers = false;           // students who have left keep theirs

  // The value for what was typed, which becomes the text for messages. None: refused.
  std::optional<Value> valueOf(std::string& typed) const;
  bool isEmpty(const Value&) const;
};

std::vector<MassChangeField> MassChangeFields();  // of this state, for this user
