#include "screens/home/campaign_preview.h"

#include <algorithm>
#include <ranges>

#include "base/format.h"
#include "data/tables/player/inventory.h"
#include "model/heroes/enemies_templates.h"
#include "model/items/battle_sets.h"
#include "model/levels/levels.h"
#include "model/player/current_player.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/rect_transform.h"
#include "screens/home/campaign.h"
#include "services/log/glog.h"
#include "ui/cards/rewards/reward_cards.h"
#include "ui/cards/rewards/reward_entry.h"
#include "ui/toolkit/heroes/hero_cards.h"
#include "ui/toolkit/screen/follow_tables.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<EnemyRosterGridCollectionSlot, EnemyRosterGridCollection,
                           CampaignBattleBattleItemsGridCollectionSlot, CampaignBattlePreview,
                           NextProvinceTransitionVoiceOvers>
    registered;
const Platform::Registered<CampaignBattleBattleItemsGridCollection> registeredItems(
    "CampaignBattleBattleItemsGridCollection");

}  // namespace

void EnemyRosterGridCollectionSlot::SetupItem(const ConfigPointer&, const ItemPointer& enemy) {
  _enemyInstanceCard->Setup(enemy);
  if (!_rect) return;
  const float scale = enemy->Data().IsBoss() ? _bossScale : _regularScale;
  _rect->SetAnchoredPosition({0, 0});
  _rect->SetLocalScale({scale, scale, 1});
}

void EnemyRosterGridCollectionSlot::Describe(Platform::Fields& fields) {
  BasicGridCollectionSlot::Describe(fields);
  fields(FIELDS(_enemyInstanceCard, _bossScale, _regularScale));
  fields.Optional(FIELDS(_rect));
}

void EnemyRosterGridCollection::Setup(const Config& config, ItemsPointer enemies) {
  const auto shown = std::make_shared<Items>(enemies ? *enemies : Items());
  std::erase(*shown, nullptr);
  std::ranges::stable_partition(*shown, [](const auto& enemy) { return enemy->Data().IsBoss(); });
  shown->resize(std::min(shown->size(), MAX_ALLOWED_ENEMIES_TO_SPAWN));
  GLog::Info(Base::Format("Setting up Enemy Roster Collection with {0} items", shown->size()),
             this);
  ShortCollectionOf::Setup(config, shown);
}

void CampaignBattleBattleItemsGridCollectionSlot::SetupItem(const ConfigPointer&,
                                                            const ItemPointer& item) {
  _item->Setup(item);
}

void CampaignBattleBattleItemsGridCollectionSlot::Describe(Platform::Fields& fields) {
  BasicGridCollectionSlot::Describe(fields);
  fields.SameObject(FIELDS(_item));
}

void CampaignBattlePreview::CustomAwake() {
  SceneObject::CustomAwake();
  FollowTables<Tables::Player, Tables::PlayerItemRef>(*this, &CampaignBattlePreview::Refresh, true);
}

void CampaignBattlePreview::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  Refresh();
}

void CampaignBattlePreview::Refresh() {
  Data::DataRoot& data = *Services().DataRoot();
  const uint16_t next = CampaignNo();
  const auto level = data.Levels().TryGetLevel(Tables::LevelType::Campaign, next);
  _enemies->Setup(level ? level->GetEnemies() : EnemyRosterGridCollection::Items());
  const bool isRewardLeft = level && data.CurrentPlayer().Get().NoCampaignReward() < next;
  const auto rewards =
      isRewardLeft ? ExtraRewardsOf(*level) : std::vector<Model::RewardEntrySlot>();
  ShowOnCards(rewards, _rewards);
  ShowItems(_rewards.size() - std::min(rewards.size(), _rewards.size()));
}

void CampaignBattlePreview::ShowItems(size_t places) {
  CampaignBattleBattleItemsGridCollection::Items items;
  for (const auto& place : Services().DataRoot()->BattleSets().Sets().front().Slots())
    if (!place.IsEmpty() && items.size() < places)
      items.push_back(std::make_shared<InventoryItemSlot>(place.Item()));
  _items->Setup(std::move(items));
}

void CampaignBattlePreview::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_enemies, _rewards, _items));
}

void NextProvinceTransitionVoiceOverEntry::Describe(Platform::Fields& fields) {
  fields(FIELDS(LocationNo, Sound));
}

std::string NextProvinceTransitionVoiceOvers::GetVoiceOver(uint16_t locationNo) const {
  for (const auto& entry : std::views::reverse(_entries))
    if (entry.LocationNo == locationNo) return entry.Sound;
  return {};
}

void NextProvinceTransitionVoiceOvers::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_entries));
}

}  // namespace Brannick::Ui
