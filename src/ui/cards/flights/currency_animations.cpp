/*
 * Makes rewards fly from a place on the screen to a currency counter. The manager takes an
 * animation from its pool, gives it the counter and calls `Setup`, which starts either coins or
 * particles. The first arrival makes the counter count up, and the last one leads to
 * `ResetAnimation`, whose callback returns the animation to the pool and then tells the caller.
 * Animations are reused, so `Setup` must renew the state of the last flight. `HoldCounter` freezes
 * the counter beforehand, and a first arrival or `ReleaseCounter` ends that.
 */
#include "ui/cards/flights/currency_animations.h"

#include <algorithm>
#include <cmath>

#include "app/contract/audio.h"
#include "app/contract/service_locator.h"
#include "app/contract/sounds.h"
#include "data/root/data_root.h"
#include "framework/core/engine/ostrel_image.h"
#include "framework/core/engine/prefab_pool.h"
#include "framework/core/engine/prefabs_pools.h"
#include "model/items/currencies.h"
#include "model/items/item_template.h"
#include "platform/animation/tweens.h"
#include "platform/device/host.h"
#include "platform/effects/particle_system.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/frame/runtime.h"
#include "platform/scene/game_object.h"
#include "platform/ui/canvas.h"
#include "platform/ui/rect_transform.h"
#include "ui/toolkit/assets/show_file.h"
#include "ui/toolkit/currencies/currency_bar.h"
#include "ui/toolkit/switches/multi_switches.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<CurrencyAnimation, BasicCoinAnimation, HomeCurrencyAnimation,
                           ParticlesCurrencyAnimation, CurrencyAnimationManager,
                           CollectCurrencySounds>
    registered;
const Platform::DefaultClass<CurrencyAnimation, HomeCurrencyAnimation> defaultAnimation;

// Draws flying rewards above popups, since they may start in one.
void DrawAboveScreens(Platform::GameObject& flight) {
  // A reused flight already has its canvas, so one is added only when it is missing.
  auto& canvas = flight.GetOrAdd<Platform::Canvas>();
  canvas.SetOverridesSorting(true);
  canvas.SetSortingLayerName("Tutorial");
}

}  // namespace

void CurrencyAnimation::Setup(Platform::RectTransform& parent, const Config& config,
                              Finished onFinish) {
  _parent = &parent;
  _onFirstIcon = config.OnFirstIcon;
  _onFinish = std::move(onFinish);
  // A reused animation still has this flag set from its last flight. Left set, it would keep the
  // counter from counting up.
  _firstIconReached = false;
  _initialized = true;
  if (_switch) _switch->SetState(true);
  PlaceOnParent();
}

void CurrencyAnimation::SetCounter(CurrencyBar* counter, Model::CurrencyType currency) {
  // A counter that is already set, by the layout or by an earlier flight, takes precedence.
  if (!_currencyBar) _currencyBar = counter;
  _currency = currency;
}

void CurrencyAnimation::PlaceOnParent() const {
  if (!_parent || !_coinsParent) return;
  const auto corners = _parent->WorldCorners();
  // Corners 0 and 2 are diagonally opposite, so their midpoint is the centre: (10, 20) and (110,
  // 60) give (60, 40).
  _coinsParent->SetPosition((corners[0] + corners[2]) * 0.5F);
}

void CurrencyAnimation::FirstIconReachedEvent() const {
  if (!_currencyBar) return;
  _currencyBar->SetRefreshOnEvent(true);
  _currencyBar->AnimateCurrencyCounter(true);
}

void CurrencyAnimation::OnFirstIcon() {
  // This is called for every arrival, but only the first one in a flight gets past this line.
  if (std::exchange(_firstIconReached, true)) return;
  FirstIconReachedEvent();
  if (const auto reached = std::exchange(_onFirstIcon, {})) reached();
}

void CurrencyAnimation::ResetAnimation() {
  // The finish callback deactivates this object, which leads back here through `CustomOnDisable`.
  // The flag is cleared first, so that the second call does nothing and `onFinish` runs once.
  if (!std::exchange(_initialized, false)) return;
  OnFirstIcon();  // the counter must count up even if the flight was stopped early
  if (_switch) _switch->SetState(false);
  // The callback is moved out before it runs, because it may start a new flight that reuses this
  // object and stores another callback. For the same reason, nothing may touch the members after
  // this call.
  if (const Finished finished = std::exchange(_onFinish, {})) finished(*this);
}

void CurrencyAnimation::CustomOnDisable() {
  // A flight that is cut short by disabling the object still counts as finished, so its callbacks
  // run.
  ResetAnimation();
  SceneObject::CustomOnDisable();
}

void CurrencyAnimation::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_coinsParent));
  fields.Optional(FIELDS(_switch, _currencyBar));
  fields.Call("FirstIconReachedEvent", &CurrencyAnimation::FirstIconReachedEvent);
}

void BasicCoinAnimation::Setup(Platform::Vector2 endPosition, float seconds, float fadeSeconds,
                               Base::Callback<void()> onReached) {
  _endPosition = endPosition;
  _duration = seconds;
  // The fade can't be longer than the flight, or it would have to start before the flight does. A
  // flight of 0.15 seconds with a fade of 0.2 gets a fade of 0.15.
  _fadeDuration = std::min(fadeSeconds, seconds);
  _onReached = std::move(onReached);
  _image->SetColor(Platform::Color{1, 1, 1, 1});
}

// The coin may still be fading out after its last flight. This stops the fade and makes the coin
// opaque again.
void BasicCoinAnimation::ShowPicture(uint64_t fileId) {
  _sequence.Kill();
  _image->SetColor(Platform::Color{1, 1, 1, 1});
  ShowFile(*_image, fileId);
}

void BasicCoinAnimation::Run() {
  using Platform::Graphic;
  using Platform::RectTransform;
  using Platform::Tween;
  _sequence.Kill();
  _sequence = Platform::TweenSequence();
  _sequence.Append(Tween::Property(*_coin, &RectTransform::AnchoredPosition,
                                   &RectTransform::SetAnchoredPosition, _endPosition, _duration));
  // The fade overlaps the end of the movement: with a flight of 0.6 seconds and a fade of 0.2, it
  // starts at 0.4.
  _sequence.Insert(_duration - _fadeDuration,
                   Tween::Property(static_cast<Graphic&>(*_image), &Graphic::Alpha,
                                   &Graphic::SetAlpha, 0, _fadeDuration));
  _sequence.OnComplete({this, &BasicCoinAnimation::OnIconReached});
}

void BasicCoinAnimation::OnIconReached() {
  // Back to the starting point for the next flight. The coin is reset and hidden before the
  // callback, since the callback of the last coin ends the whole flight.
  _coin->SetAnchoredPosition({0, 0});
  Object().SetActive(false);
  if (const auto reached = std::exchange(_onReached, {})) reached();
}

void BasicCoinAnimation::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.SameObject(FIELDS(_coin, _image));
}

// Halves are rounded to the nearest even number.
int32_t HomeCurrencyAnimation::CountOf(int32_t coins, float ratio) {
  // Of 10 coins, a ratio of 0.25 gives 2.5 and thus 2, while 0.75 gives 7.5 and thus 8.
  const auto share = static_cast<int32_t>(std::nearbyint(static_cast<float>(coins) * ratio));
  // The upper limit is applied last, so the result is 0 if there are no coins at all.
  return std::min(coins, std::max(1, share));
}

void HomeCurrencyAnimation::Setup(Platform::RectTransform& parent, const Config& config,
                                  Finished onFinish) {
  // This must come first: `ResetAnimation` below does nothing until the animation is initialized,
  // and then `onFinish` would not be called.
  CurrencyAnimation::Setup(parent, config, std::move(onFinish));
  std::vector<uint64_t> pictures = config.Pictures;
  if (pictures.empty()) {
    const int32_t count = CountOf(static_cast<int32_t>(_coins.size()), config.Ratio);
    pictures.assign(static_cast<size_t>(count), PictureOf(config.ItemTemplateId));
  }
  // Each picture needs a coin of its own. With 12 pictures and 10 coins, the last 2 pictures are
  // dropped.
  pictures.resize(std::min(pictures.size(), _coins.size()));
  if (pictures.empty()) return ResetAnimation();
  // A routine left over from an earlier flight would move the same coins.
  _flight.Stop();
  // The routine owns its pictures, because it goes on after `Setup` has returned and `config` may
  // be gone by then.
  _flight = StartRoutine(Fly(std::move(pictures)));
}

uint64_t HomeCurrencyAnimation::PictureOf(uint16_t item) const {
  const auto& services = Services();
  if (item == 0) item = services.Currencies()->GetCurrency(Currency()).ItemTemplateId();
  // A currency without an item gives file id 0, and no template is looked up.
  if (item == 0) return 0;
  return services.DataRoot()->ItemsTemplates().GetOrDefault(item, true)->Data().File();
}

// While the coins scatter, they follow their starting point, which may still be moving. Then they
// fly to the counter.
Platform::Routine HomeCurrencyAnimation::Fly(std::vector<uint64_t> pictures) {
  Platform::Random& random = Platform::Host::Current().Random();
  // Set before any coin can arrive, since each arrival counts this down and the flight ends at 0.
  _flying = static_cast<int32_t>(pictures.size());
  for (size_t i = 0; i < _coins.size(); ++i) {
    BasicCoinAnimation& coin = *_coins[i];
    // The remaining coins are switched off too, as an earlier flight may have used more of them.
    coin.Object().SetActive(i < pictures.size());
    if (i >= pictures.size()) continue;
    coin.ShowPicture(pictures[i]);
    auto& place = static_cast<Platform::RectTransform&>(coin.Transform());
    place.SetAnchoredPosition({0, 0});
    // A random direction within a full turn, in radians. With the default radius of 60, a coin
    // ends up between 24 and 60 units from the start.
    const double angle = random.Value() * 6.2832;
    const auto radius = static_cast<double>(random.Range(0.4F, 1.0F) * _scatterRadius);
    Platform::Tween::Property(place, &Platform::RectTransform::AnchoredPosition,
                              &Platform::RectTransform::SetAnchoredPosition,
                              Platform::Vector2{static_cast<float>(std::cos(angle) * radius),
                                                static_cast<float>(std::sin(angle) * radius)},
                              _scatterDuration);
  }
  const double start = Platform::Runtime::Current().Time().Time;
  // Waits frame by frame instead of once for the whole time, so that the coins' parent can be
  // moved along in every frame.
  while (Platform::Runtime::Current().Time().Time < start + _scatterDuration) {
    PlaceOnParent();
    co_await Platform::NextFrame();
  }
  // Without a counter, the coins fly to the position of this animation.
  const Platform::Transform& target = _currencyBar ? _currencyBar->Transform() : Transform();
  // Calculated only after the scattering, because the end is relative to the coins' parent, which
  // has been moving until now.
  const Platform::Vector3 end = _coinsParent->ToLocal(target.Position());
  for (size_t i = 0; i < pictures.size(); ++i) {
    BasicCoinAnimation& coin = *_coins[i];
    // Each coin gets its own random duration, so that they arrive one after another and not all at
    // once.
    coin.Setup({end.X, end.Y}, random.Range(_durationRange.X, _durationRange.Y), _fadeDuration,
               {this, [this] { OnIconReached(); }});
    coin.Run();
  }
}

void HomeCurrencyAnimation::OnIconReached() {
  OnFirstIcon();
  PlaySound(Currency() == Model::CurrencyType::Gems ? Sounds::Gems : Sounds::Coins);
  // This comes last, because ending the flight may start a new one that sets `_flying` again.
  if (--_flying == 0) ResetAnimation();
}

void HomeCurrencyAnimation::Describe(Platform::Fields& fields) {
  CurrencyAnimation::Describe(fields);
  fields(FIELDS(_coins, _durationRange, _fadeDuration, _scatterDuration, _scatterRadius));
}

void ParticlesCurrencyAnimation::Setup(Platform::RectTransform& parent, const Config& config,
                                       Finished onFinish) {
  constexpr float kBurstSeconds = 0.4F;
  // No count means that the burst is controlled by `Ratio` alone; the 1 merely passes the check
  // for an empty flight below.
  const int32_t count = config.ParticlesCount.value_or(1);
  // With a count, the burst has a fixed length. Otherwise `Ratio` is its length in seconds, kept
  // within the range: by default, 1 becomes 0.7 and 0.05 becomes 0.1.
  _particleSystem->SetDuration(config.ParticlesCount
                                   ? kBurstSeconds
                                   : std::clamp(config.Ratio, _ratioRange.X, _ratioRange.Y));
  if (config.ParticlesCount) _particleSystem->SetMaxParticles(count);
  CurrencyAnimation::Setup(parent, config, std::move(onFinish));
  // Checked after the base class's `Setup`, so that an empty flight still updates the counter and
  // calls `onFinish`.
  if (count < 1) return ResetAnimation();
  _isFlying = true;
  _particleSystem->Play();
}

// Ends the flight when no particles are left, even if no particle has reached the counter.
void ParticlesCurrencyAnimation::OnLateUpdate() {
  if (!_isFlying) return;
  for (Platform::Particle& particle : _particleSystem->Particles()) {
    // Without a kill zone, particles just live out their time, and the counter counts up when the
    // flight ends.
    if (!_killZone || !_killZone->Contains(particle.Position)) continue;
    particle.Remaining = -1;
    OnFirstIcon();
    PlaySound(Sounds::Item);
  }
  if (_particleSystem->IsPlaying()) return;
  // Cleared before `ResetAnimation`, whose callback may start a new flight on this object and set
  // the flag again.
  _isFlying = false;
  ResetAnimation();
}

void ParticlesCurrencyAnimation::Describe(Platform::Fields& fields) {
  CurrencyAnimation::Describe(fields);
  fields(FIELDS(_particleSystem, _ratioRange));
  fields.Optional(FIELDS(_killZone));
}

void CurrencyAnimationManager::CustomAwake() {
  SceneObject::CustomAwake();
  // Without a template there is no pool, and `CreateAnimation` then finishes every request at
  // once.
  if (!_animation) return;
  Platform::GameObject& original = _animation->Object();
  // The template itself stays hidden; the flights use objects from the pool.
  original.SetActive(false);
  _pool = Services().PrefabsPools()->InstantiatePool(&original, &Object(), original.Name());
}

void CurrencyAnimationManager::OnDestroyed() {
  if (_pool) _pool->DestroyPool();
}

bool CurrencyAnimationManager::LimitReached() const {
  // With a limit of 1, a second request during a flight doesn't wait but finishes at once. Limits
  // below 1 mean no limit.
  return _animationLimitCount >= 1 && _animationInUseCount >= _animationLimitCount;
}

void CurrencyAnimationManager::HoldCounter() const {
  // Must be followed by a flight or by `ReleaseCounter`, or else the counter stays frozen.
  if (_currencyBar) _currencyBar->SetRefreshOnEvent(false);
}

void CurrencyAnimationManager::ReleaseCounter() const {
  if (!_currencyBar) return;
  _currencyBar->SetRefreshOnEvent(true);
  // Counts up only if the amount has changed in the meantime.
  if (!_currencyBar->IsUpToDate()) _currencyBar->AnimateCurrencyCounter(true);
}

void CurrencyAnimationManager::CreateAnimation(Platform::RectTransform* parent,
                                               const CurrencyAnimationConfig& config,
                                               Base::Callback<void()> onFinish) {
  const bool canFly = parent && _pool && !LimitReached() && Object().IsActiveInHierarchy();
  Platform::GameObject* const object = canFly ? _pool->GetOrCreate(&Object()) : nullptr;
  auto* const animation = object ? object->Get<CurrencyAnimation>() : nullptr;
  // Nothing can fly, so the steps of a flight happen right here in the same order: counter, first
  // icon, finish.
  if (!animation) {
    ReleaseCounter();
    if (config.OnFirstIcon) config.OnFirstIcon();
    if (onFinish) onFinish();
    return;
  }
  // Counted before `Setup`, because an empty flight ends within `Setup` and is already subtracted
  // there.
  ++_animationInUseCount;
  DrawAboveScreens(*object);
  object->SetActive(true);
  // The currency must be known before `Setup`, which may choose the coins' picture by it.
  animation->SetCounter(_currencyBar.Get(), _currency);
  animation->Setup(
      *parent, config,
      [self = Platform::Handle(this), onFinish = std::move(onFinish)](CurrencyAnimation& finished) {
        if (self) self->ReturnToPool(finished);
        if (onFinish) onFinish();
      });
}

void CurrencyAnimationManager::ReturnToPool(CurrencyAnimation& animation) {
  --_animationInUseCount;
  animation.Object().SetActive(false);
  _pool->Return(&animation.Object());
  // Raised when the last flight is back in the pool, before that flight's own `onFinish` runs.
  if (_animationInUseCount <= 0) _allAnimationEnded();
}

void CurrencyAnimationManager::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.Template(FIELDS(_animation));
  fields.Optional(FIELDS(_currencyBar));
  fields(FIELDS(_currency, _animationLimitCount, _allAnimationEnded));
}

void CollectCurrencySounds::Play(const std::string& sound) const {
  // Sounds start only while the object is active, whereas `Stop` has no such condition, so a loop
  // can still be ended while the object is being disabled.
  if (!sound.empty() && Object().IsActiveInHierarchy()) {
    Services().AudioManager()->PlaySound(AudioResource(sound), this);
  }
}

void CollectCurrencySounds::Stop(const std::string& sound) const {
  if (!sound.empty()) Services().AudioManager()->StopSound(AudioResource(sound), this);
}

void CollectCurrencySounds::PlayCollectClickSound() {
  if (_sounds) Play(_sounds->GetCollectClickSound(_soundType));
}

void CollectCurrencySounds::PlayCollectLoopSound() {
  // Remembered so that `CustomOnDisable` can end a loop that nobody has stopped.
  _loop = true;
  if (_sounds) Play(_sounds->GetCollectLoopSound(_soundType));
}

void CollectCurrencySounds::PlayCollectEnd() {
  if (_sounds) Play(_sounds->GetCollectEndSound(_soundType));
}

void CollectCurrencySounds::StopCollectClick() {
  if (_sounds) Stop(_sounds->GetCollectClickSound(_soundType));
}

void CollectCurrencySounds::StopCollectLoop() {
  _loop = false;
  if (_sounds) Stop(_sounds->GetCollectLoopSound(_soundType));
}

void CollectCurrencySounds::CustomOnDisable() {
  if (_loop) StopCollectLoop();
  SceneObject::CustomOnDisable();
}

void CollectCurrencySounds::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_soundType));
  fields.Optional(FIELDS(_sounds));
  // Layouts bind to these names, so renaming one breaks the layouts that use it.
  fields.Call("PlayCollectClickSound", &CollectCurrencySounds::PlayCollectClickSound);
  fields.Call("PlayCollectLoopSound", &CollectCurrencySounds::PlayCollectLoopSound);
  fields.Call("PlayCollectEnd", &CollectCurrencySounds::PlayCollectEnd);
  fields.Call("StopCollectClick", &CollectCurrencySounds::StopCollectClick);
  fields.Call("StopCollectLoop", &CollectCurrencySounds::StopCollectLoop);
}

}  // namespace Brannick::Ui
