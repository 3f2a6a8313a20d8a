#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "app/contract/scene_object.h"
#include "base/callback.h"
#include "model/items/currency_type.h"
#include "platform/animation/tween.h"
#include "platform/frame/routine.h"
#include "platform/math/vector.h"
#include "platform/scene/handle.h"
#include "platform/scene/scene_event.h"
#include "ui/toolkit/configs/lookup_configs.h"

namespace Ostrel::Vantic {
class IPrefabPool;
class OstrelImage;
}  // namespace Ostrel::Vantic
namespace Platform {
class ParticleSystem;
class RectTransform;
}  // namespace Platform

// Animations of rewards that fly to their counters. A counter counts up when the first reward
// arrives.
namespace Brannick::Ui {

class CurrencyBar;
class MultiSwitch;

struct CurrencyAnimationConfig {
  float Ratio = 1;  // share of the coins that fly; for particles, how many seconds the burst lasts
  std::optional<int32_t> ParticlesCount;
  uint16_t ItemTemplateId = 0;  // if not 0, this item flies instead of the currency
  // File ids of pictures. If there are any, each of them flies once.
  std::vector<uint64_t> Pictures = {};
  // called when the first icon arrives, or at once if nothing flies
  Base::Callback<void()> OnFirstIcon = {};
};

// The animation of one flight. It is reused for later flights.
class CurrencyAnimation : public SceneObject {
 public:
  using Config = CurrencyAnimationConfig;
  using Finished = Base::Callback<void(CurrencyAnimation&)>;

  // Starts a flight from the centre of `parent`. `onFinish` is called once.
  virtual void Setup(Platform::RectTransform& parent, const Config& config, Finished onFinish);
  void SetCounter(CurrencyBar* counter, Model::CurrencyType currency);
  // Makes the counter count up to the current amount and follow changes again.
  void FirstIconReachedEvent() const;
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomOnDisable() override;
  void ResetAnimation();
  void OnFirstIcon();
  // Moves the coins to the centre of the object from which they fly.
  void PlaceOnParent() const;
  Model::CurrencyType Currency() const { return _currency; }

  Platform::Handle<Platform::RectTransform> _coinsParent;
  Platform::Handle<CurrencyBar> _currencyBar;

 private:
  Platform::Handle<MultiSwitch> _switch;

  // Set at run time, not by layouts.
  Platform::Handle<Platform::RectTransform> _parent;
  Model::CurrencyType _currency = Model::CurrencyType::Unknown;
  bool _initialized = false;
  bool _firstIconReached = false;
  Finished _onFinish;
  Base::Callback<void()> _onFirstIcon;
};

// One coin of a HomeCurrencyAnimation.
class BasicCoinAnimation : public SceneObject {
 public:
  void Setup(Platform::Vector2 endPosition, float seconds, float fadeSeconds,
             Base::Callback<void()> onReached);
  void Run();
  void ShowPicture(uint64_t fileId);
  void Describe(Platform::Fields& fields) override;

 private:
  void OnIconReached();

  Platform::Handle<Platform::RectTransform> _coin;
  Platform::Handle<Ostrel::Vantic::OstrelImage> _image;

  // Set at run time, not by layouts.
  Platform::Vector2 _endPosition;
  float _duration = 0;
  float _fadeDuration = 0;
  Base::Callback<void()> _onReached;
  Platform::TweenSequence _sequence;
};

// Some coins that scatter and then fly to the counter at different speeds.
class HomeCurrencyAnimation : public CurrencyAnimation {
 public:
  void Setup(Platform::RectTransform& parent, const Config& config, Finished onFinish) override;
  void Describe(Platform::Fields& fields) override;

  // Returns how many of the coins fly: at least one.
  static int32_t CountOf(int32_t coins, float ratio);

 private:
  // Returns the picture of the item, or that of the currency if `item` is 0.
  uint64_t PictureOf(uint16_t item) const;
  Platform::Routine Fly(std::vector<uint64_t> pictures);
  void OnIconReached();

  std::vector<Platform::Handle<BasicCoinAnimation>> _coins;
  Platform::Vector2 _durationRange{0.45F, 0.75F};
  float _fadeDuration = 0.2F;
  float _scatterDuration = 0.25F;
  float _scatterRadius = 60;

  // Set at run time, not by layouts.
  int32_t _flying = 0;
  Platform::RoutineHandle _flight;
};

// A burst of particles.
class ParticlesCurrencyAnimation : public CurrencyAnimation {
 public:
  void Setup(Platform::RectTransform& parent, const Config& config, Finished onFinish) override;
  void OnLateUpdate() override;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Platform::ParticleSystem> _particleSystem;
  Platform::Handle<Platform::RectTransform> _killZone;  // particles end here, at the counter
  Platform::Vector2 _ratioRange{0.1F, 0.7F};

  // Set at run time, not by layouts.
  bool _isFlying = false;
};

// A component beside a counter that makes rewards fly there.
class CurrencyAnimationManager : public SceneObject {
 public:
  // Always calls `onFinish`. If nothing can fly, it does so at once, and the counter shows the
  // current amount.
  void CreateAnimation(Platform::RectTransform* parent, const CurrencyAnimationConfig& config,
                       Base::Callback<void()> onFinish = {});
  bool LimitReached() const;
  // Keeps the counter unchanged while rewards are claimed, until the first one arrives.
  void HoldCounter() const;
  void ReleaseCounter() const;
  void OnDestroyed() override;
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  void ReturnToPool(CurrencyAnimation& animation);

  Platform::Handle<CurrencyAnimation> _animation;
  Platform::Handle<CurrencyBar> _currencyBar;
  Model::CurrencyType _currency = Model::CurrencyType::Unknown;  // the currency whose picture flies
  int32_t _animationLimitCount = 1;  // maximum number of flights at a time; 0 for no limit
  Platform::SceneEvent<> _allAnimationEnded;

  // Set at run time, not by layouts.
  int32_t _animationInUseCount = 0;
  std::shared_ptr<Ostrel::Vantic::IPrefabPool> _pool;
};

// Plays the sounds for collecting a currency. Layouts bind animations and scene events to the
// methods of this class.
class CollectCurrencySounds : public SceneObject {
 public:
  void PlayCollectClickSound();
  void PlayCollectLoopSound();
  void PlayCollectEnd();
  void StopCollectClick();
  void StopCollectLoop();
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomOnDisable() override;

 private:
  void Play(const std::string& sound) const;
  void Stop(const std::string& sound) const;

  CollectCurrencySoundType _soundType = CollectCurrencySoundType::None;
  Platform::Handle<CollectCurrencyConfig> _sounds;

  // Set at run time, not by layouts.
  bool _loop = false;
};

}  // namespace Brannick::Ui
