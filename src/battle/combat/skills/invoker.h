/*
 * Stores one of several possible causes in a variant and offers a getter for each type. The
 * constructors are implicit, so callers can pass a plain pointer where an Invoker is expected.
 */
#pragma once

#include <variant>

#include "battle/combat/heroes/status.h"
#include "battle/combat/skills/skill_behaviour.h"

namespace Brannick::Core::Battle {

// Who or what caused a change of health or mana.
class Invoker {
 public:
  // Holds std::monostate, so all getters return null.
  Invoker() = default;
  // A null caster is treated like no invoker at all.
  Invoker(ISkillCaster* caster) {
    if (caster) _invoker = caster;
  }
  // Statuses and behaviours are held by Ref, while the other types are plain pointers that must
  // outlive the invoker.
  Invoker(IStatus* status) : _invoker(Ref<IStatus>(status)) {}
  Invoker(ISkillBehaviour* behaviour) : _invoker(Ref<ISkillBehaviour>(behaviour)) {}
  Invoker(GameControllerBase* controller) : _invoker(controller) {}
  Invoker(GridCommandsProcessorBase* processor) : _invoker(processor) {}

  // Each of these functions returns null if the invoker is of another type.
  ISkillCaster* Caster() const { return Get<ISkillCaster*>(); }
  IStatus* Status() const { return Get<Ref<IStatus>>().get(); }
  ISkillBehaviour* Behaviour() const { return Get<Ref<ISkillBehaviour>>().get(); }
  GameControllerBase* GameController() const { return Get<GameControllerBase*>(); }
  GridCommandsProcessorBase* GridCommandsProcessor() const {
    return Get<GridCommandsProcessorBase*>();
  }

 private:
  // T() is null for both the pointers and the Refs.
  template <typename T>
  T Get() const {
    const T* const found = std::get_if<T>(&_invoker);
    return found ? *found : T();
  }

  std::variant<std::monostate, ISkillCaster*, Ref<IStatus>, Ref<ISkillBehaviour>,
               GameControllerBase*, GridCommandsProcessorBase*>
      _invoker;
};

}  // namespace Brannick::Core::Battle
