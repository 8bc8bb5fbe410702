#pragma once
// How many rows the locking reads of the open transaction have found. The server locks rows, not their places: a
// program that does not ask for the place may add one meanwhile, and whoever replaces them all would delete it unseen.
#include <cstdint>
#include <optional>
#include <string>

class Connection;

namespace locked_rows {
void note(const Connection&, const std::string& table, const std::string& which, std::int64_t rows);
// None: nobody has read and locked them, or this program has changed the table since.
std::optional<std::int64_t> find(const Connection&, const std::string& table, const std::string& which);
}  // namespace locked_rows
