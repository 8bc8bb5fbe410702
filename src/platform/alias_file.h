#pragma once
// The companion of a data file, with the same name plus ".rsc": folders that the user chose, each with a number and a
// name. Numbers are 1000 to 1019, 1100 to 1119 and 1200 to 1219.
#include "platform/files.h"

class AliasFile {
 public:
  OSErrorCode open(const fs::path&);  // the first `set` creates a missing file
  bool isOpen() const { return !path_.empty(); }

  std::optional<fs::path> folder(int id) const;
  std::string name(int id) const;
  OSErrorCode set(int id, const fs::path& folder, std::string_view name = {});
  OSErrorCode remove(int id);

 private:
  template <class Edit>
  OSErrorCode change(const Edit&);

  fs::path path_;
  ByteImage image_;
};
