#include "screens/home/campaign.h"

#include <algorithm>

#include "model/heroes/enemies_templates.h"
#include "model/player/current_player.h"

namespace Brannick::Ui {

uint16_t CampaignNo() {
  return SceneObject::Services().DataRoot()->CurrentPlayer().Get().NoCampaign();
}

std::vector<Model::RewardEntrySlot> ExtraRewardsOf(const Model::Level& level) {
  std::vector<Model::RewardEntrySlot> rewards;
  if (level.ExtraItem() != 0) {
    rewards.push_back({.ItemTemplateId = static_cast<uint16_t>(level.ExtraItem()),
                       .Amount = static_cast<uint32_t>(level.ExtraItemAmount())});
  }
  if (level.ExtraHero() != 0) {
    rewards.push_back({.HeroTemplateId = level.ExtraHero(), .Amount = level.ExtraHeroAmount()});
  }
  return rewards;
}

}  // namespace Brannick::Ui
