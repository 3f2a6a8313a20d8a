#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "platform/animation/animation_clip.h"
#include "platform/fields/fields.h"

namespace Platform {

class Animator;

// The components elsewhere in the tree that refer to an animator and announce events. They are
// searched for once, when somebody first asks.
using FarListeners = std::optional<std::vector<Handle<Component>>>;

// A clip that lasts no time and raises all that the components around an animator announce for a
// cause, so that whoever waits for it goes on. Asked are those on the animator's object and above
// it, and when these have nothing to say to a trigger, the far ones.
AnimationClip CuedClip(Animator& animator, FarListeners& far, AnimationCue::Cause cause,
                       int32_t hash, std::string_view name);

}  // namespace Platform
