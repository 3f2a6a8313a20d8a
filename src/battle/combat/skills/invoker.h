#pragma once

#include <variant>

#include "battle/combat/heroes/status.h"
#include "battle/combat/skills/skill_behaviour.h"

namespace Brannick::Core::Battle {

// Who or what caused a change of health or mana.
class Invoker {
 public:
  Invoker() = default;
  Invoker(ISkillCaster* caster) {
    if (caster) _invoker = caster;
  }
  Invoker(IStatus* status) : _invoker(Ref<IStatus>(status)) {}
  Invoker(ISkillBehaviour* behaviour) : _invoker(Ref<ISkillBehaviour>(behaviour)) {}
  Invoker(IGameController* controller) : _invoker(controller) {}
  Invoker(IGridCommandsProcessor* processor) : _invoker(processor) {}

  // Each gives none when the invoker is something else.
  ISkillCaster* Caster() const { return Get<ISkillCaster*>(); }
  IStatus* Status() const { return Get<Ref<IStatus>>().get(); }
  ISkillBehaviour* Behaviour() const { return Get<Ref<ISkillBehaviour>>().get(); }
  IGameController* GameController() const { return Get<IGameController*>(); }
  IGridCommandsProcessor* GridCommandsProcessor() const { return Get<IGridCommandsProcessor*>(); }

 private:
  template <typename T>
  T Get() const {
    const T* const found = std::get_if<T>(&_invoker);
    return found ? *found : T();
  }

  std::variant<std::monostate, ISkillCaster*, Ref<IStatus>, Ref<ISkillBehaviour>, IGameController*,
               IGridCommandsProcessor*>
      _invoker;
};

}  // namespace Brannick::Core::Battle
