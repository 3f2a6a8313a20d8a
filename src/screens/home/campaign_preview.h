#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "app/contract/scene_object.h"
#include "platform/scene/handle.h"
#include "ui/cards/items/item_slots.h"
#include "ui/toolkit/lists/grid_collection.h"

namespace Brannick::Model {
class EnemyTemplate;
}
namespace Platform {
class RectTransform;
}

// What awaits the player in the next battle of the campaign.
namespace Brannick::Ui {

class EnemyInstanceCard;
class SmallRewardEntryBehaviour;

// Bosses are larger.
class EnemyRosterGridCollectionSlot : public BasicGridCollectionSlot<Model::EnemyTemplate> {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetupItem(const ConfigPointer& config, const ItemPointer& enemy) override;

 private:
  Platform::Handle<EnemyInstanceCard> _enemyInstanceCard;
  Platform::Handle<Platform::RectTransform> _rect;
  float _bossScale = 1.2F;
  float _regularScale = 1;
};

// The first ones, bosses before all others.
class EnemyRosterGridCollection : public ShortCollectionOf<EnemyRosterGridCollectionSlot> {
 public:
  static constexpr size_t MAX_ALLOWED_ENEMIES_TO_SPAWN = 5;

  using ShortCollectionOf::Setup;
  void Setup(const Config& config, ItemsPointer enemies) override;
};

// A place of the set that goes into the battle.
class CampaignBattleBattleItemsGridCollectionSlot
    : public BasicGridCollectionSlot<InventoryItemSlot> {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetupItem(const ConfigPointer& config, const ItemPointer& item) override;

 private:
  Platform::Handle<InventorySlotGridItem> _item;
};
using CampaignBattleBattleItemsGridCollection =
    ShortCollectionOf<CampaignBattleBattleItemsGridCollectionSlot>;

// Enemies, the extra reward of the first victory and, where that leaves room, the items that the
// player takes along. The choice of his team shows all of them.
class CampaignBattlePreview : public SceneObject {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomOnEnable() override;

 private:
  void Refresh();
  void ShowItems(size_t places);

  Platform::Handle<EnemyRosterGridCollection> _enemies;
  std::vector<Platform::Handle<SmallRewardEntryBehaviour>> _rewards;
  Platform::Handle<CampaignBattleBattleItemsGridCollection> _items;
};

// What is heard when the player moves on to the next stretch of levels.
struct NextProvinceTransitionVoiceOverEntry {
  uint16_t LocationNo = 0;
  std::string Sound;

  void Describe(Platform::Fields& fields);
};

class NextProvinceTransitionVoiceOvers : public SceneObject {
 public:
  // Empty when there is none. The last entry of a location counts.
  std::string GetVoiceOver(uint16_t locationNo) const;
  void Describe(Platform::Fields& fields) override;

 private:
  std::vector<NextProvinceTransitionVoiceOverEntry> _entries;
};

}  // namespace Brannick::Ui
