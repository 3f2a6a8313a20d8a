#include "ui/cards/rewards/reward_entry.h"

#include <algorithm>
#include <tuple>

#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "model/heroes/hero_interface.h"
#include "model/heroes/hero_template.h"
#include "model/items/currencies.h"
#include "model/items/item_template.h"
#include "model/player/current_player_services.h"
#include "platform/animation/animator.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/theme/auto_part.h"
#include "platform/ui/rect_transform.h"
#include "services/log/glog.h"
#include "ui/cards/heroes/hero_card.h"
#include "ui/cards/items/item_card.h"
#include "ui/cards/rewards/new_hero_rewards.h"
#include "ui/toolkit/audio/play_audio.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/lists/virtual_grid_layout_group.h"
#include "ui/toolkit/looks/grey_out_on_enable_behaviour.h"
#include "ui/toolkit/switches/multi_switches.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<FullDeckGrayScaleBehaviour, RewardEntryBehaviour,
                           SmallRewardEntryBehaviour, RewardEntryGridCollectionSlot,
                           RewardEntryFilterGridCollectionExtension>
    registered;
const Platform::Registered<RewardEntryGridCollection> rewards;

constexpr int kManyStars = 3;
// Share of the last visible row that is hidden if more rows follow.
constexpr float kHiddenOfLastRow = 0.4F;

}  // namespace

std::vector<std::shared_ptr<Model::RewardEntrySlot>> RewardItems(
    const std::vector<Model::RewardEntrySlot>& rewards) {
  std::vector<std::shared_ptr<Model::RewardEntrySlot>> items;
  for (const auto& reward : rewards)
    items.push_back(std::make_shared<Model::RewardEntrySlot>(reward));
  return items;
}

uint64_t PictureOf(const Model::RewardEntrySlot& reward) {
  Data::DataRoot& data = *SceneObject::Services().DataRoot();
  switch (reward.Kind()) {
    case Model::RewardKind::None:
      break;
    case Model::RewardKind::Item:
      return data.ItemsTemplates().GetOrDefault(reward.ItemTemplateId, true)->Data().File();
    case Model::RewardKind::Hero:
      return data.HeroesTemplates().GetOrDefault(reward.HeroId(), true)->Data().AvatarFile();
  }
  return 0;
}

void FullDeckGrayScaleBehaviour::GreyOut(bool isGrey) {
  if (_greyOutController) {
    isGrey ? _greyOutController->ApplyGreyscale() : _greyOutController->RevertGreyscale();
  }
  if (_switch) _switch->SetState(isGrey);
}

void FullDeckGrayScaleBehaviour::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_switch));
  fields.Optional(FIELDS(_greyOutController));
}

void RewardEntryBehaviour::Setup(const Model::RewardEntrySlot& reward) {
  if (_current && *_current == reward) return;
  CutAnimation();
  _current = reward.Clone();
  const Look look = ShowCard(reward);
  if (_rewardTypeMultiSwitch) _rewardTypeMultiSwitch->SetState(look.Type);
  using Card = std::pair<RewardType, const SceneObject*>;
  for (const auto& [type, card] :
       {Card{RewardType::Item, _itemCard.Get()}, Card{RewardType::Resource, _resourceCard.Get()},
        Card{RewardType::Hero, _heroCard.Get()}}) {
    if (card) card->Object().SetActive(type == look.Type);
  }
  ShowAmount(reward, look.ShowsAmount);
  if (_grayScaleBehaviour) _grayScaleBehaviour->GreyOut(look.IsGrey);

  const bool isNew = look.Hero != 0 && IsNewHero(look.Hero);
  _currentTrigger = isNew ? "newHero" : look.Stars >= kManyStars ? "threeStars" : "default";
  auto* const opener = isNew ? Object().GetInParents<NewHeroRewardsPopupOpener>() : nullptr;
  if (opener) {
    _newHero = look.Hero;
    opener->Init(_newHero, Transform());
  }
  PlayAnimation({});
}

RewardEntryBehaviour::Look RewardEntryBehaviour::ShowCard(const Model::RewardEntrySlot& reward) {
  switch (reward.Kind()) {
    case Model::RewardKind::None:
      break;
    case Model::RewardKind::Item:
      return ShowItem(reward);
    case Model::RewardKind::Hero:
      return ShowHero(reward);
  }
  GLog::Error("Cannot set reward entry grid item: RewardEntry has both hero and item id set to 0",
              this);
  return {};
}

RewardEntryBehaviour::Look RewardEntryBehaviour::ShowItem(const Model::RewardEntrySlot& reward) {
  const auto item = Services().DataRoot()->ItemsTemplates().Find(reward.ItemTemplateId);
  if (!item) {
    GLog::Error(Base::Format("Could not find item template with id = {0}", reward.ItemTemplateId),
                this);
    return {};
  }
  const bool isCurrency =
      _resourceCard && Services().Currencies()->GetCurrencyType(reward.ItemTemplateId) !=
                           Model::CurrencyType::Unknown;
  auto& card = *(isCurrency ? _resourceCard : _itemCard);
  if (reward.Amount == 0) {  // such as items from a chest, whose number isn't known yet
    card.Setup(item);
  } else {
    card.Setup(item,
               {.Count = reward.Amount, .AdditionalFormatTags = reward.AmountAdditionalFormatTags});
  }
  return {.Type = isCurrency ? RewardType::Resource : RewardType::Item, .Stars = item->Stars()};
}

RewardEntryBehaviour::Look RewardEntryBehaviour::ShowHero(const Model::RewardEntrySlot& reward) {
  if (reward.HeroInstance && reward.HeroTemplateId == 0) {
    _heroCard->Setup(reward.HeroInstance);
    return {.Type = RewardType::Hero,
            .Stars = reward.HeroInstance->Stars(),
            .Hero = reward.HeroInstance->Template()->Data().Id()};
  }
  const bool isTruncated = reward.HeroTemplateId == 0;
  const uint16_t id = reward.HeroId();
  const auto hero = Services().DataRoot()->HeroesTemplates().Find(id);
  if (!hero) {
    GLog::Error(Base::Format("Could not find hero template with id = {0}", id), this);
    return {};
  }
  _heroCard->Setup(hero);
  return {.Type = RewardType::Hero,
          .Stars = hero->Data().StarsMin(),
          .Hero = isTruncated ? uint16_t{0} : id,
          .ShowsAmount = !isTruncated && reward.Amount > 1,
          .IsGrey = isTruncated};
}

void RewardEntryBehaviour::ShowAmount(const Model::RewardEntrySlot& reward, bool isShown) {
  if (_heroesAmountVisibilitySwitch) _heroesAmountVisibilitySwitch->SetState(isShown);
  if (!_heroesAmount) return;
  if (_heroesAmountFormat.empty()) {
    _heroesAmountFormat = _heroesAmount->TextFormat().empty() ? "{0}" : _heroesAmount->TextFormat();
  }
  _heroesAmount->Setup(_heroesAmount->TranslationTag(),
                       reward.AmountAdditionalFormatTags + _heroesAmountFormat);
  _heroesAmount->SetText({reward.Amount});
  _heroesAmount->Object().SetActive(isShown);
}

void RewardEntryBehaviour::PlayAnimation(Base::Callback<void()> onFinish) {
  _onFinish = std::move(onFinish);
  if (_audio) _audio->Play();
  if (!_animator || !_animator->IsActiveAndEnabled()) return AnimationCallback();
  _animator->SetTrigger(_currentTrigger, {this, &RewardEntryBehaviour::AnimationCallback});
}

void RewardEntryBehaviour::HoldAnimation() {
  if (_animator) _animator->ResetTrigger(_currentTrigger);
}

void RewardEntryBehaviour::AnimationCallback() {
  if (const uint16_t hero = std::exchange(_newHero, 0)) {
    Object().GetInParents<NewHeroRewardsPopupOpener>()->EnqueueHero(hero);
  }
  if (const auto finish = std::exchange(_onFinish, {})) finish();
}

// Ends the animation early and resets the card to its normal look.
void RewardEntryBehaviour::CutAnimation() {
  if (_animator) _animator->Rebind();
  AnimationCallback();
}

void RewardEntryBehaviour::CustomOnDisable() {
  CutAnimation();
  SceneObject::CustomOnDisable();
}

bool RewardEntryBehaviour::IsNewHero(uint16_t templateId) const {
  const auto& services = Services();
  return services.CurrentPlayer() &&
         services.CurrentPlayer()->CollectionManager().IsNewHero(templateId);
}

Platform::GameObject* RewardEntryBehaviour::RewardObject() const {
  for (const SceneObject* const card : {static_cast<const SceneObject*>(_itemCard.Get()),
                                        static_cast<const SceneObject*>(_resourceCard.Get()),
                                        static_cast<const SceneObject*>(_heroCard.Get())}) {
    if (card && card->Object().IsActive()) return &card->Object();
  }
  return nullptr;
}

void RewardEntryBehaviour::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_itemCard, _heroCard, _heroesAmount, _grayScaleBehaviour));
  fields.Optional(FIELDS(_resourceCard, _rewardTypeMultiSwitch, _heroesAmountVisibilitySwitch,
                         _animator, _audio));
}

void RewardEntryGridCollectionSlot::SetupItem(const ConfigPointer&, const ItemPointer& item) {
  _reward->Setup(*item);
}

void RewardEntryGridCollectionSlot::Describe(Platform::Fields& fields) {
  BasicGridCollectionSlot::Describe(fields);
  fields(FIELDS(_reward));
}

void RewardEntryGridCollection::Setup(const Config& config, ItemsPointer items) {
  FitFrame(items ? static_cast<int>(items->size()) : 0);
  CollectionOf::Setup(config, std::move(items));
}

// Makes the frame higher by what this list needs for `count` rewards. Other lists may share the
// frame.
void RewardEntryGridCollection::FitFrame(int count) {
  if (!_frame) {
    for (auto* above = Transform().Parent(); above && !_frame; above = above->Parent()) {
      const auto* const part = above->Object().Get<Platform::AutoPart>();
      if (part && part->Kind() == Platform::AutoKind::Window) _frame = above->AsRectangle();
    }
  }
  if (!_frame || !_loopGrid || (_mostRows <= 1 && _firstRow == 0)) return;
  VirtualGridLayoutGroup& grid = _loopGrid->VirtualGrid();
  // `SpawnElements` sets the cell size.
  if (grid.Shape().CellSize == Platform::Vector2{}) _loopGrid->SpawnElements(0);
  const Platform::GridShape shape = grid.Shape();
  const int rows = shape.RowsWithin(Transform().AsRectangle()->Width(), count);
  const bool hidesSome = _mostRows > 1 && rows > _mostRows;
  // A list that scrolls is clipped at its edges, but the level and element of a hero extend above
  // his card.
  grid.SetPadding(hidesSome ? Platform::Padding{.Top = 12} : Platform::Padding());
  const float further = shape.SpaceFor(Platform::Axis::Vertical, std::clamp(rows, 1, _mostRows)) -
                        shape.SpaceFor(Platform::Axis::Vertical, 1) -
                        (hidesSome ? kHiddenOfLastRow * shape.CellSize.Y : 0);
  const float grown = further * Transform().LocalScale().Y + (count > 0 ? _firstRow : 0);
  const Platform::Vector2 size = _frame->SizeDelta();
  _frame->SetSizeDelta({size.X, size.Y + grown - std::exchange(_grown, grown)});
}

void RewardEntryGridCollection::Describe(Platform::Fields& fields) {
  CollectionOf::Describe(fields);
  fields(FIELDS(_mostRows, _firstRow));
  fields.Optional(FIELDS(_frame));
}

void RewardEntryFilterGridCollectionExtension::InitializeInternal() {
  GridCollectionExtension::InitializeInternal();
  ItemsCollection().ApplyItemsFilterEvent.Add(
      {this, &RewardEntryFilterGridCollectionExtension::Sort});
}

void RewardEntryFilterGridCollectionExtension::Sort(Items& rewards) const {
  const auto& services = SceneObject::Services();
  const Data::DataRoot& data = *services.DataRoot();
  const auto placeOf = [&](const ItemPointer& reward) -> std::tuple<int, int, int> {
    switch (reward->Kind()) {
      case Model::RewardKind::None:
        break;
      case Model::RewardKind::Item: {
        const auto currency = services.Currencies()->GetCurrencyType(reward->ItemTemplateId);
        const auto listed = std::ranges::find(_currencyOrder, currency);
        if (listed != _currencyOrder.end()) {
          return {0, static_cast<int>(listed - _currencyOrder.begin()), 0};
        }
        const auto item = data.ItemsTemplates().GetOrDefault(reward->ItemTemplateId, true);
        return {1, -item->Stars(), reward->ItemTemplateId};
      }
      case Model::RewardKind::Hero: {
        const uint16_t hero = reward->HeroId();
        return {2, -data.HeroesTemplates().GetOrDefault(hero, true)->Data().StarsMin(), hero};
      }
    }
    return {3, 0, 0};
  };
  std::ranges::stable_sort(rewards, {}, placeOf);
}

}  // namespace Brannick::Ui
