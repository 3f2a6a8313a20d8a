#pragma once

#include <filesystem>

// As long as it lives nobody can write in the folder, not even root on this thread and those that
// it starts: as when the folder belongs to another user.
class LockedFolder {
 public:
  explicit LockedFolder(std::filesystem::path folder);
  LockedFolder(const LockedFolder&) = delete;
  ~LockedFolder();

 private:
  const std::filesystem::path _folder;
};
