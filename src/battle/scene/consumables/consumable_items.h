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

// One place of the player's battle items.
class VanticBattleConsumableItem : public SceneObject {
 public:
  using Action = Base::Callback<void()>;

  // In the fight; the item may be missing.
  void Init(BattleScene::VanticGameController& controller, Battle::BattleConsumableInfo* info,
            Action onClick);
  // Before it, from the player's battle set.
  void PreBattleInit(const Model::ItemInstance* item, Action onClick);
  void Leave();

  // Null for an empty place.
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
  Platform::Handle<Ui::MultiSwitch> _showEmptySlotIconSwitch;  // before the fight it can be filled
  Platform::Handle<Ui::MultiSwitch> _noItemsLeftSwitch;
  Platform::Handle<Ui::ItemTooltipOpener> _itemTooltipOpener;  // before the fight

  // At run time.
  Battle::BattleConsumableInfo* _info = nullptr;
  const Setup::VanticBattleConsumableData* _vanticBattleConsumableData = nullptr;
  uint32_t _count = 0;
  Action _onClickAction;
};

// Stands on somebody whom the item can be used on. A tap picks him, another one takes that back.
class VanticBattleConsumableMarker : public SceneObject {
 public:
  void Init(Battle::ISkillTarget& target, const Platform::RectTransform& place,
            Base::Callback<void()> onClick);
  // An item that covers several slots has a marker on each, and they look like one.
  void Frame(const Platform::RectTransform& item) const;
  Battle::ISkillTarget& Target() const { return *_target; }
  bool IsPicked() const { return _isPicked; }
  void OnClick();
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Ui::MultiSwitch> _pickedSwitch;
  Platform::Handle<Platform::RectTransform> _frame;

  // At run time.
  Battle::ISkillTarget* _target = nullptr;
  Base::Callback<void()> _onClickAction;
  bool _isPicked = false;
};

// The player's battle items. Before the fight they lead to his battle set; in it he chooses one,
// and then whom it is for.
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

  // Null for one that has no place here.
  VanticBattleConsumableItem* GetVanticBattleConsumableItem(const Battle::ISkillCaster* item) const;
  bool IsPickingTargets() const { return static_cast<bool>(_activeVanticBattleConsumableItem); }
  void OnClickCancel();
  bool IsBarShown() const;
  // Until the fight shows it at its own place.
  void HideBar() const;
  void Describe(Platform::Fields& fields) override;

 private:
  void ShowBattleSet();
  void OpenBattleSetsEditor();
  // Each place once in the player's life.
  void FillEmptyPlaces() const;
  // The simplest one that isn't in the set yet; null when there is none.
  static std::shared_ptr<Model::ItemInstance> GetConsumableItem(const Model::BattleSetModel& set);
  // From the first one on, also when none is left.
  static bool HasBattleItemsInInventory();
  void ShowBar() const;
  // As they lie in the battle set.
  std::vector<Battle::BattleConsumableInfo*> GetSortedBattleItems() const;
  void OnClick(VanticBattleConsumableItem& view);
  void SpawnMarkerInstance(Battle::ISkillTarget& target);
  void OnPicked();
  void UseBattleConsumable(Battle::SkillTargetsList targets);

  std::vector<Platform::Handle<VanticBattleConsumableItem>> _slots;
  Platform::Handle<Platform::GameObject> _bar;
  // There the foot of the screen has the way into the fight. Its upper edge is a part of the
  // screen's height.
  float _edgeBeforeFight = 0.082F;
  float _heightBeforeFight = 42;
  float _heightInFight = 45;
  Platform::Handle<Platform::GameObject> _activeConsumable;  // over the battle while he chooses
  Platform::Handle<Platform::RectTransform> _markersContainer;
  Platform::Handle<Ui::BattleConsumableTooltip> _battleConsumableTooltip;
  int _highlightedSortingOrder = 11000;

  // At run time.
  BattleScene::VanticGameController* _controller = nullptr;
  Platform::Handle<VanticBattleConsumableItem> _activeVanticBattleConsumableItem;
  std::vector<Platform::Handle<VanticBattleConsumableMarker>> _markers;
  size_t _validTargetsCount = 0;
  DrawOrderChanger _drawOrderChanger;
};

}  // namespace Brannick::BattleScene
