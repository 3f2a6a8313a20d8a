#include "ui/toolkit/animations/animation_event_helper.h"

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<AnimationEventHelper> registered;

}  // namespace

void AnimationEventHelper::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields(FIELDS(_event));
  fields.Call("InvokeEvent", &AnimationEventHelper::InvokeEvent);
}

}  // namespace Brannick::Ui
