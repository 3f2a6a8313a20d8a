#include "ui/cards/offers/offer_animations.h"

#include <algorithm>
#include <iterator>

#include "app/contract/input_blocker.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "framework/core/engine/ostrel_image.h"
#include "model/offers/offer_templates.h"
#include "model/offers/offers.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/frame/runtime.h"
#include "platform/scene/game_object.h"
#include "ui/toolkit/audio/play_audio.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<OfferBehaviourAnimationHelper, OffersSectionAnimationHelper,
                           ImageColorAnimationHelper>
    registered;

// How long to wait for animations to end, in seconds after the last one has started.
constexpr double kLongestPlay = 10;

void PlayIfSet(const Platform::Handle<PlayAudio>& sound) {
  if (sound) sound->Play();
}

Model::OfferInstance::List LiveChainOf(const Model::OfferInstance& shown) {
  return SceneObject::Services().DataRoot()->PlayerOffersCache().GetOffersChain(
      shown.Template()->Data().ChainId(), nullptr);
}

// Returns the offer in its current state, or null if the player no longer has it.
OfferPointer FindLive(const Model::OfferInstance& shown) {
  const auto chain = LiveChainOf(shown);
  const auto found = std::ranges::find(chain, shown.Data().Id(),
                                       [](const auto& offer) { return offer->Data().Id(); });
  return found == chain.end() ? nullptr : *found;
}

}  // namespace

void OfferBehaviourAnimationHelper::PlayOpenAnimation(Action onEnded) {
  Play(_openAnimationTriggerName, _openSound, std::move(onEnded));
}
void OfferBehaviourAnimationHelper::PlayCloseAnimation(Action onEnded) {
  Play(_closeAnimationTriggerName, _closeSound, std::move(onEnded));
}
void OfferBehaviourAnimationHelper::PlayBuyAnimation(Action onEnded) {
  Play(_buyAnimationTriggerName, _flipSound, std::move(onEnded));
}
void OfferBehaviourAnimationHelper::PlayCombineAnimation(Action onEnded) {
  Play(_combineAnimationTriggerName, {}, std::move(onEnded));
}
void OfferBehaviourAnimationHelper::PlayUnlockAnimation(Action onEnded) {
  Play(_unlockAnimationTriggerName, _unlockSound, std::move(onEnded));
}

void OfferBehaviourAnimationHelper::Play(const std::string& trigger,
                                         const Platform::Handle<PlayAudio>& sound, Action onEnded) {
  _animatorCallbackHelper->SetTrigger(trigger, std::move(onEnded));
  PlayIfSet(sound);
}

void OfferBehaviourAnimationHelper::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields.SameObject(FIELDS(_animatorCallbackHelper));
  fields(FIELDS(_openAnimationTriggerName, _closeAnimationTriggerName, _buyAnimationTriggerName,
                _combineAnimationTriggerName, _unlockAnimationTriggerName));
  fields.Optional(FIELDS(_flipSound, _unlockSound, _openSound, _closeSound));
}

// Animations that run together.
struct OffersSectionAnimationHelper::Play : Base::Living {
  bool IsRunning() const {
    return std::ranges::any_of(Parts, [](const Animation& part) {
      return !part.HasEnded && part.Actor && part.Actor->IsActiveAndEnabled();
    });
  }
  void Start(Animation& part) {
    if (!part.Actor || !part.Actor->IsActiveAndEnabled()) return;
    part.Start({this, [&part] { part.HasEnded = true; }});
  }

  Animations Parts;
};

void OffersSectionAnimationHelper::Setup(OfferSlots slots, bool areOffersVisible) {
  _spawnedOffers = std::move(slots);
  _spawnedOffersVisible = areOffersVisible;
}

OffersSectionAnimationHelper::Animation OffersSectionAnimationHelper::OfSection(
    const std::string& trigger) const {
  AnimatorCallbackHelper* const animator = _animatorCallbackHelper.Get();
  return {animator, [animator, trigger](Action onEnded) {
            animator->SetTrigger(trigger, std::move(onEnded));
          }};
}

OffersSectionAnimationHelper::Animations OffersSectionAnimationHelper::OfCards(
    CardAnimation animation, float interval, const Filter& filter) const {
  Animations animations;
  for (const auto& slot : _spawnedOffers) {
    const OfferBehaviour* const card = slot ? slot->Card() : nullptr;
    if (!card || !card->OfferInstance()) continue;
    auto* const helper = card->Object().Get<OfferBehaviourAnimationHelper>();
    if (!helper || (filter && !filter(*card->OfferInstance()))) continue;
    animations.push_back(
        {helper, [helper, animation](Action onEnded) { (helper->*animation)(std::move(onEnded)); },
         animations.empty() ? 0 : interval});
  }
  return animations;
}

void OffersSectionAnimationHelper::PlayAll(Animations animations, Action onEnded,
                                           bool blocksInput) {
  if (animations.empty()) return onEnded();
  const auto play = std::make_shared<Play>();
  play->Parts = std::move(animations);
  auto* const panels = Services().PanelsManager();
  auto* const blocker = blocksInput && panels ? panels->InputBlocker() : nullptr;
  if (blocker) blocker->Block(InputBlockReason::WaitingForAnimation, *play);
  StartRoutine(Run(play, Platform::Finally([play, onEnded = std::move(onEnded)] {
                     auto* const panels = Services().PanelsManager();
                     if (panels && panels->InputBlocker()) panels->InputBlocker()->Unblock(*play);
                     onEnded();
                   })));
}

// Stops waiting after kLongestPlay, so that an animation that never reports its end can't block
// input permanently.
Platform::Routine OffersSectionAnimationHelper::Run(std::shared_ptr<Play> play, Platform::Finally) {
  for (Animation& part : play->Parts) {
    if (part.DelayAfterPrevious > 0) co_await Platform::WaitSeconds(part.DelayAfterPrevious);
    play->Start(part);
  }
  const double end = Platform::Runtime::Current().Time().UnscaledTime + kLongestPlay;
  while (play->IsRunning() && Platform::Runtime::Current().Time().UnscaledTime < end)
    co_await Platform::NextFrame();
}

void OffersSectionAnimationHelper::Sound(const Platform::Handle<PlayAudio>& withOffers,
                                         const Platform::Handle<PlayAudio>& withFullImage) const {
  PlayIfSet(_spawnedOffersVisible ? withOffers : withFullImage);
}

void OffersSectionAnimationHelper::PlayOpenAnimation(Action onEnded) {
  Animations animations = {OfSection(_openAnimationTriggerName)};
  Sound(_openSound, _fullImageOpenSound);
  if (_spawnedOffersVisible) {
    std::ranges::move(
        OfCards(&OfferBehaviourAnimationHelper::PlayOpenAnimation, _offerSpawnInterval),
        std::back_inserter(animations));
  }
  PlayAll(std::move(animations), std::move(onEnded));
}

void OffersSectionAnimationHelper::PlayReopenOffersAnimation(Action onEnded) {
  PlayAll(OfCards(&OfferBehaviourAnimationHelper::PlayOpenAnimation, _offerSpawnInterval),
          std::move(onEnded));
}

void OffersSectionAnimationHelper::PlayCloseAnimation(Action onEnded) {
  Animations animations = {OfSection(_closeAnimationTriggerName)};
  Sound(_closeSound, _fullImageCloseSound);
  if (_spawnedOffersVisible) {
    std::ranges::move(
        OfCards(&OfferBehaviourAnimationHelper::PlayCloseAnimation, _offerDisappearInterval),
        std::back_inserter(animations));
  }
  PlayAll(std::move(animations), std::move(onEnded));
}

void OffersSectionAnimationHelper::PlayBuyAnimation(Action onEnded) {
  const auto wasBoughtOut = [](const Model::OfferInstance& shown) {
    const OfferPointer live = FindLive(shown);
    return live && !shown.IsSoldOut() && live->IsSoldOut();
  };
  PlayAll(OfCards(&OfferBehaviourAnimationHelper::PlayBuyAnimation, 0, wasBoughtOut),
          std::move(onEnded));
}

void OffersSectionAnimationHelper::PlayUnlockAnimation(Action onEnded) {
  const auto becameCurrent = [](const Model::OfferInstance& shown) {
    const OfferPointer live = FindLive(shown);
    return live && !shown.IsCurrent() && live->IsCurrent();
  };
  Animations unlocked =
      OfCards(&OfferBehaviourAnimationHelper::PlayUnlockAnimation, 0, becameCurrent);
  if (!unlocked.empty()) return PlayAll(std::move(unlocked), std::move(onEnded), false);
  if (!IsChainBought()) return onEnded();
  Animations combined = OfCards(&OfferBehaviourAnimationHelper::PlayCombineAnimation);
  combined.push_back(OfSection(_combineAnimationTriggerName));
  PlayIfSet(_fullImageConnectSound);
  PlayAll(std::move(combined), std::move(onEnded));
}

bool OffersSectionAnimationHelper::IsChainBought() const {
  const auto& first = _spawnedOffers.empty() ? Platform::Handle<OfferInstanceGridCollectionSlot>()
                                             : _spawnedOffers.front();
  const OfferBehaviour* const card = first ? first->Card() : nullptr;
  if (!card || !card->OfferInstance()) return false;
  return std::ranges::none_of(LiveChainOf(*card->OfferInstance()),
                              [](const auto& offer) { return offer->CanBeBought(); });
}

void OffersSectionAnimationHelper::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.SameObject(FIELDS(_animatorCallbackHelper));
  fields(FIELDS(_offerSpawnInterval, _offerDisappearInterval, _openAnimationTriggerName,
                _closeAnimationTriggerName, _combineAnimationTriggerName));
  fields.Optional(FIELDS(_openSound, _closeSound, _fullImageOpenSound, _fullImageCloseSound,
                         _fullImageConnectSound));
}

void ImageColorAnimationHelper::OnLateUpdate() {
  if (_blend != _lastBlend) ShowBlend();
}

void ImageColorAnimationHelper::ShowBlend() {
  _lastBlend = _blend;
  if (_image)
    _image->SetColor(Platform::Lerp(_firstColor, _secondColor, std::clamp(_blend, 0.0F, 1.0F)));
}

void ImageColorAnimationHelper::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields.SameObject(FIELDS(_image));
  fields(FIELDS(_firstColor, _secondColor, _blend));
  fields.Animated("_blend", _blend);
}

}  // namespace Brannick::Ui
