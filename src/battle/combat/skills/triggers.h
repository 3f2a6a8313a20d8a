#pragma once

#include <cstdint>

#include "battle/combat/skills/conditions.h"
#include "battle/combat/skills/skill.h"
#include "battle/engine/core/forward.h"

namespace Brannick::Core::Battle {

// The result of one trigger, or the combined result of all triggers of an event.
struct TriggerResult {
  bool IsFired = false;
  bool IsVetoed = false;  // a trigger wants the event to be cancelled
};

class ITrigger : public Shared {
 public:
  virtual TriggerResult ActivateTrigger(ISkillCaster* source, const BattleContext& context,
                                        CommandList& chainedCommands) = 0;
};

// Reacts to events of one hero: it uses a skill and may veto the event.
class Trigger final : public ITrigger {
 public:
  // `output` is whether to veto the event. `skill` may be null. If `conditions` is null, the
  // trigger fires at every event of `source`.
  Trigger(ISkillCaster& source, Ref<ISkill> skill, bool output, Ref<Conditions> conditions,
          bool isSilent);

  TriggerResult ActivateTrigger(ISkillCaster* source, const BattleContext& context,
                                CommandList& chainedCommands) override;

 private:
  bool CanTrigger(ISkillCaster* source, const BattleContext& context);

  ISkillCaster& _source;
  Ref<ISkill> _skill;
  bool _output;
  Ref<Conditions> _conditions;
  bool _isSilent;
};

// Stops endless chains of triggers, such as two heroes that keep striking back at each other. Both
// limits are far above what a normal battle reaches.
class TriggersLimit {
 public:
  static constexpr std::int32_t kMaxDepth = 64;
  static constexpr std::int32_t kMaxFired = 10'000;

  void Reset();
  // Returns false at the limit. Otherwise the caller must call Leave after the trigger.
  bool TryEnter();
  void Leave(bool isFired);

 private:
  std::int32_t _depth = 0;  // number of triggers that run inside each other
  std::int32_t _fired = 0;
  bool _isLogged = false;
};

// The triggers of one kind of event. They may add and remove triggers while they run.
class Triggers final {
 public:
  explicit Triggers(TriggersLimit& limit) : _limit(limit) {}

  void AddTrigger(Ref<ITrigger> trigger);
  void RemoveTrigger(const ITrigger* trigger);
  bool IsEmpty() const { return _triggers.empty(); }
  TriggerResult InvokeTrigger(ISkillCaster* source, const BattleContext& context,
                              CommandList& chainedCommands);

 private:
  TriggersLimit& _limit;
  List<Ref<ITrigger>> _triggers;
};
using ITriggers = Triggers;

// One `Triggers` for each kind of event in a battle.
class TriggersManager final {
 public:
  TriggersManager() = default;
  TriggersManager(const TriggersManager&) = delete;
  TriggersManager& operator=(const TriggersManager&) = delete;

  // The limit applies to each action of the player separately.
  void OnActionStart() { _limit.Reset(); }

  Triggers& BeforeApplyStatusTrigger() { return _beforeApplyStatusTrigger; }
  Triggers& AfterApplyStatusTrigger() { return _afterApplyStatusTrigger; }
  Triggers& OnReceiveDamage() { return _onReceiveDamage; }
  Triggers& OnHeal() { return _onHeal; }
  Triggers& OnDie() { return _onDie; }
  Triggers& OnResurrect() { return _onResurrect; }
  Triggers& OnManaAdd() { return _onManaAdd; }
  Triggers& OnManaRemove() { return _onManaRemove; }
  Triggers& OnApplyDamage() { return _onApplyDamage; }

 private:
  TriggersLimit _limit;
  Triggers _beforeApplyStatusTrigger{_limit};
  Triggers _afterApplyStatusTrigger{_limit};
  Triggers _onReceiveDamage{_limit};
  Triggers _onHeal{_limit};
  Triggers _onDie{_limit};
  Triggers _onResurrect{_limit};
  Triggers _onManaAdd{_limit};
  Triggers _onManaRemove{_limit};
  Triggers _onApplyDamage{_limit};
};

}  // namespace Brannick::Core::Battle
