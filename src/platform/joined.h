#pragma once
// Joins lists end to end: Joined<Columns>({common, ofTheState}).
#include <initializer_list>

template <class List, class Parts = std::initializer_list<List>>
List Joined(const Parts& parts) {
  List all;
  for (const List& part : parts) all.insert(all.end(), part.begin(), part.end());
  return all;
}
