#pragma once
// Window: the linked combo boxes in which a definition is chosen: subject area, standard, and so on. A change in one
// refills those that depend on it.
#include <vector>

#include "platform/basics.h"
#include "standards/sb_definitions.h"

struct SBLevel {
  ItemId item;
  SBKind kind;
  const char* any = nullptr;  // "All", "Any": a first entry, if there are others. Its ID is empty
};

class SBChoice {
 public:
  enum class Entries { Names, IdsAndNames };  // Names: instances are called "Grade 007" and "Course 012"
  enum class Gone { TakeFirst, Keep };        // an ID that no definition has. Keep: its box shows nothing

  // List parents before their children. A box without entries is gray.
  SBChoice(const SBDefinitions&, std::vector<SBLevel>, Entries);
  void start(const SBKey& = {}, Gone = Gone::TakeFirst);        // fills the boxes; an empty ID takes the first entry
  void prefer(const SBId& instance) { preferred_ = instance; }  // call before start: used instead of the first
  bool hit(ItemId);                                             // once for each hit. True: another entry was chosen

  const SBKey& key() const { return key_; }  // the ID of a box without entries is empty
  bool complete() const;                     // every box shows an entry

 private:
  struct Box : SBLevel {
    std::vector<SBId> ids = {};  // of its entries
    int chosen = 0;              // from 1
  };
  std::vector<SBDefinition> offered(const Box&) const;
  void fill(Box&, Gone);

  const SBDefinitions& definitions_;
  std::vector<Box> boxes_;
  Entries entries_;
  SBKey key_;
  SBId preferred_;
};
