#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "platform/animation/animation_clip.h"
#include "platform/fields/fields.h"

namespace Platform {

class Animator;

// Components anywhere in the tree that refer to an animator and expect events from its clips (see
// AnimationCue). They are searched for on first use.
using FarListeners = std::optional<std::vector<Handle<Component>>>;

// Creates a clip that replaces a missing one. It has no duration, and raises the events that
// components expect for the cause (see AnimationCue), so that code that waits for these events can
// go on. The components are those of the animator's object and, for triggers, of its ancestors. If
// none of them expects events for a trigger, the components in `far` are used.
AnimationClip CuedClip(Animator& animator, FarListeners& far, AnimationCue::Cause cause,
                       int32_t hash, std::string_view name);

}  // namespace Platform
