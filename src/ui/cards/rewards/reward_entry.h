#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "base/callback.h"
#include "model/items/currency_type.h"
#include "model/records/reward_entry_slot.h"
#include "platform/scene/handle.h"
#include "ui/toolkit/lists/grid_collection.h"

namespace Platform {
class Animator;
}

namespace Brannick::Ui {

class GreyOutOnEnableBehaviour;
class HeroInstanceCardBehaviour;
class InventoryItemInstanceCardBehaviour;
class MultiSwitch;
class PlayAudio;
class TextSetter;

// Greys out a hero for whom the player had no room.
class FullDeckGrayScaleBehaviour : public SceneObject {
 public:
  void GreyOut(bool isGrey);
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<GreyOutOnEnableBehaviour> _greyOutController;
  Platform::Handle<MultiSwitch> _switch;
};

// Shows a reward on a card of the right kind. A hero whom the player didn't have before is
// presented by the nearest `NewHeroRewardsPopupOpener` in the parents.
class RewardEntryBehaviour : public SceneObject {
 public:
  enum class RewardType : int32_t { Empty, Item, Hero, Resource };
  friend constexpr auto EnumNames(RewardType) {
    using enum RewardType;
    return std::to_array<Base::EnumEntry>(
        {{Empty, "Empty"}, {Item, "Item"}, {Hero, "Hero"}, {Resource, "Resource"}});
  }

  // Does nothing if the same reward is already shown.
  void Setup(const Model::RewardEntrySlot& reward);
  // Empty before the first setup.
  const std::optional<Model::RewardEntrySlot>& Slot() const { return _current; }
  // `onFinish` is called when the animation ends or is cut short, or at once if there is none.
  void PlayAnimation(Base::Callback<void()> onFinish);
  // Keeps the animation from starting automatically, so that it can be played later.
  void HoldAnimation();
  bool IsNewHero(uint16_t templateId) const;
  // Returns the card that shows the reward, or null.
  Platform::GameObject* RewardObject() const;
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomOnDisable() override;

 private:
  struct Look {
    RewardType Type = RewardType::Empty;
    int32_t Stars = 0;
    uint16_t Hero = 0;  // presented if the player didn't have him before; 0 for none
    bool ShowsAmount = false;
    bool IsGrey = false;
  };
  Look ShowCard(const Model::RewardEntrySlot& reward);
  Look ShowItem(const Model::RewardEntrySlot& reward);
  Look ShowHero(const Model::RewardEntrySlot& reward);
  void ShowAmount(const Model::RewardEntrySlot& reward, bool isShown);
  void AnimationCallback();
  void CutAnimation();

  Platform::Handle<InventoryItemInstanceCardBehaviour> _itemCard;
  Platform::Handle<InventoryItemInstanceCardBehaviour> _resourceCard;
  Platform::Handle<HeroInstanceCardBehaviour> _heroCard;
  Platform::Handle<MultiSwitch> _rewardTypeMultiSwitch;
  Platform::Handle<MultiSwitch> _heroesAmountVisibilitySwitch;
  Platform::Handle<TextSetter> _heroesAmount;
  Platform::Handle<Platform::Animator> _animator;
  Platform::Handle<PlayAudio> _audio;
  Platform::Handle<FullDeckGrayScaleBehaviour> _grayScaleBehaviour;

  // Set at run time, not by layouts.
  std::string _currentTrigger = "default";
  uint16_t _newHero = 0;  // presented when the animation has ended
  Base::Callback<void()> _onFinish;
  std::string _heroesAmountFormat;  // as set in the layout
  std::optional<Model::RewardEntrySlot> _current;
};

// For places with little room. Shows only the portrait of a hero.
class SmallRewardEntryBehaviour : public RewardEntryBehaviour {};

class RewardEntryGridCollectionSlot : public BasicGridCollectionSlot<Model::RewardEntrySlot> {
 public:
  RewardEntryBehaviour& Reward() const { return *_reward; }
  Platform::GameObject* RewardObject() const { return _reward->RewardObject(); }
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetupItem(const ConfigPointer& config, const ItemPointer& item) override;

 private:
  Platform::Handle<RewardEntryBehaviour> _reward;
};

// Rewards in a list:
//
//   _rewards->Setup(RewardItems(rewards));
//
// The frame around the list, by default the window, is designed for one row. It grows with each
// further row, up to `_mostRows`. If there are more rows, the last visible one is cut off, so that
// the player notices that he can scroll.
class RewardEntryGridCollection : public CollectionOf<RewardEntryGridCollectionSlot> {
 public:
  using CollectionOf::Setup;
  void Setup(const Config& config, ItemsPointer items) override;
  // Makes room for `count` rewards that will be shown later.
  void FitFrame(int count);
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Platform::RectTransform> _frame;
  int32_t _mostRows = 1;
  float _firstRow = 0;  // added to the height of the frame if there are any rewards

  // Set at run time, not by layouts.
  float _grown = 0;
};
std::vector<std::shared_ptr<Model::RewardEntrySlot>> RewardItems(
    const std::vector<Model::RewardEntrySlot>& rewards);

// Returns the file id of the reward's picture, or 0. For code that doesn't show a card.
uint64_t PictureOf(const Model::RewardEntrySlot& reward);

// Sorts rewards: first the currencies in `_currencyOrder`, then other items, then heroes. Items and
// heroes with more stars come first.
class RewardEntryFilterGridCollectionExtension
    : public GridCollectionExtension<Model::RewardEntrySlot> {
 public:
  void SetCurrencyOrder(std::vector<Model::CurrencyType> order) {
    _currencyOrder = std::move(order);
  }

 protected:
  void InitializeInternal() override;

 private:
  void Sort(Items& rewards) const;

  std::vector<Model::CurrencyType> _currencyOrder;
};

}  // namespace Brannick::Ui
