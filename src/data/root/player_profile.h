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
  // Empty as long as there is none.
  std::string DisplayName() const;

 private:
  const DataRoot& _dataRoot;
};

}  // namespace Brannick::Data
