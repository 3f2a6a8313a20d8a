#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "app/contract/forward.h"
#include "base/callback.h"
#include "base/liveness.h"
#include "base/record.h"
#include "data/root/network_settings.h"

namespace Brannick::Development {

// A test player. Anyone who has the token can play as him, so it must never be logged.
struct PlayerAccountData {
  uint64_t ID = 0;
  std::string Name;
  std::string LastActive;  // "2026-12-23T09:30:00Z"
  std::string Token;
  int32_t NoCampaign = 0;
  RECORD(ID, Name, LastActive, Token, NoCampaign);

  Data::ServerType ServerType = Data::ServerType::Dev;  // of the server on which he plays
};

// The players on the developers' servers.
class PlayerAccounts final : public Base::Living {
 public:
  // Asks one server after the other, and leaves out those that fail.
  void Download(const ServiceLocator& services, Base::Callback<void()> completed);
  // Returns the players who have played on this device, followed by the others. In both groups,
  // those who were active last come first.
  std::vector<PlayerAccountData> Sorted(std::span<const uint64_t> playedLocally) const;

 private:
  std::vector<PlayerAccountData> _accounts;
};

// Returns seconds since 1970, or 0 if the text isn't a time.
int64_t ParseTime(const std::string& text);

}  // namespace Brannick::Development
