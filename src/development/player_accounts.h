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

// A test player. Whoever has the token plays as him, so it is never logged.
struct PlayerAccountData {
  uint64_t ID = 0;
  std::string Name;
  std::string LastActive;  // "2026-12-23T09:30:00Z"
  std::string Token;
  int32_t NoCampaign = 0;
  RECORD(ID, Name, LastActive, Token, NoCampaign);

  Data::ServerType ServerType = Data::ServerType::Dev;  // where he plays
};

// The players whom the servers of the developers know.
class PlayerAccounts final : public Base::Living {
 public:
  // One server after the other; one that fails is left out.
  void Download(const ServiceLocator& services, Base::Callback<void()> completed);
  // Those who have played on this device come first, and each time the last active ones.
  std::vector<PlayerAccountData> Sorted(std::span<const uint64_t> playedLocally) const;

 private:
  std::vector<PlayerAccountData> _accounts;
};

// In seconds since 1970; 0 for a text that is no time.
int64_t ParseTime(const std::string& text);

}  // namespace Brannick::Development
