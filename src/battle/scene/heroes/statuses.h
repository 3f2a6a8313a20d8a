#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "battle/combat/heroes/status.h"
#include "battle/scene/heroes/hero_behaviour_base.h"
#include "ui/toolkit/pools/pooled_views.h"

namespace Platform {
class Sprite;
}
namespace Brannick::Setup {
class BattleStatusesCache;
struct VanticBattleGameConfig;
}  // namespace Brannick::Setup

namespace Brannick::BattleScene {

// The icon and description of a status, and the defaults that are shown if they are missing.
struct VanticStatusData {
  uint64_t IconId = 0;  // 0 for none
  std::string Description;
  std::shared_ptr<Platform::Sprite> DefaultIcon;
  std::string DefaultDescription;

  const std::string& Text() const { return Description.empty() ? DefaultDescription : Description; }
  void ShowIcon(Ostrel::Vantic::OstrelImage& image) const;
};

// Provides the icons and descriptions of one combatant's statuses.
class VanticStatusesManager {
 public:
  VanticStatusesManager(Battle::StatusesManager& statusesManager,
                        const Setup::VanticBattleGameConfig& config);

  std::vector<VanticStatusData> GetStatuses() const;
  VanticStatusData GetStatusData(const Battle::IStatus& status) const;

 private:
  Battle::StatusesManager& _statusesManager;
  Setup::BattleStatusesCache* _battleStatusesCache;
  std::shared_ptr<Platform::Sprite> _defaultIcon;
  std::string _defaultDescription;
  std::string _undispellableStatusDescription;
};

class VanticBattleStatusIcon : public ExtendedBehaviour {
 public:
  // Statuses that change the same property in the same direction share one icon.
  struct Kind {
    Battle::StatusChangeHeroPropertyType Property{};
    Battle::StatusType Type{};
    bool operator==(const Kind&) const = default;
  };
  static Kind KindOf(const Battle::IStatus& status) {
    return {status.StatusChangeHeroPropertyType(), status.StatusType()};
  }

  void Init(Kind kind, const VanticStatusData& data);
  void Clear();
  const Kind& ShownKind() const { return _kind; }
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Ostrel::Vantic::OstrelImage> _icon;

  // Set at run time, not by layouts.
  Kind _kind;
};

// Updates the row of status icons. Ignores an update that arrives after a newer one.
class RefreshStatusesBehaviour : public VanticHeroBehaviourBase<Battle::CommandRefreshStatuses> {
 public:
  void SetPool(VanticBattleHero::Pool pool);
  void ClearIcons();
  void UnSubscribeToCommandsManager() override;
  void Describe(Platform::Fields& fields) override;

 protected:
  void Show(const Battle::CommandRefreshStatuses& command) override;

 private:
  void Add(const Battle::IStatus& status);

  Platform::Handle<Platform::RectTransform> _statusesContainer;

  // Set at run time, not by layouts.
  Ui::PooledViews<VanticBattleStatusIcon> _icons;
  NewestRecord _newest;
};

}  // namespace Brannick::BattleScene
