#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "platform/animation/animation_clip.h"
#include "platform/fields/fields.h"

namespace Platform {

class Animator;

// The components anywhere in the tree that have cues and refer to an animator. They are searched
// for on first use.
using FarListeners = std::optional<std::vector<Handle<Component>>>;

// Creates a clip without duration that raises the events of all cues for a cause, so that code that
// waits for these events can go on. The cues are those of components on the animator's object and,
// for triggers, its ancestors. If these have no cue for a trigger, the far listeners' cues are
// used.
AnimationClip CuedClip(Animator& animator, FarListeners& far, AnimationCue::Cause cause,
                       int32_t hash, std::string_view name);

}  // namespace Platform
