#pragma once
// For commands whose files hold passwords or Social Security numbers: as long as it lives, only the owner can read the
// files that File_Replace writes, also while they are being written.
class PrivateFiles {
 public:
  explicit PrivateFiles(bool needed = true);
  ~PrivateFiles();
  PrivateFiles(const PrivateFiles&) = delete;
  PrivateFiles& operator=(const PrivateFiles&) = delete;

 private:
  bool before_;
};
