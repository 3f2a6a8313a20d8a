#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace Ostrel::Vantic::Ports {

struct BusinessEvent {
  std::string Currency;
  int32_t AmountInCents = 0;
  std::string ItemType;
  std::string ItemId;
  std::string CartType;
  std::string Receipt;
  std::string Signature;
};

// The service that analyses the game's revenue.
class IGameAnalytics {
 public:
  struct Keys {
    std::string Game;
    std::string Secret;
  };

  virtual ~IGameAnalytics() = default;
  // Without keys, the service uses those from its own settings.
  virtual void Initialize(const std::optional<Keys>& keys) = 0;
  virtual void AddBusinessEvent(const BusinessEvent& event) = 0;
};

}  // namespace Ostrel::Vantic::Ports
