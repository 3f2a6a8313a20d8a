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

// What the player has won flies to its counter, which counts up when it arrives.
namespace Brannick::Ui {

class CurrencyBar;
class MultiSwitch;

struct CurrencyAnimationConfig {
  float Ratio = 1;  // of the coins; for a burst of particles its seconds
  std::optional<int32_t> ParticlesCount;
  uint16_t ItemTemplateId = 0;              // flies in place of the currency
  std::vector<uint64_t> Pictures = {};      // files; each flies once, in place of all that
  Base::Callback<void()> OnFirstIcon = {};  // also when nothing flies
};

// One flight; it is used again for the next one.
class CurrencyAnimation : public SceneObject {
 public:
  using Config = CurrencyAnimationConfig;
  using Finished = Base::Callback<void(CurrencyAnimation&)>;

  // From where something is shown. The end is told once.
  virtual void Setup(Platform::RectTransform& parent, const Config& config, Finished onFinish);
  void SetCounter(CurrencyBar* counter, Model::CurrencyType currency);
  // The counter shows from now on what there is.
  void FirstIconReachedEvent() const;
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomOnDisable() override;
  void ResetAnimation();
  void OnFirstIcon();
  // Over the middle of what it flies from.
  void PlaceOnParent() const;
  Model::CurrencyType Currency() const { return _currency; }

  Platform::Handle<Platform::RectTransform> _coinsParent;
  Platform::Handle<CurrencyBar> _currencyBar;

 private:
  Platform::Handle<MultiSwitch> _switch;

  // At run time.
  Platform::Handle<Platform::RectTransform> _parent;
  Model::CurrencyType _currency = Model::CurrencyType::Unknown;
  bool _initialized = false;
  bool _firstIconReached = false;
  Finished _onFinish;
  Base::Callback<void()> _onFirstIcon;
};

// One coin of it.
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

  // At run time.
  Platform::Vector2 _endPosition;
  float _duration = 0;
  float _fadeDuration = 0;
  Base::Callback<void()> _onReached;
  Platform::TweenSequence _sequence;
};

// Some coins, which scatter and then fly one by one.
class HomeCurrencyAnimation : public CurrencyAnimation {
 public:
  void Setup(Platform::RectTransform& parent, const Config& config, Finished onFinish) override;
  void Describe(Platform::Fields& fields) override;

  // How many of them fly: at least one.
  static int32_t CountOf(int32_t coins, float ratio);

 private:
  // Of the currency, unless an item is given.
  uint64_t PictureOf(uint16_t item) const;
  Platform::Routine Fly(std::vector<uint64_t> pictures);
  void OnIconReached();

  std::vector<Platform::Handle<BasicCoinAnimation>> _coins;
  Platform::Vector2 _durationRange{0.45F, 0.75F};
  float _fadeDuration = 0.2F;
  float _scatterDuration = 0.25F;
  float _scatterRadius = 60;

  // At run time.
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
  Platform::Handle<Platform::RectTransform> _killZone;  // around the counter
  Platform::Vector2 _ratioRange{0.1F, 0.7F};

  // At run time.
  bool _isFlying = false;
};

// Stands beside a counter and has things fly there.
class CurrencyAnimationManager : public SceneObject {
 public:
  // The end is always told, at once if nothing flies: then the counter shows what there is.
  void CreateAnimation(Platform::RectTransform* parent, const CurrencyAnimationConfig& config,
                       Base::Callback<void()> onFinish = {});
  bool LimitReached() const;
  // While rewards are claimed, the counter waits for what flies.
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
  Model::CurrencyType _currency = Model::CurrencyType::Unknown;  // whose picture flies
  int32_t _animationLimitCount = 1;                              // 0 for any number
  Platform::SceneEvent<> _allAnimationEnded;

  // At run time.
  int32_t _animationInUseCount = 0;
  std::shared_ptr<Ostrel::Vantic::IPrefabPool> _pool;
};

// The sounds of it, for animations and events.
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

  // At run time.
  bool _loop = false;
};

}  // namespace Brannick::Ui
