/*
 * Calls the operations that are bound to an event, one binding after another. The operation is
 * looked up by name in the target's description at each call, and gets no argument, the event's
 * value or a fixed one. If a call throws, the failure is logged and the next binding still has its
 * turn.
 */
#include "platform/scene/scene_event.h"

#include <stdexcept>

#include "platform/fields/class_info.h"
#include "platform/scene/game_object.h"
#include "platform/scene/member_name.h"

namespace Platform {

void EventBinding::Describe(Fields& fields) {
  fields(FIELDS(Target, Operation, Passes, FixedValue, FixedObject));
}

bool SceneEventBase::CanPass(const FieldType* passed, const FieldType* parameter) {
  if (!parameter || passed == parameter) return true;
  // Two references match whatever their classes are; other kinds need the identical type object.
  return passed && passed->Kind == FieldKind::Reference && parameter->Kind == FieldKind::Reference;
}

void SceneEventBase::CallBindings(const Argument& value) const {
  // Works on a copy, since an operation may change Bindings during the loop.
  const std::vector<EventBinding> bindings = Bindings;
  for (const EventBinding& binding : bindings) {
    if (!binding.Target) continue;
    try {
      binding.Call(value);
    } catch (...) {
      LogFailure(binding.Name());
    }
  }
}

// Must be called from a catch block, because it reads the current exception.
void SceneEventBase::LogFailure(const std::string& called) const {
  const std::string event = NameOfMember(this);
  Log::Write(LogType::Exception, DescribeException(std::current_exception()) + ", in " + called +
                                     (event.empty() ? "" : ", called by " + event));
}

std::string EventBinding::Name() const {
  if (!Target) return Operation;
  return std::string(Target->Class().ShortName()) + '.' + Operation + " of " +
         Target->Object().Path();
}

void EventBinding::Call(const Argument& value) const {
  Component& target = *Target;
  const Platform::Operation* const operation = target.Description().FindOperation(Operation);
  if (!operation) {
    throw std::invalid_argument(std::string(target.Class().Name()) + " has no operation " +
                                Operation);
  }
  // An operation without a parameter is called without an argument, whatever the binding wants to
  // pass.
  if (Passes == Passing::None || !operation->Parameter) {
    (*operation)(target);
  } else if (Passes == Passing::Value) {
    (*operation)(target, value);
  } else if (operation->Parameter->Kind == FieldKind::Reference) {
    (*operation)(target, Argument(kFieldType<Handle<EngineObject>>, &FixedObject));
  } else {
    (*operation)(target, Argument(FixedValue));
  }
}

}  // namespace Platform
