#pragma once
// For commands whose files contain passwords or Social Security numbers. While it exists, only the owner can read the
// files that File_Replace writes, even while they are being written.
class PrivateFiles {
 public:
  explicit PrivateFiles(bool needed = true);
  ~PrivateFiles();
  PrivateFiles(const PrivateFiles&) = delete;
  PrivateFiles& operator=(const PrivateFiles&) = delete;

 private:
  bool before_;
};
