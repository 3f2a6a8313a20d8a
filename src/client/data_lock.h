#pragma once

#include <filesystem>

namespace Client {

// Keeps a second client away from the player's data for as long as this one lives.
class DataLock {
 public:
  explicit DataLock(const std::filesystem::path& folder);
  DataLock(const DataLock&) = delete;
  DataLock& operator=(const DataLock&) = delete;
  ~DataLock();

  bool IsTaken() const { return _isTaken; }

 private:
  int _file;
  bool _isTaken;  // by another client
};

}  // namespace Client
