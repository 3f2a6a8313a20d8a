#include "app/panels/panels_open_guard.h"

#include <array>

#include "app/contract/alerts.h"
#include "app/contract/main_screen.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/root/follow_tables.h"
#include "data/tables/static/game_settings.h"
#include "framework/core/kernel/localization.h"
#include "model/player/current_player.h"

namespace Brannick::App {

PanelsOpenGuard::PanelsOpenGuard(ServiceLocator& services) : _services(services) {
  Data::FollowTables<Tables::GameSettings>(*services.DataRoot(), *this,
                                           &PanelsOpenGuard::UpdateLevels);
  UpdateLevels();
}

void PanelsOpenGuard::UpdateLevels() {
  const Tables::GameSettings& settings = _services.DataRoot()->GameSettings();
  _levels = {{PanelType::TowerPanel, settings.FeatureUnlockLevelTower()},
             {PanelType::Arena, settings.FeatureUnlockLevelArena()},
             {PanelType::Missions, settings.FeatureUnlockLevelMissions()},
             {PanelType::Portal, settings.FeatureUnlockLevelPortal()},
             {PanelType::Boss, settings.FeatureUnlockLevelTitanHunt()}};
  _exploreLevel = settings.FeatureUnlockLevelExplore();
  FlagsUpdated.Invoke({});
}

int32_t PanelsOpenGuard::CampaignNo() {
  return _services.DataRoot()->CurrentPlayer().GetLevelNo(Tables::LevelType::Campaign);
}

bool PanelsOpenGuard::IsPanelLocked(PanelType type, bool showAlert) {
  if (type == PanelType::Dialogue)
    return _services.DataRoot()->GameSettings().FeatureDialogue() == 0;
  const uint16_t* const level = _levels.Find(type);
  if (!level || (*level < kNeverLevel && CampaignNo() >= *level)) return false;
  if (showAlert) {
    ShowAlert(*level >= kNeverLevel ? "T_COMING_SOON" : "T_REACH_LEVEL_TO_OPEN", *level);
  }
  return true;
}

bool PanelsOpenGuard::IsPanelTabLocked(PanelType type, PanelTab tab) {
  const auto level = GetUnlockLevel(type, tab);
  return level && CampaignNo() < *level;
}

std::optional<uint16_t> PanelsOpenGuard::GetUnlockLevel(PanelType type,
                                                        std::optional<PanelTab> tab) {
  if (tab) {
    const bool isExplore = type == PanelType::MainScreen && *tab == MainScreenType::Explore;
    return isExplore ? std::optional(_exploreLevel) : std::nullopt;
  }
  const uint16_t* const level = _levels.Find(type);
  return level ? std::optional(*level) : std::nullopt;
}

void PanelsOpenGuard::ShowAlert(std::string_view tag, int32_t level) const {
  IPanelsManager* const panels = _services.PanelsManager();
  auto* const texts = _services.DataRoot()->Localization();
  if (!panels || !panels->AlertManager()) return;
  const std::array<Base::FormatArgument, 1> arguments{level};
  panels->AlertManager()->Show({texts ? texts->Translate(tag, arguments) : std::string(tag)});
}

}  // namespace Brannick::App
