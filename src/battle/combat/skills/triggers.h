#pragma once

#include "battle/combat/skills/conditions.h"
#include "battle/combat/skills/skill.h"
#include "battle/engine/core/forward.h"

namespace Brannick::Core::Battle {

// What the triggers of an event answered.
struct TriggerResult {
  bool IsFired = false;
  bool IsVetoed = false;  // one of them asks for the event to be cancelled
};

class ITrigger : public Shared {
 public:
  virtual TriggerResult ActivateTrigger(ISkillCaster* source, const BattleContext& context,
                                        CommandList& chainedCommands) = 0;
};

// Answers the events of one hero: uses a skill and may veto the event.
class Trigger final : public ITrigger {
 public:
  // Without a skill it only answers; without conditions it always fires.
  Trigger(ISkillCaster& source, Ref<ISkill> skill, bool output, Ref<IConditions> conditions,
          bool isSilent);

  TriggerResult ActivateTrigger(ISkillCaster* source, const BattleContext& context,
                                CommandList& chainedCommands) override;

 private:
  bool CanTrigger(ISkillCaster* source, const BattleContext& context);

  ISkillCaster& _source;
  Ref<ISkill> _skill;
  bool _output;
  Ref<IConditions> _conditions;
  bool _isSilent;
};

// The triggers of one kind of event. They may add and remove triggers while they run.
class Triggers final {
 public:
  void AddTrigger(Ref<ITrigger> trigger);
  void RemoveTrigger(const ITrigger* trigger);
  TriggerResult InvokeTrigger(ISkillCaster* source, const BattleContext& context,
                              CommandList& chainedCommands);

 private:
  List<Ref<ITrigger>> _triggers;
};
using ITriggers = Triggers;

// The events of a battle that triggers answer.
class TriggersManager final {
 public:
  ITriggers& BeforeApplyStatusTrigger() { return _beforeApplyStatusTrigger; }
  ITriggers& AfterApplyStatusTrigger() { return _afterApplyStatusTrigger; }
  ITriggers& OnReceiveDamage() { return _onReceiveDamage; }
  ITriggers& OnHeal() { return _onHeal; }
  ITriggers& OnDie() { return _onDie; }
  ITriggers& OnResurrect() { return _onResurrect; }
  ITriggers& OnManaAdd() { return _onManaAdd; }
  ITriggers& OnManaRemove() { return _onManaRemove; }
  ITriggers& OnApplyDamage() { return _onApplyDamage; }

 private:
  Triggers _beforeApplyStatusTrigger;
  Triggers _afterApplyStatusTrigger;
  Triggers _onReceiveDamage;
  Triggers _onHeal;
  Triggers _onDie;
  Triggers _onResurrect;
  Triggers _onManaAdd;
  Triggers _onManaRemove;
  Triggers _onApplyDamage;
};

}  // namespace Brannick::Core::Battle
