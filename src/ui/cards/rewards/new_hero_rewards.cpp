#include "ui/cards/rewards/new_hero_rewards.h"

#include <algorithm>

#include "app/contract/service_locator.h"
#include "app/contract/sounds.h"
#include "data/root/data_root.h"
#include "framework/services/assets/asset_handle.h"
#include "framework/services/assets/assets_loader.h"
#include "model/heroes/collection_manager.h"
#include "model/heroes/hero_instance.h"
#include "model/heroes/hero_template.h"
#include "model/player/current_player_services.h"
#include "model/records/reward_entry_slot.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/button.h"
#include "platform/ui/camera.h"
#include "ui/cards/heroes/hero_card.h"
#include "ui/cards/screens.h"
#include "ui/toolkit/popups/popup_tweener.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<NewHeroRewardsPopupOpener, NewHeroRewardPopup> registered;

}  // namespace

void NewHeroRewardsPopupOpener::Init(uint16_t hero, Platform::Transform& source) {
  _revealing.push_back({hero, &source});
  BlockInput(true);
  const auto kind = Services().DataRoot()->HeroesTemplates().Find(hero);
  if (kind) _figures.push_back(Services().AssetsLoader()->LoadAssetAsync(kind->Data().BodyFile()));
}

// Does nothing if the player has skipped the animation of the hero's card, since the hero is
// already in the queue then.
void NewHeroRewardsPopupOpener::EnqueueHero(uint16_t hero) {
  const auto revealed = std::ranges::find(_revealing, hero, &NewHero::Hero);
  if (revealed == _revealing.end()) return;
  const NewHero next = *revealed;
  _revealing.erase(revealed);
  const bool isWaiting =
      std::ranges::find(_newHeroesQueue, hero, &NewHero::Hero) != _newHeroesQueue.end();
  if (!isWaiting && std::ranges::count(_presented, hero) == 0) _newHeroesQueue.push_back(next);
  Open();
}

void NewHeroRewardsPopupOpener::PresentAll(const std::vector<Model::RewardEntrySlot>& rewards) {
  const Model::CollectionManager& collection = Services().CurrentPlayer()->CollectionManager();
  for (const Model::RewardEntrySlot& reward : rewards) {
    const uint16_t hero =
        reward.HeroInstance ? reward.HeroInstance->Template()->Data().Id() : reward.HeroTemplateId;
    if (hero != 0 && collection.IsNewHero(hero)) _withoutCard.push_back(hero);
  }
  if (!_withoutCard.empty()) StartRoutine(PresentThoseWithoutCard());
}

// `PresentAll` may have been called before the screen was enabled. Its heroes are then still
// waiting to be presented.
void NewHeroRewardsPopupOpener::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  if (!_withoutCard.empty()) StartRoutine(PresentThoseWithoutCard());
}

// Waits first, so that all visible cards can report their heroes.
Platform::Routine NewHeroRewardsPopupOpener::PresentThoseWithoutCard() {
  co_await Platform::WaitSeconds(_timeBetweenNewHeroCards);
  Platform::WaitUntil areOthersSeen([this] { return !_opened && _revealing.empty(); });
  co_await areOthersSeen;
  for (const uint16_t hero : std::exchange(_withoutCard, {})) {
    if (std::ranges::count(_presented, hero) != 0) continue;
    Init(hero, Transform());
    EnqueueHero(hero);
  }
}

void NewHeroRewardsPopupOpener::SkipWaiting() {
  if (!_canBeSkipped) return;
  while (!_revealing.empty())
    EnqueueHero(_revealing.front().Hero);
  BlockInput(false);
}

void NewHeroRewardsPopupOpener::Open() {
  BlockInput(false);
  if (std::exchange(_opened, true)) return;
  ShowNext();
}

void NewHeroRewardsPopupOpener::ShowNext() {
  _opened = !_newHeroesQueue.empty();
  if (!_opened) return;
  const NewHero next = _newHeroesQueue.front();
  _newHeroesQueue.pop_front();
  _presented.push_back(next.Hero);
  NewHeroRewardPopupConfig config;
  config.Hero = next.Hero;
  const auto* const camera = Services().PanelsManager()->Camera();
  if (next.Source && camera) {
    const auto point = camera->WorldToViewportPoint(next.Source->Position());
    config.Pivot = {point.X, point.Y};
  }
  config.OnClose = {this, [this] {
                      if (!StartRoutine(ShowNextLater())) _opened = false;
                    }};
  SceneObject::Open(std::move(config));
}

Platform::Routine NewHeroRewardsPopupOpener::ShowNextLater() {
  if (!_newHeroesQueue.empty()) co_await Platform::WaitSeconds(_timeBetweenNewHeroCards);
  ShowNext();
}

void NewHeroRewardsPopupOpener::BlockInput(bool isBlocked) const {
  if (_inputBlocker) _inputBlocker->Object().SetActive(isBlocked);
}

void NewHeroRewardsPopupOpener::CustomOnDisable() {
  _revealing.clear();
  _newHeroesQueue.clear();
  _withoutCard.clear();
  _presented.clear();
  for (const auto& figure : std::exchange(_figures, {}))
    figure->Release();
  _opened = false;
  BlockInput(false);
  SceneObject::CustomOnDisable();
}

void NewHeroRewardsPopupOpener::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_timeBetweenNewHeroCards, _canBeSkipped));
  fields.Optional(FIELDS(_inputBlocker));
  fields.Call("SkipWaiting", &NewHeroRewardsPopupOpener::SkipWaiting);
}

void NewHeroRewardPopup::Setup(NewHeroRewardPopupConfig& config) {
  _onClose = config.OnClose;
  PlaySound(Sounds::Rare);
  if (const auto hero = Services().DataRoot()->HeroesTemplates().Find(config.Hero)) {
    _heroCard->Setup(hero);
  }
  _canBeClosed = !_popupTweener;
  if (!_popupTweener) return;
  _popupTweener->SetPivot(config.Pivot);
  _popupTweener->Open({this, &NewHeroRewardPopup::OnOpenAnimationFinished});
}

void NewHeroRewardPopup::Close() {
  if (_canBeClosed) PanelBehaviour::Close();
}

void NewHeroRewardPopup::OnPanelHide() {
  PanelBehaviour::OnPanelHide();
  OnHidden();
}

// With some server settings, the popup is disabled without a call of `OnPanelHide`, so this
// function does the same.
void NewHeroRewardPopup::CustomOnDisable() {
  OnHidden();
  PanelOf::CustomOnDisable();
}

void NewHeroRewardPopup::OnHidden() {
  if (const auto onClose = std::exchange(_onClose, {})) onClose();
}

void NewHeroRewardPopup::Describe(Platform::Fields& fields) {
  PanelBehaviour::Describe(fields);
  fields(FIELDS(_heroCard));
  fields.Optional(FIELDS(_popupTweener));
  fields.Call("OnOpenAnimationFinished", &NewHeroRewardPopup::OnOpenAnimationFinished);
}

}  // namespace Brannick::Ui
