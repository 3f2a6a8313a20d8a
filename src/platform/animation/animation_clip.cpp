/*
 * Names the members of a table's parts that Fields handles. ClipEvent's Target goes through
 * Optional, apart from the other members, while ClipTrack's Target isn't passed on at all, since
 * only code sets it.
 */
#include "platform/animation/animation_clip.h"

#include "platform/fields/fields.h"

namespace Platform {

void ClipEvent::Describe(Fields& fields) {
  fields(FIELDS(Time, Operation, Argument, Receiver));
  fields.Optional(FIELDS(Target));
}

void ClipTrack::Describe(Fields& fields) {
  fields(FIELDS(Object, Component, Field, Values));
}

void AnimationClip::Describe(Fields& fields) {
  fields(FIELDS(Name, Duration, IsLooping, SpeedParameter, Layer, Tracks, Events));
}

void AnimatorRule::Describe(Fields& fields) {
  fields(FIELDS(On, Name, Value, Clip, Stops));
}

void AnimatorTable::Describe(Fields& fields) {
  fields(FIELDS(Clips, Rules, Layers));
}

}  // namespace Platform
