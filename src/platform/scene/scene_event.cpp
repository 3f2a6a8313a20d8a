#include "platform/scene/scene_event.h"

#include <stdexcept>

#include "platform/fields/class_info.h"

namespace Platform {

void EventBinding::Describe(Fields& fields) {
  fields(FIELDS(Target, Operation, Passes, FixedValue, FixedObject));
}

void SceneEventBase::CallBindings(const Argument& value) const {
  const std::vector<EventBinding> bindings = Bindings;
  for (const EventBinding& binding : bindings) {
    if (binding.Target) Log::Guard([&] { binding.Call(value); });
  }
}

void EventBinding::Call(const Argument& value) const {
  Component& target = *Target;
  const Platform::Operation* const operation = target.Description().FindOperation(Operation);
  if (!operation) {
    throw std::invalid_argument(std::string(target.Class().Name()) + " has no operation " +
                                Operation);
  }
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
