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

// Has everything that was claimed fly to its place at the same time: each currency to its counter,
// heroes and other items in a burst each. Input is blocked meanwhile.
class IdleRewardsAnimationManager : public SceneObject {
 public:
  using Rewards = std::vector<Model::RewardEntrySlot>;

  // From a point of the world. The end is always told, once.
  void CreateAnimation(const Rewards& rewards, Platform::Vector3 spawnPoint, float ratio,
                       Base::Callback<void()> onFinished = {});
  // For the rewards of the server's last answer.
  void CreateAnimation(Base::Callback<void()> onFinished = {});
  static Rewards GetRewards();
  // What this one has brought, for the last rewards stay in the data root.
  static Rewards GetRewards(const FlatBuffersNetworkResponse& answer);
  // Counters wait for what will fly, from before the claim on.
  void HoldCounters() const;
  // Each shows what there is: after a refusal, and when all has flown.
  void ReleaseCounters() const;
  // Has a reward fly to its place, for whoever doesn't want to block input; null when it has none.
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

  // At run time.
  int32_t _effects = 0;
  std::vector<std::shared_ptr<Effect>> _running;
};

}  // namespace Brannick::Ui
