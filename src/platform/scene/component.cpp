/*
 * Connects a component to its object, class and the current runtime, which carries out the effects
 * of enabling it and of starting routines.
 */
#include "platform/scene/component.h"

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/frame/runtime.h"
#include "platform/scene/game_object.h"
#include "platform/scene/life_cycle.h"

namespace Platform {

Component::Component() = default;
Component::~Component() = default;

Platform::Transform& Component::Transform() const {
  return _object->Transform();
}

const Platform::Description& Component::Description() const {
  return _class->DescriptionOf(*this);
}

void Component::SetEnabled(bool isEnabled) {
  _enabled = isEnabled;
  // Before OnAwake only the flag changes.
  if (_isAwake) Runtime::Current()._lifeCycle->Refresh(*this);
}

bool Component::IsActiveAndEnabled() const {
  return _enabled && _object->IsActiveInHierarchy();
}

RoutineHandle Component::StartRoutine(Routine routine) {
  // A doomed component may still start routines until its burial begins.
  if (!_object->IsActiveInHierarchy() || _stage > Stage::Doomed) return {};
  return Runtime::Current().Routines().Start(std::move(routine), &_routines);
}

void Component::Describe(Fields& fields) {
  // Records that a chain of overrides called its base classes all the way up.
  fields._reachedRoot = true;
  fields(FIELDS(_enabled));
}

}  // namespace Platform
