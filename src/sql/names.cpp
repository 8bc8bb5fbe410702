#include "sql/names.h"

#include <algorithm>
#include <cctype>
#include <vector>

#include "platform/text.h"

namespace {
std::vector<TableName*>& registry() {
  static std::vector<TableName*> names;
  return names;
}
std::string yearPart(int year) { return Fmt("%02d%02d_", year % 100, year % 100 + 1); }
std::string buildingPart(std::int32_t building) { return Fmt("%03d_", building); }
}  // namespace

std::string MakeYearTableName(std::string_view base, int year) { return yearPart(year).append(base); }
std::string MakeBuildingTableName(std::string_view base, std::int32_t building) {
  return buildingPart(building).append(base);
}
std::string MakeYearBuildingTableName(std::string_view base, int year, std::int32_t building) {
  return buildingPart(building) + MakeYearTableName(base, year);
}

std::string SqlName(std::string_view name) {
  std::string quoted = "`";
  for (const char c : name) quoted.append(c == '`' ? 2 : 1, c);
  return quoted + "`";
}

TableName::TableName(const char* base, Form form) : base_(base), form_(form), text_(base) {
  registry().push_back(this);
}

std::string TableName::made(int year, std::int32_t building) const {
  switch (form_) {
    case Form::Plain: return base_;
    case Form::Year: return MakeYearTableName(base_, year);
    case Form::Building: return MakeBuildingTableName(base_, building);
    case Form::YearBuilding:
    case Form::Settings: break;
  }
  return MakeYearBuildingTableName(base_, year, building);
}

std::span<TableName* const> AllTableNames() { return registry(); }

void RegisterTableNames(int year) {
  for (TableName* name : registry()) name->set(name->made(year, 0));
}

void RegisterBuildingTables(std::int32_t building, int year) {
  for (TableName* name : registry())
    if (name->form() == TableName::Form::Building || name->form() == TableName::Form::YearBuilding)
      name->set(name->made(year, building));
}

void RegisterSysInfoTables(std::int32_t building, int year) {
  for (TableName* name : registry())
    if (name->form() == TableName::Form::Settings) name->set(name->made(year, building));
}
