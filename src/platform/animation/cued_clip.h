#pragma once

#include <string_view>

#include "platform/animation/animation_clip.h"
#include "platform/fields.h"

namespace Platform {

class Animator;

// A clip that lasts no time and raises all that the components around an animator announce for a
// cause, so that whoever waits for it goes on. Asked are those on the animator's object and above
// it, and when these have nothing to say to a trigger, all that refer to the animator.
AnimationClip CuedClip(Animator& animator, AnimationCue::Cause cause, int32_t hash,
                       std::string_view name);

}  // namespace Platform
