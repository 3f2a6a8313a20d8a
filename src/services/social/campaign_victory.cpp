/*
 * Keeps the campaign level of the last battle screen and a win flag that, once set, stays set
 * until the owner replaces the object.
 */
#include "services/social/campaign_victory.h"

#include "app/contract/panel_behaviour.h"
#include "app/contract/panel_instance.h"
#include "battle/setup/records/battle_game_config.h"

namespace Brannick {

void CampaignVictory::Follow(const PanelInstance& panel) {
  _hasWon |= panel.Type() == PanelType::BattleVictory;
  if (panel.Type() != PanelType::Battle || !panel.PanelBehaviour()) return;
  const auto battle = panel.PanelBehaviour()->SetupConfig()->Find<Setup::VanticBattleGameConfig>();
  // Drops the earlier level first, so a battle outside the campaign leaves none.
  _level.reset();
  if (battle && battle->LevelType == Tables::LevelType::Campaign) _level = battle->LevelNo;
}

}  // namespace Brannick
