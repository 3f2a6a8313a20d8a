#pragma once

#include <map>
#include <vector>

#include "app/contract/scene_object.h"
#include "base/callback.h"
#include "battle/engine/core/battle_commands.h"
#include "battle/engine/core/grid_commands.h"
#include "battle/engine/core/item_commands.h"
#include "battle/scene/grid/once_a_frame.h"
#include "battle/scene/playback/battle_routines.h"
#include "battle/scene/playback/newest_record.h"
#include "battle/scene/screen/battle_part.h"
#include "platform/animation/tween.h"
#include "platform/scene/handle.h"
#include "platform/ui/pointer_event.h"

namespace Brannick::Ui {
class TutorialTag;
}

namespace Brannick::BattleScene {

class GridFrame;

// The area of a slot, which receives the player's taps.
class VanticSlot : public SceneObject,
                   public Platform::IPointerClickHandler,
                   public Platform::IPointerDownHandler {
 public:
  using TapAction = Base::Callback<void(Battle::Point2Int)>;

  void Init(Battle::Point2Int position, TapAction onTap);
  void OnPointerDown(Platform::PointerEvent& event) override;
  void OnPointerClick(Platform::PointerEvent& event) override;

 private:
  void Tap(bool isPress);

  Battle::Point2Int _position;
  TapAction _onTap;
  Platform::Handle<Ui::TutorialTag> _tutorialTag;  // such as "GridSlot_3_5"
};

// The board on the screen: an area for each slot and a view for each item.
class VanticGrid : public SceneObject, public IBattlePart {
 public:
  static constexpr float kSlotSize = 70;

  void PreBattleInit(BattleScene::VanticGameController& controller) override;
  void Init(BattleScene::VanticGameController& controller) override;

  BattleScene::VanticGameController& VanticGameController() const { return *_controller; }
  Battle::BattleGrid& Grid() const { return *_grid; }
  // The board itself, which may be smaller than this component's rectangle.
  Platform::RectTransform& GridRect() const;
  // Returns the centre of a slot, relative to the container of the items.
  Platform::Vector2 PlaceOf(Battle::Point2Int position) const;
  // Returns the centre of a slot in world space.
  Platform::Vector3 GetPosition(Battle::Point2Int position) const;

  VanticItemBase* GetVanticItem(const Battle::ItemBase* item) const;
  VanticItemBase* GetTopItem(Battle::Point2Int position) const;
  const std::vector<VanticItemBase*>& CachedItems() const { return _cachedItems; }
  void AddVanticItemToCache(VanticItemBase& item);
  void RemoveVanticItemFromCache(VanticItemBase& item);
  // Returns whether an item's view may make the move in `record`. Returns false if the view has
  // already made a newer move, which happens if the effects of a skill are shown late.
  bool TakeMove(const Battle::ItemBase* item, const Battle::ICommand& record) {
    return _newestMoves[item].Take(record);
  }
  void OnItemLanded();
  VanticSlot* GetVanticSlot(Battle::Point2Int position) const;
  // Creates pooled views for all items of the next fight, while something else still covers the
  // board.
  void Prepare(const Battle::BattleGrid& grid);
  void ReturnToPool() override;
  // Destroys all effects, which are otherwise kept for the next battle.
  void UnloadEffects() const;

  // Defines which matches create which bombs in this battle.
  Battle::IBombsControllerConfig& BombsControllerConfig() const { return *_bombsControllerConfig; }

  // The parent of everything that flies or flashes above the items.
  Platform::GameObject& EffectsContainer() const { return *_effectsContainer; }

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void OnRectangleChanged() override { FitIntoFrame(); }

 private:
  void FitIntoFrame();
  void SetupLayout();
  void CreateSlots();
  void CreateItems();
  Platform::GameObject& TemplateOf(const Battle::ItemBase& item);
  void CreateView(Battle::ItemBase& item, Battle::Point2Int position, bool needsMove,
                  bool isInstant);
  Platform::Vector2 GetEndPositionOffsetForInitMoveAnimation(int enteredBefore) const;
  void SetGrayscale(float amount);
  void FadeTo(float grayscale);
  bool AreItemsPlayingDestroyAnimation() const;
  bool AreItemsMoving() const;

  bool CreateItem(const Battle::CommandCreateItem& command);
  bool GridGravityCommand(const Battle::CommandGridGravity& command);
  bool GroupCreateAndMoveCommand(const Battle::CommandGroupCreateAndMove& command);
  bool EndGridCommand(const Battle::CommandEndGridActions& command);
  bool LastCommand(const Battle::CommandLast& command);
  bool DestroyItem(const Battle::CommandDestroyItem& command);
  template <class Command>
  bool OnChange(const Command& command);
  bool RotateBomb(const Battle::CommandRotateDiodeBomb& command);
  bool OnMatch(const Battle::CommandMatchColorItems& command);
  bool OnReshuffle(const Battle::CommandReshuffleItem& command);
  bool OnWrongClick(const Battle::CommandWrongClickOnGrid& command);
  Platform::Routine WaitForDestruction();
  Platform::Routine PlayGroup(Battle::Ref<Battle::CommandList> commands);

  Platform::Handle<Platform::RectTransform> _slotLayout;
  Platform::Handle<Platform::RectTransform> _itemsContainer;
  Platform::Handle<GridFrame> _gridBackground;
  // Objects above the board. Their lower edges are moved to the board's upper edge. This only works
  // if their parents are as large as the parent of this grid.
  std::vector<Platform::Handle<Platform::RectTransform>> _above;
  // Shown in place of the grid before the fight. Its upper edge follows that of the board.
  Platform::Handle<Platform::RectTransform> _inPlaceOfGrid;
  float _edge = 18;  // height of the board's frame above the top row
  float _maxGrayscaleItem = 0.5F;
  uint32_t _defaultWarmUpCount = 5;

  // Set at run time, not by layouts.
  Platform::Handle<Platform::GameObject> _effectsContainer;
  std::vector<Platform::Handle<VanticSlot>> _slotsCached;  // row by row
  BattleRoutines _routines;
  BattleScene::VanticGameController* _controller = nullptr;
  Battle::BattleGrid* _grid = nullptr;
  Battle::IBombsControllerConfig* _bombsControllerConfig = nullptr;
  std::map<std::string_view, Platform::Handle<Platform::GameObject>> _templates;
  std::vector<VanticItemBase*> _cachedItems;
  // Items that have changed before their view was created. The view of an item that a skill creates
  // only appears when the effect of the skill reaches the board.
  std::vector<Battle::Ref<Battle::ItemBase>> _changedUnseen;
  // The newest move of each item's view. A new item may get the address of a destroyed one, but its
  // moves are newer, so they aren't rejected.
  std::map<const Battle::ItemBase*, NewestRecord> _newestMoves;
  std::map<std::pair<int32_t, int32_t>, int> _createdItemsCount;
  float _currentGrayScaleForItems = 0;
  Platform::Tween _fading;
  OnceAFrame _landing;
  OnceAFrame _shuffle;
};

}  // namespace Brannick::BattleScene
