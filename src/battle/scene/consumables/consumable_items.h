#pragma once

#include <vector>

#include "app/contract/scene_object.h"
#include "battle/engine/core/battle_commands.h"
#include "battle/scene/hud/draw_order_changer.h"
#include "battle/scene/screen/battle_part.h"
#include "ui/cards/screens.h"

namespace Ostrel::Vantic {
class OstrelImage;
}
namespace Platform {
class RectTransform;
}
namespace Brannick::Model {
class BattleSetModel;
class ItemInstance;
}  // namespace Brannick::Model
namespace Brannick::Setup {
class VanticBattleConsumableData;
}
namespace Brannick::Ui {
class BattleConsumableTooltip;
class ItemTooltipOpener;
class MultiSwitch;
class TextSetter;
}  // namespace Brannick::Ui

namespace Brannick::BattleScene {

// A slot in the bar with the player's battle items.
class VanticBattleConsumableItem : public SceneObject {
 public:
  using Action = Base::Callback<void()>;

  // Sets up the slot for the fight. `info` is null if the slot is empty.
  void Init(BattleScene::VanticGameController& controller, Battle::BattleConsumableInfo* info,
            Action onClick);
  // Sets up the slot for the preview before the fight, with an item from the player's battle set.
  // `item` is null if the slot is empty.
  void PreBattleInit(const Model::ItemInstance* item, Action onClick);
  void Leave();

  // Null if the slot is empty, and before the fight.
  Battle::BattleConsumableItem* Item() const;
  Ui::BattleItem Description() const;
  void OnClick();
  void Describe(Platform::Fields& fields) override;

 private:
  bool UsedBattleConsumable(const Battle::CommandUsedBattleConsumable& command);
  void Show(uint64_t fileId, uint32_t count);
  void UpdateCount();

  Platform::Handle<Ostrel::Vantic::OstrelImage> _icon;
  Platform::Handle<Ui::TextSetter> _countTextSetter;
  Platform::Handle<Ui::MultiSwitch> _slotEmptySwitch;
  // On before the fight, when an empty slot can be filled.
  Platform::Handle<Ui::MultiSwitch> _showEmptySlotIconSwitch;
  Platform::Handle<Ui::MultiSwitch> _noItemsLeftSwitch;
  Platform::Handle<Ui::ItemTooltipOpener> _itemTooltipOpener;  // active before the fight

  // Set at run time, not by layouts.
  Battle::BattleConsumableInfo* _info = nullptr;
  const Setup::VanticBattleConsumableData* _vanticBattleConsumableData = nullptr;
  uint32_t _count = 0;
  Action _onClickAction;
};

// Marks a possible target of the chosen item. A tap selects the target, and another tap deselects
// it.
class VanticBattleConsumableMarker : public SceneObject {
 public:
  void Init(Battle::ISkillTarget& target, const Platform::RectTransform& place,
            Base::Callback<void()> onClick);
  // Draws the frame around the whole grid item. If an item covers several slots, each slot has a
  // marker, but their frames coincide and look like one.
  void Frame(const Platform::RectTransform& item) const;
  Battle::ISkillTarget& Target() const { return *_target; }
  bool IsPicked() const { return _isPicked; }
  void OnClick();
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Ui::MultiSwitch> _pickedSwitch;
  Platform::Handle<Platform::RectTransform> _frame;

  // Set at run time, not by layouts.
  Battle::ISkillTarget* _target = nullptr;
  Base::Callback<void()> _onClickAction;
  bool _isPicked = false;
};

// The bar with the player's battle items. Before the fight, a tap opens the editor of the battle
// set. In the fight, the player chooses an item and then its targets.
class VanticBattleConsumableItems : public SceneObject, public IBattlePart {
 public:
  void PreBattleInit(BattleScene::VanticGameController& controller) override;
  void Init(BattleScene::VanticGameController& controller) override;
  void ReturnToPool() override;
  void ResumePreBattle() override { ShowBattleSet(); }
  void OnBattleStart() override;
  void OnHide() override { OnClickCancel(); }
  void OnPlayerAction() override { OnClickCancel(); }
  Platform::Transform* FindCaster(const Battle::ISkillCaster& caster) const override;

  // Returns null if the item isn't in the bar.
  VanticBattleConsumableItem* GetVanticBattleConsumableItem(const Battle::ISkillCaster* item) const;
  bool IsPickingTargets() const { return static_cast<bool>(_activeVanticBattleConsumableItem); }
  void OnClickCancel();
  bool IsBarShown() const;
  // Hides the bar. The fight shows it again, in another position.
  void HideBar() const;
  void Describe(Platform::Fields& fields) override;

 private:
  void ShowBattleSet();
  void OpenBattleSetsEditor();
  // Puts battle items into the empty slots of the player's battle set. Does this only once for each
  // slot, so a slot that the player empties later stays empty.
  void FillEmptyPlaces() const;
  // Returns the battle item with the fewest stars that isn't in the set yet, or null.
  static std::shared_ptr<Model::ItemInstance> GetConsumableItem(const Model::BattleSetModel& set);
  // Whether the player has a battle item, or has ever had one.
  static bool HasBattleItemsInInventory();
  void ShowBar() const;
  // Returns the items in the order of the battle set.
  std::vector<Battle::BattleConsumableInfo*> GetSortedBattleItems() const;
  void OnClick(VanticBattleConsumableItem& view);
  void SpawnMarkerInstance(Battle::ISkillTarget& target);
  void OnPicked();
  void UseBattleConsumable(Battle::SkillTargetsList targets);

  std::vector<Platform::Handle<VanticBattleConsumableItem>> _slots;
  Platform::Handle<Platform::GameObject> _bar;
  // The upper edge of the buttons at the bottom of the screen, as a fraction of the screen's
  // height. In the preview, the bar is above these buttons.
  float _edgeBeforeFight = 0.082F;
  float _heightBeforeFight = 42;
  float _heightInFight = 45;
  Platform::Handle<Platform::GameObject> _activeConsumable;  // shown while the player picks targets
  Platform::Handle<Platform::RectTransform> _markersContainer;
  Platform::Handle<Ui::BattleConsumableTooltip> _battleConsumableTooltip;
  int _highlightedSortingOrder = 11000;

  // Set at run time, not by layouts.
  BattleScene::VanticGameController* _controller = nullptr;
  Platform::Handle<VanticBattleConsumableItem> _activeVanticBattleConsumableItem;
  std::vector<Platform::Handle<VanticBattleConsumableMarker>> _markers;
  size_t _validTargetsCount = 0;
  DrawOrderChanger _drawOrderChanger;
};

}  // namespace Brannick::BattleScene
