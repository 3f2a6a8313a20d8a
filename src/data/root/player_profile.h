#pragma once

#include <cstdint>
#include <string>

namespace Brannick::Data {

class DataRoot;

class PlayerProfile {
 public:
  explicit PlayerProfile(const DataRoot& dataRoot) : _dataRoot(dataRoot) {}

  // 0 before the player has logged in.
  uint64_t PlayerID() const;
  // Empty if the player has no name yet.
  std::string DisplayName() const;

 private:
  const DataRoot& _dataRoot;
};

}  // namespace Brannick::Data
