#pragma once

#include <filesystem>

// Makes a folder read-only during this object's lifetime, as if it belonged to another user. This
// also holds for root, on this thread and on threads that it starts.
class LockedFolder {
 public:
  explicit LockedFolder(std::filesystem::path folder);
  LockedFolder(const LockedFolder&) = delete;
  ~LockedFolder();

 private:
  const std::filesystem::path _folder;
};
