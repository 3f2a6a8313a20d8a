#pragma once

#include <functional>
#include <string>
#include <vector>

#include "app/contract/scene_object.h"
#include "base/callback.h"
#include "platform/frame/finally.h"
#include "platform/frame/routine.h"
#include "platform/math/vector.h"
#include "platform/scene/handle.h"
#include "ui/cards/offers/offer_slots.h"
#include "ui/toolkit/looks/animator_callback_helper.h"

namespace Ostrel::Vantic {
class OstrelImage;
}

namespace Brannick::Ui {

class PlayAudio;

// The animations and sounds of one offer card.
class OfferBehaviourAnimationHelper : public ExtendedBehaviour {
 public:
  using Action = AnimatorCallbackHelper::Action;

  void PlayOpenAnimation(Action onEnded);
  void PlayCloseAnimation(Action onEnded);
  void PlayBuyAnimation(Action onEnded);
  void PlayCombineAnimation(Action onEnded);
  void PlayUnlockAnimation(Action onEnded);
  void Describe(Platform::Fields& fields) override;

 private:
  void Play(const std::string& trigger, const Platform::Handle<PlayAudio>& sound, Action onEnded);

  Platform::Handle<AnimatorCallbackHelper> _animatorCallbackHelper;
  std::string _openAnimationTriggerName = "Open";
  std::string _closeAnimationTriggerName = "Close";
  std::string _buyAnimationTriggerName = "Buy";
  std::string _combineAnimationTriggerName = "Combine";
  std::string _unlockAnimationTriggerName = "Unlock";
  Platform::Handle<PlayAudio> _flipSound;
  Platform::Handle<PlayAudio> _unlockSound;
  Platform::Handle<PlayAudio> _openSound;
  Platform::Handle<PlayAudio> _closeSound;
};

// Animates a chain of offers: the chain opens, a bought card flips, the next one unlocks, and
// finally all cards join into one picture. Each animation calls `onEnded` exactly once, even if
// cards are destroyed meanwhile. All of them block input, except for the unlocking.
class OffersSectionAnimationHelper : public SceneObject {
 public:
  using Action = Base::Callback<void()>;

  void Setup(OfferSlots slots, bool areOffersVisible);
  void PlayOpenAnimation(Action onEnded = {});
  void PlayReopenOffersAnimation(Action onEnded = {});
  void PlayCloseAnimation(Action onEnded = {});
  void PlayBuyAnimation(Action onEnded = {});
  void PlayUnlockAnimation(Action onEnded = {});
  void Describe(Platform::Fields& fields) override;

 private:
  using CardAnimation = void (OfferBehaviourAnimationHelper::*)(Action);
  using Filter = std::function<bool(const Model::OfferInstance& shown)>;
  // An object to animate, and the function that starts its animation.
  struct Animation {
    Platform::Handle<ExtendedBehaviour> Actor;
    Base::Callback<void(Action)> Start;
    float DelayAfterPrevious = 0;
    bool HasEnded = false;
  };
  using Animations = std::vector<Animation>;
  struct Play;

  Animation OfSection(const std::string& trigger) const;
  Animations OfCards(CardAnimation animation, float interval = 0, const Filter& filter = {}) const;
  void PlayAll(Animations animations, Action onEnded, bool blocksInput = true);
  static Platform::Routine Run(std::shared_ptr<Play> play, Platform::Finally onEnded);
  void Sound(const Platform::Handle<PlayAudio>& withOffers,
             const Platform::Handle<PlayAudio>& withFullImage) const;
  bool IsChainBought() const;

  Platform::Handle<AnimatorCallbackHelper> _animatorCallbackHelper;
  float _offerSpawnInterval = 0.2F;
  float _offerDisappearInterval = 0.2F;
  std::string _openAnimationTriggerName = "Open";
  std::string _closeAnimationTriggerName = "Close";
  std::string _combineAnimationTriggerName = "Combine";
  Platform::Handle<PlayAudio> _openSound;
  Platform::Handle<PlayAudio> _closeSound;
  Platform::Handle<PlayAudio> _fullImageOpenSound;
  Platform::Handle<PlayAudio> _fullImageCloseSound;
  Platform::Handle<PlayAudio> _fullImageConnectSound;

  // Set at run time, not by layouts.
  OfferSlots _spawnedOffers;
  bool _spawnedOffersVisible = false;
};

// Blends an image between two colours. An animation changes `_blend`.
class ImageColorAnimationHelper : public ExtendedBehaviour {
 public:
  void OnLateUpdate() override;
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomStart() override { ShowBlend(); }

 private:
  void ShowBlend();

  Platform::Handle<Ostrel::Vantic::OstrelImage> _image;
  Platform::Color _firstColor;
  Platform::Color _secondColor;
  float _blend = 0;

  // Set at run time, not by layouts.
  float _lastBlend = 0;
};

}  // namespace Brannick::Ui
