#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "base/enum_names.h"
#include "platform/animation/curve.h"
#include "platform/scene/component.h"
#include "platform/scene/handle.h"

namespace Platform {

class Fields;

// Calls an operation by name on the components of the animator's object, or of its nearest ancestor
// that has such an operation.
struct ClipEvent {
  float Time = 0;
  std::string Operation = {};
  std::string Argument = {};      // for an operation that takes one
  std::string Receiver = {};      // if set, only components of this class are called
  Handle<Component> Target = {};  // set at run time; only this component is called

  bool operator==(const ClipEvent&) const = default;
  void Describe(Fields& fields);
};

// A number that a clip changes along a curve.
struct ClipTrack {
  std::string Object = {};     // path from the animator's object: "Panel/Icon"; "" for that object
  std::string Component = {};  // class name; "GameObject" to activate or deactivate the object
  std::string Field = {};
  Curve Values = {};
  Handle<Platform::Component> Target = {};  // set at run time, instead of object and class

  bool operator==(const ClipTrack&) const = default;
  void Describe(Fields& fields);
};

struct AnimationClip {
  std::string Name = {};
  float Duration = 0;
  bool IsLooping = false;
  // A float parameter of the animator; a value of 0 or less counts as 1.
  std::string SpeedParameter = {};
  int Layer = 0;
  std::vector<ClipTrack> Tracks = {};
  std::vector<ClipEvent> Events = {};

  bool operator==(const AnimationClip&) const = default;
  void Describe(Fields& fields);
};

// Starts a clip, ends others, or both, when its cause occurs.
struct AnimatorRule {
  enum class Cause : uint8_t {
    Trigger,
    // The next four causes occur when the parameter changes, if it then has this relation to Value.
    // Bools count as 0 or 1.
    Equal,
    NotEqual,
    Greater,
    Less,
    Start,  // the animator was enabled, rebound or given a new table
    End,    // the clip called `Name` has reached its end
  };
  friend constexpr auto EnumNames(Cause) {
    using enum Cause;
    return std::to_array<Base::EnumEntry>({{Trigger, "Trigger"},
                                           {Equal, "Equal"},
                                           {NotEqual, "NotEqual"},
                                           {Greater, "Greater"},
                                           {Less, "Less"},
                                           {Start, "Start"},
                                           {End, "End"}});
  }

  Cause On = Cause::Trigger;
  std::string Name = {};  // of the trigger, the parameter or the clip
  float Value = 0;
  std::string Clip = {};
  std::vector<std::string> Stops = {};  // clips that the rule ends at once

  void Describe(Fields& fields);
};

// The clips of an animator, and the rules that start and end them. Several clips can play at the
// same time.
struct AnimatorTable {
  std::vector<AnimationClip> Clips = {};
  std::vector<AnimatorRule> Rules = {};
  std::vector<std::string> Layers = {};

  void Describe(Fields& fields);
};

}  // namespace Platform
