#pragma once

#include <chrono>
#include <filesystem>

namespace Client {

// Keeps a second client from using the same player data while this one is running. A client that
// quits closes its window before it has saved its last data. If the game is started again right
// away, the new client waits until the old one has ended.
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
