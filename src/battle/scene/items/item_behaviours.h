#pragma once

#include <string>

#include "battle/engine/bombs/bombs.h"
#include "battle/engine/core/item_commands.h"
#include "battle/engine/grid/items.h"
#include "battle/scene/items/vantic_item.h"
#include "battle/scene/playback/command_receiver.h"
#include "battle/scene/playback/presentation_commands.h"
#include "platform/animation/animator.h"
#include "platform/scene/transform.h"

namespace Brannick::BattleScene {

VanticCommandsManager& CommandsOf(const VanticItemBase& vanticItem);
// Returns the centre of the item when its upper left slot is at `position`. An item may cover
// several slots.
Platform::Vector2 PlaceOf(const VanticItemBase& vanticItem, Battle::Point2Int position);

// Base class of components that show one kind of event on an item's view, such as a move. Events of
// other items are ignored.
template <typename Command, typename Item>
class VanticItemBehaviourBase : public VanticCommandReceiverBase<Command>,
                                public IVanticItemBehaviour {
 public:
  void Init(VanticItemBase& vanticItem) override {
    _vanticItem = &vanticItem;
    VanticCommandReceiverBase<Command>::Init(CommandsOf(vanticItem));
  }
  void Leave() override { this->UnSubscribeToCommandsManager(); }

 protected:
  bool IsInterestedInCommand(const Command& command) const override {
    const Battle::ItemBase* const item = _vanticItem->Item();
    const auto* const wanted = item ? item->As<Item>() : nullptr;
    return wanted && command.IsItemInList(wanted);
  }
  VanticItemBase& VanticItem() const { return *_vanticItem; }

 private:
  VanticItemBase* _vanticItem = nullptr;  // a component of the same object
};

// Plays a clip of the item's animator and waits until the clip reports its end.
template <typename Command, typename Item>
class WaitForEndAnimationBehaviourBase : public VanticItemBehaviourBase<Command, Item> {
 public:
  void Init(VanticItemBase& vanticItem) override {
    _isAnimationEnded = true;
    VanticItemBehaviourBase<Command, Item>::Init(vanticItem);
  }
  bool IsAnimationEnded() const { return _isAnimationEnded; }
  virtual void OnEndAnimation() { _isAnimationEnded = true; }
  // Disabling the view cuts off its clip, so the animation ends here.
  void CustomOnDisable() override {
    VanticItemBehaviourBase<Command, Item>::CustomOnDisable();
    if (!_isAnimationEnded) OnEndAnimation();
  }

  void Describe(Platform::Fields& fields) override {
    VanticItemBehaviourBase<Command, Item>::Describe(fields);
    fields(FIELDS(_animatorTriggerName));
  }

 protected:
  explicit WaitForEndAnimationBehaviourBase(std::string trigger)
      : _animatorTriggerName(std::move(trigger)) {}

  virtual bool CanPlayAnimation(const Command& /*command*/) const { return true; }
  virtual void TriggerAnimation() {
    _isAnimationEnded = false;
    this->VanticItem().Animator().SetTrigger(_animatorTriggerName);
  }
  Platform::Routine PlayAnimation() {
    TriggerAnimation();
    co_await Platform::WaitUntil([this] { return _isAnimationEnded; });
  }
  Platform::Routine DoCommand(Battle::Ref<const Command> command) override {
    if (!CanPlayAnimation(*command)) co_return;
    Platform::Routine playing = PlayAnimation();
    co_await playing;
  }

 private:
  std::string _animatorTriggerName;

  // Set at run time, not by layouts.
  bool _isAnimationEnded = true;
};

// Moves the view along a straight line. The clip controls the progress.
template <typename Command, typename Item>
class MovableBehaviourBase : public WaitForEndAnimationBehaviourBase<Command, Item> {
  using Parent = WaitForEndAnimationBehaviourBase<Command, Item>;

 public:
  void Init(VanticItemBase& vanticItem) override {
    _positionNormalized = 1;
    Parent::Init(vanticItem);
  }
  void MoveTo(Platform::Vector2 end) {
    _startPosition = Place();
    _diffPosition = end - _startPosition;
    _positionNormalized = 0;
    this->VanticItem().SetMover(this);
    Parent::TriggerAnimation();
  }
  void OnAnimationApplied() override {
    if (!this->IsAnimationEnded()) CalculatePosition(_positionNormalized);
  }
  void OnEndAnimation() override {
    if (this->IsAnimationEnded()) return;
    _positionNormalized = 1;
    CalculatePosition(1);
    Parent::OnEndAnimation();
    this->VanticItem().SetSortingOrder();
  }
  void Describe(Platform::Fields& fields) override {
    Parent::Describe(fields);
    fields.Animated("PositionNormalized", _positionNormalized);
  }

 protected:
  using Parent::Parent;

  Platform::Routine DoCommand(Battle::Ref<const Command> command) override {
    if (!this->CanPlayAnimation(*command)) co_return;
    MoveTo(PlaceOf(this->VanticItem(), command->EndPosition));
    co_await Platform::WaitUntil([this] { return this->IsAnimationEnded(); });
  }

 private:
  Platform::Vector2 Place() const {
    const Platform::Vector3 at = this->Transform().LocalPosition();
    return {at.X, at.Y};
  }
  void CalculatePosition(float progress) {
    if (this->VanticItem().Mover() != this) return;
    const Platform::Vector2 at = _startPosition + _diffPosition * progress;
    this->Transform().SetLocalPosition({at.X, at.Y, 0});
  }

  float _positionNormalized = 1;

  // Set at run time, not by layouts.
  Platform::Vector2 _startPosition;
  Platform::Vector2 _diffPosition;
};

// Bursts the item. An event in the animation clip determines when the consequences of its
// destruction are shown.
class DestroyItemBehaviour
    : public WaitForEndAnimationBehaviourBase<Battle::CommandDestroyItem, Battle::ItemBase>,
      public IVanticItemDestroyBehaviour {
 public:
  DestroyItemBehaviour() : WaitForEndAnimationBehaviourBase("Destroy") {}

  void Init(VanticItemBase& vanticItem) override;
  bool IsDestroyAnimationEnded() const override { return _isReleased; }
  void OnDestroyAnimationUnblockOtherAnimations() { OnEndAnimation(); }
  void OnDestroyAnimationEnded();
  void Describe(Platform::Fields& fields) override;

 protected:
  Platform::Routine DoCommand(Battle::Ref<const Battle::CommandDestroyItem> command) override;
  // Called after the consequences of the destruction have been handed to the playback queue.
  virtual void AfterRelease(const Battle::CommandDestroyItem& /*command*/) {}

 private:
  void ShowShards(const Battle::CommandDestroyItem& command) const;
  void Release(const Battle::CommandDestroyItem& command);

  std::string _battleDestroyGridItemsAnimationsSpeedName = "BattleDestroyGridItemsAnimationsSpeed";

  // Set at run time, not by layouts.
  bool _isReleased = true;
};

// Shows a hit on an item that may need several hits. If the item survives, it gets a new view,
// which shows the next hit.
class DestroyItemWithStatesBehaviour : public DestroyItemBehaviour {
 protected:
  void AfterRelease(const Battle::CommandDestroyItem& command) override;
};

// Turns a line bomb before it explodes.
class RotateDiodeBombBehaviour
    : public WaitForEndAnimationBehaviourBase<Battle::CommandRotateDiodeBomb, Battle::ItemBase>,
      public IVanticItemDestroyBehaviour {
 public:
  RotateDiodeBombBehaviour() : WaitForEndAnimationBehaviourBase("Rotate") {}

  void Init(VanticItemBase& vanticItem) override;
  bool IsDestroyAnimationEnded() const override { return _isReleased; }
  void OnRotateAnimationEnded() { OnEndAnimation(); }
  void Describe(Platform::Fields& fields) override;

 protected:
  bool OnCommandReceiveBase(const Battle::CommandRotateDiodeBomb& command) override;
  Platform::Routine DoCommand(Battle::Ref<const Battle::CommandRotateDiodeBomb> command) override;

 private:
  void Release(const Battle::CommandRotateDiodeBomb& command);

  std::string _battleDestroyGridItemsAnimationsSpeedName = "BattleDestroyGridItemsAnimationsSpeed";

  // Set at run time, not by layouts.
  bool _isReleased = true;
};

class RemoveItemBehaviour
    : public WaitForEndAnimationBehaviourBase<Battle::CommandRemoveItem, Battle::ItemBase> {
 public:
  RemoveItemBehaviour() : WaitForEndAnimationBehaviourBase("Remove") {}
  void OnRemoveAnimationEnded() { OnEndAnimation(); }
  void Describe(Platform::Fields& fields) override;

 protected:
  Platform::Routine DoCommand(Battle::Ref<const Battle::CommandRemoveItem> command) override;
  void DoAfterCommandExecutionConfirmed(const Battle::CommandRemoveItem& command) override;
};

// Lets the item fall.
class MoveItemBehaviour : public MovableBehaviourBase<Battle::CommandMoveItem, Battle::ItemBase> {
 public:
  MoveItemBehaviour() : MovableBehaviourBase("Move") {}
  void Move(Platform::Vector2 end);
  void OnLanded() const;
  void OnMoveAnimationEnded() { OnEndAnimation(); }
  void Describe(Platform::Fields& fields) override;

 protected:
  Platform::Routine DoCommand(Battle::Ref<const Battle::CommandMoveItem> command) override;

 private:
  std::string _battleGridGravitySpeedName = "BattleGridGravitySpeed";
};

class ReshuffleBehaviour
    : public MovableBehaviourBase<Battle::CommandReshuffleItem, Battle::ItemBase> {
 public:
  ReshuffleBehaviour() : MovableBehaviourBase("Reshuffle") {}
  void OnReshuffleAnimationEnded() { OnEndAnimation(); }
  void Describe(Platform::Fields& fields) override;

 protected:
  Platform::Routine DoCommand(Battle::Ref<const Battle::CommandReshuffleItem> command) override;
};

// Moves touching bombs together before the merged bomb explodes.
class MergeBombBehaviour
    : public MovableBehaviourBase<Battle::CommandMergeBombs, Battle::BombBase> {
 public:
  MergeBombBehaviour() : MovableBehaviourBase("Merge") { SetBlockingAction(true); }
  void OnBombMergeAnimationEnded() { OnEndAnimation(); }
  void Describe(Platform::Fields& fields) override;
};

// Matched tiles gather in the tapped slot and burst there.
class ColorItemMatchBehaviourBase
    : public MovableBehaviourBase<Battle::CommandMatchColorItems, Battle::ColorItem> {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  explicit ColorItemMatchBehaviourBase(std::string trigger)
      : MovableBehaviourBase(std::move(trigger)) {
    SetBlockingAction(true);
  }
  Platform::Routine DoCommand(Battle::Ref<const Battle::CommandMatchColorItems> command) override;
  bool MakesBomb(const Battle::CommandMatchColorItems& command) const;

 private:
  void Burst();

  std::string _battleMergeGridItemsAnimationSpeedName = "BattleMergeGridItemsAnimationSpeed";
};

// Animates the tiles of a match that creates a bomb. ColorItemMatchNoBombBehaviour does this for
// all other matches.
class ColorItemMatchBombBehaviour : public ColorItemMatchBehaviourBase {
 public:
  ColorItemMatchBombBehaviour() : ColorItemMatchBehaviourBase("MatchBomb") {}
  void OnItemMatchBombAnimationEnded() { OnEndAnimation(); }
  void Describe(Platform::Fields& fields) override;

 protected:
  bool CanPlayAnimation(const Battle::CommandMatchColorItems& command) const override {
    return MakesBomb(command);
  }
};

class ColorItemMatchNoBombBehaviour : public ColorItemMatchBehaviourBase {
 public:
  ColorItemMatchNoBombBehaviour() : ColorItemMatchBehaviourBase("MatchNoBomb") {}
  void OnItemMatchNoBombAnimationEnded() { OnEndAnimation(); }
  void Describe(Platform::Fields& fields) override;

 protected:
  bool CanPlayAnimation(const Battle::CommandMatchColorItems& command) const override {
    return !MakesBomb(command);
  }
};

// Pushes an item away from a blast. Closer items move farther. Each kind of blast has its own clip.
class ImpulseItemBehaviour
    : public VanticItemBehaviourBase<Battle::CommandImpulseItem, Battle::ItemBase> {
 public:
  void Init(VanticItemBase& vanticItem) override;
  void OnAnimationApplied() override;
  void OnEndImpulseAnimation();
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomOnDisable() override;
  Platform::Routine DoCommand(Battle::Ref<const Battle::CommandImpulseItem> command) override;

 private:
  float _positionNormalized = 0;
  float _scaleNormalized = 0;

  // Set at run time, not by layouts.
  Platform::Vector2 _diffPosition;  // offset of the picture when _positionNormalized is 1
  float _diffScale = 0;
  bool _isAnimationEnded = true;
};

// Animates a bomb that could merge with a bomb next to it.
class CommandRefreshHintBehaviour
    : public VanticItemBehaviourBase<Battle::CommandRefreshHint, Battle::ItemBase> {
 public:
  void Init(VanticItemBase& vanticItem) override;

 protected:
  Platform::Routine DoCommand(Battle::Ref<const Battle::CommandRefreshHint> command) override;

 private:
  void SetHint();

  std::string _showHintTriggerName = "ShowHint";
  std::string _hideHintTriggerName = "HideHint";
  size_t _minItemsCount = 2;

  // Set at run time, not by layouts.
  bool _isShowingHint = false;
};

// Shakes a tile from the moment at which lightning strikes it until it bursts.
class BounceLightningBehaviour
    : public VanticItemBehaviourBase<CommandBounceLightning, Battle::ItemBase> {
 protected:
  Platform::Routine DoCommand(Battle::Ref<const CommandBounceLightning> command) override;

 private:
  std::string _animatorStartTriggerName = "BounceLightningStart";
  std::string _animatorEndTriggerName = "BounceLightningEnd";
};

// Shakes an item after a tap that has no effect.
class WrongTapBehaviour
    : public WaitForEndAnimationBehaviourBase<Battle::CommandWrongClickOnGrid, Battle::ItemBase> {
 public:
  WrongTapBehaviour() : WaitForEndAnimationBehaviourBase("WrongTap") {}
  void OnWrongTapAnimationEnd() { OnEndAnimation(); }
  void Describe(Platform::Fields& fields) override;
};

// Shows on a tile which bomb its group would create. The tile keeps its icon if the record doesn't
// list its group.
class ColorItemRefreshIconsBehaviour
    : public VanticItemBehaviourBase<Battle::CommandRefreshColorItemIcons, Battle::ColorItem> {
 protected:
  Platform::Routine DoCommand(
      Battle::Ref<const Battle::CommandRefreshColorItemIcons> command) override;
};

// Creates an inactive object from which the views of all items of this kind are copied.
Platform::GameObject& MakeItemTemplate(const Battle::ItemBase& item, Platform::GameObject& parent);

}  // namespace Brannick::BattleScene
