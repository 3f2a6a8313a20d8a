#pragma once

#include <vector>

#include "app/contract/scene_object.h"
#include "base/callback.h"
#include "model/records/reward_entry_slot.h"
#include "platform/frame/routine.h"
#include "platform/math/vector.h"
#include "platform/scene/handle.h"

namespace Platform {
class RectTransform;
}

namespace Brannick::Ui {

class CurrencyAnimationManager;

// Makes all claimed rewards fly: each currency to its counter, heroes and other items in one burst
// each. Blocks input until they have arrived.
class IdleRewardsAnimationManager : public SceneObject {
 public:
  using Rewards = std::vector<Model::RewardEntrySlot>;

  // Starts the flights at a point in the world. `onFinished` is always called, once.
  void CreateAnimation(const Rewards& rewards, Platform::Vector3 spawnPoint, float ratio,
                       Base::Callback<void()> onFinished = {});
  // Starts the flights of the last rewards that the server has sent.
  void CreateAnimation(Base::Callback<void()> onFinished = {});
  static Rewards GetRewards();
  // Returns the rewards in `answer`, or an empty list if it contains none. `GetRewards()` would
  // then return older rewards, because the client keeps the last ones that it has received.
  static Rewards GetRewards(const FlatBuffersNetworkResponse& answer);
  // Keeps the counters unchanged until the rewards arrive. To be called before the claim is sent.
  void HoldCounters() const;
  // Lets the counters show the current amounts again, after a refused claim or when all rewards
  // have arrived.
  void ReleaseCounters() const;
  // Returns the manager that lets this reward fly, or null. Unlike `CreateAnimation` of this class,
  // that manager doesn't block input.
  CurrencyAnimationManager* ManagerOf(const Model::RewardEntrySlot& reward) const;
  bool PlayingAnimation() const { return _effects > 0; }
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomOnDisable() override;

 private:
  struct Flight;
  struct Effect;

  CurrencyAnimationManager* CounterOf(const Model::RewardEntrySlot& reward) const;
  Platform::Routine Fly(std::shared_ptr<Effect> effect);
  void Finish(const std::shared_ptr<Effect>& effect);

  Platform::Handle<CurrencyAnimationManager> _elixirManager;
  Platform::Handle<CurrencyAnimationManager> _goldManager;
  Platform::Handle<CurrencyAnimationManager> _gemManager;
  Platform::Handle<CurrencyAnimationManager> _energyManager;
  Platform::Handle<CurrencyAnimationManager> _heroManager;
  Platform::Handle<CurrencyAnimationManager> _itemManager;
  Platform::Handle<Platform::RectTransform> _animationRoot;
  float _animationSpawnOffset = 0.2F;
  float _defaultValue = 1;

  // Set at run time, not by layouts.
  int32_t _effects = 0;
  std::vector<std::shared_ptr<Effect>> _running;
};

}  // namespace Brannick::Ui
