#pragma once

#include <chrono>
#include <filesystem>

namespace Client {

// Keeps a second client away from the player's data for as long as this one lives. The window of a
// client that ends is gone before its last data is kept, so whoever starts the game anew at once
// waits for it.
class DataLock {
 public:
  static constexpr std::chrono::seconds kPatience{3};

  explicit DataLock(const std::filesystem::path& folder,
                    std::chrono::milliseconds patience = kPatience);
  DataLock(const DataLock&) = delete;
  DataLock& operator=(const DataLock&) = delete;
  ~DataLock();

  bool IsTaken() const { return _isTaken; }

 private:
  int _file;
  bool _isTaken;  // by another client
};

}  // namespace Client
