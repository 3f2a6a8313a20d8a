#pragma once

#include <cstdint>
#include <string_view>

#include "app/contract/panels_manager.h"
#include "base/liveness.h"
#include "base/ordered_map.h"

namespace Brannick {
class ServiceLocator;
namespace Data {
class DataUpdatedEventArgs;
}
}  // namespace Brannick

namespace Brannick::App {

// Knows which features open at which level of the campaign.
class PanelsOpenGuard final : public IPanelsOpenGuard, public Base::Living {
 public:
  explicit PanelsOpenGuard(ServiceLocator& services);

  bool IsPanelLocked(PanelType type, bool showAlert) override;
  bool IsPanelTabLocked(PanelType type, PanelTab tab) override;
  std::optional<uint16_t> GetUnlockLevel(PanelType type, std::optional<PanelTab> tab) override;
  int32_t CampaignNo() override;

 private:
  // A feature with this level or a higher one isn't released yet.
  static constexpr uint16_t kNeverLevel = 999;

  void UpdateLevels();
  void ShowAlert(std::string_view tag, int32_t level) const;

  ServiceLocator& _services;
  Base::OrderedMap<PanelType, uint16_t> _levels;
  uint16_t _exploreLevel = 0;  // the explore tab is the only tab with an unlock level
};

}  // namespace Brannick::App
