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

// A preview of the next battle of the campaign.
namespace Brannick::Ui {

class EnemyInstanceCard;
class SmallRewardEntryBehaviour;

// An enemy of the battle. Bosses are larger.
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

// Shows the first few enemies. Bosses come before all others.
class EnemyRosterGridCollection : public ShortCollectionOf<EnemyRosterGridCollectionSlot> {
 public:
  static constexpr size_t MAX_ALLOWED_ENEMIES_TO_SPAWN = 5;

  using ShortCollectionOf::Setup;
  void Setup(const Config& config, ItemsPointer enemies) override;
};

// An item that the player takes into the battle.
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

// Shows the enemies, the extra rewards of the first victory and, if there is room left, the items
// that the player takes along. The screen where he chooses his team shows all items.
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

// The sound for the player's arrival at the next block of levels.
struct NextProvinceTransitionVoiceOverEntry {
  uint16_t LocationNo = 0;
  std::string Sound;

  void Describe(Platform::Fields& fields);
};

class NextProvinceTransitionVoiceOvers : public SceneObject {
 public:
  // Returns the sound for the player's arrival at this campaign level, or an empty string if there
  // is none. If a level has several entries, the last one counts.
  std::string GetVoiceOver(uint16_t locationNo) const;
  void Describe(Platform::Fields& fields) override;

 private:
  std::vector<NextProvinceTransitionVoiceOverEntry> _entries;
};

}  // namespace Brannick::Ui
