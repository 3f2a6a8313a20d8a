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

// For a hero who found no place any more.
class FullDeckGrayScaleBehaviour : public SceneObject {
 public:
  void GreyOut(bool isGrey);
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<GreyOutOnEnableBehaviour> _greyOutController;
  Platform::Handle<MultiSwitch> _switch;
};

// One reward, with the card that suits it. A hero whom the player didn't have before is presented
// by the nearest `NewHeroRewardsPopupOpener` above it.
class RewardEntryBehaviour : public SceneObject {
 public:
  enum class RewardType : int32_t { Empty, Item, Hero, Resource };
  friend constexpr auto EnumNames(RewardType) {
    using enum RewardType;
    return std::to_array<Base::EnumEntry>(
        {{Empty, "Empty"}, {Item, "Item"}, {Hero, "Hero"}, {Resource, "Resource"}});
  }

  // What is shown already stays as it is.
  void Setup(const Model::RewardEntrySlot& reward);
  // Nothing before the first setup.
  const std::optional<Model::RewardEntrySlot>& Slot() const { return _current; }
  // The end is told at once where there is nothing to play, or when it is cut short.
  void PlayAnimation(Base::Callback<void()> onFinish);
  // It doesn't begin by itself: somebody plays it later.
  void HoldAnimation();
  bool IsNewHero(uint16_t templateId) const;
  // The card that stands for the reward; null for none.
  Platform::GameObject* RewardObject() const;
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomOnDisable() override;

 private:
  struct Look {
    RewardType Type = RewardType::Empty;
    int32_t Stars = 0;
    uint16_t Hero = 0;  // who may be new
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

  // At run time.
  std::string _currentTrigger = "default";
  uint16_t _newHero = 0;  // is presented when the animation has ended
  Base::Callback<void()> _onFinish;
  std::string _heroesAmountFormat;  // the layout's own
  std::optional<Model::RewardEntrySlot> _current;
};

// Where there is little room: of a hero only his portrait.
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
// What is around them, the window unless a layout names something else, is drawn for one row. It
// becomes higher with each further one, up to `_mostRows`. When there are more, the last one is cut
// off, which tells the player to scroll.
class RewardEntryGridCollection : public CollectionOf<RewardEntryGridCollectionSlot> {
 public:
  using CollectionOf::Setup;
  void Setup(const Config& config, ItemsPointer items) override;
  // For those who show the rewards later.
  void FitFrame(int count);
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Platform::RectTransform> _frame;
  int32_t _mostRows = 1;
  float _firstRow = 0;  // is room that the frame hasn't got as long as there are no rewards

  // At run time.
  float _grown = 0;
};
std::vector<std::shared_ptr<Model::RewardEntrySlot>> RewardItems(
    const std::vector<Model::RewardEntrySlot>& rewards);

// The file of its picture, for those who don't show a card; 0 for none.
uint64_t PictureOf(const Model::RewardEntrySlot& reward);

// Currencies first, in their order, then other items, then heroes: the better ones first.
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
