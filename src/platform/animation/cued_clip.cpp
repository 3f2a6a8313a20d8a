/*
 * Turns the cues that components declare into the events and tracks of a clip. A Collector picks
 * the components concerned with the animator, keeps the cues that match the cause and, for
 * triggers, the hash, and adds them to its clip. CuedClip decides the order of the passes:
 * components around the animator come first, and those elsewhere in the tree are asked only if the
 * first pass gave no events. The result of the tree search is kept in the caller's `far` for later
 * clips.
 */
#include "platform/animation/cued_clip.h"

#include "platform/animation/animator.h"
#include "platform/fields/class_info.h"
#include "platform/scene/game_object.h"

namespace Platform {
namespace {

using Cause = AnimationCue::Cause;

// Calls the visitor with every animator that a value refers to, also within lists and records.
template <class Visitor>
void VisitAnimators(const FieldType& type, void* value, const Visitor& visitor) {
  // A null reference fails the cast and is not visited. Lists and records recurse into their
  // elements and fields, so a list of records that hold animators is covered too.
  if (type.Kind == FieldKind::Reference) {
    EngineObject* const target = static_cast<const HandleBase*>(value)->Target();
    if (const auto* const animator = dynamic_cast<const Animator*>(target)) visitor(*animator);
  } else if (type.Kind == FieldKind::List) {
    for (size_t i = 0; i < type.List->Count(value); ++i)
      VisitAnimators(*type.Element, type.List->At(value, i), visitor);
  } else if (type.Kind == FieldKind::Record) {
    for (const Field& field : type.Record().Fields)
      VisitAnimators(*field.Type, field.In(value), visitor);
  }
}

class Collector {
 public:
  Collector(Animator& animator, FarListeners& far, int32_t hash, std::string_view name)
      : _animator(animator), _far(far), _hash(hash), _name(name) {}

  // Goes from the animator's object up to the root, except for enabling, which concerns the object
  // alone. A component here that refers to no animator is taken to mean this one.
  void CollectAround(Cause cause) {
    for (const GameObject* each = &_animator.Object(); each; each = each->Parent()) {
      for (const auto& component : each->Components())
        Collect(cause, *component, RefersToAnimator(*component, true));
      if (cause == Cause::Enabling) return;
    }
  }

  void CollectFar(Cause cause) {
    if (!_far) FindFar();
    for (const Handle<Component>& component : *_far) {
      // Handles may have lost their components and references may have changed since the search,
      // so both are checked again.
      if (component) Collect(cause, *component, RefersToAnimator(*component, false));
    }
  }

  AnimationClip Clip;

 private:
  void FindFar() {
    const GameObject* root = &_animator.Object();
    while (root->Parent())
      root = root->Parent();
    // Filled even if nothing is found, so that an empty result isn't searched for again.
    // Components that refer to the animator only later are not picked up.
    _far.emplace();
    for (Component* const component : root->GetAllInChildren<Component>(true)) {
      if (RefersToAnimator(*component, false)) _far->emplace_back(component);
    }
  }

  // Returns whether the component refers to `_animator`, or `ifToNone` if it refers to no animator.
  // Always returns false for components that expect no events from clips.
  bool RefersToAnimator(Component& component, bool ifToNone) const {
    if (component.Description().Cues.empty()) return false;
    bool refersToIt = false;
    bool refersToOthers = false;
    for (const Field& field : component.Description().Fields) {
      VisitAnimators(*field.Type, field.In(&component), [&](const Animator& animator) {
        (&animator == &_animator ? refersToIt : refersToOthers) = true;
      });
    }
    // A component that refers to several animators counts for each of them.
    return refersToIt || (ifToNone && !refersToOthers);
  }

  void Collect(Cause cause, Component& component, bool isConcerned) {
    if (!isConcerned) return;
    for (const AnimationCue& cue : component.Description().Cues) {
      if (cue.On != cause) continue;
      if (cause == Cause::Trigger) {
        const std::string_view trigger = TriggerOf(component, cue);
        // Compared by hash, because the caller may not know the name. In that case the clip is
        // named after the matching trigger.
        if (Animator::Hash(trigger) != _hash) continue;
        Clip.Name = trigger;
      }
      Add(component, cue);
    }
  }

  // A cue's trigger can be the name of a text field, whose current value is then the trigger, or
  // else the trigger itself. The returned view may point into the component's string, so it must
  // not outlive or survive a change of that field.
  static std::string_view TriggerOf(const Component& component, const AnimationCue& cue) {
    const Field* const field = component.Description().FindField(cue.Trigger);
    if (!field || field->Type->Kind != FieldKind::Text) return cue.Trigger;
    return *static_cast<const std::string*>(field->In(&component));
  }

  void Add(Component& component, const AnimationCue& cue) {
    // The track is constantly 1, so the field shows completed progress as soon as the clip is
    // applied. The preset target lets the player bind without a path.
    if (!cue.Progress.empty()) {
      Clip.Tracks.push_back({.Object = {},
                             .Component = std::string(component.Class().Name()),
                             .Field = std::string(cue.Progress),
                             .Values = Curve::Constant(1),
                             .Target = &component});
    }
    for (const std::string_view operation : cue.Events) {
      ClipEvent event{.Operation = std::string(operation),
                      .Argument = cue.On == Cause::AnyTrigger ? std::string(_name) : std::string(),
                      .Receiver = std::string(cue.Receiver)};
      // Without a named receiver, the event goes to the component that declared the cue.
      if (cue.Receiver.empty()) event.Target = &component;
      Clip.Events.push_back(std::move(event));
    }
  }

  Animator& _animator;
  FarListeners& _far;
  int32_t _hash;
  std::string_view _name;
};

}  // namespace

AnimationClip CuedClip(Animator& animator, FarListeners& far, Cause cause, int32_t hash,
                       std::string_view name) {
  Collector collector(animator, far, hash, name);
  collector.CollectAround(cause);
  // Without a name there is nothing to pass to cues for any trigger, so those passes and the far
  // search are left out.
  if (cause == Cause::Trigger && !name.empty()) {
    if (collector.Clip.Events.empty()) collector.CollectFar(cause);
    // Events before this count belong to the trigger itself. If the count hasn't grown after the
    // next pass, nobody nearby listens for any trigger, and the far components are asked.
    const size_t own = collector.Clip.Events.size();
    collector.CollectAround(Cause::AnyTrigger);
    if (collector.Clip.Events.size() == own) collector.CollectFar(Cause::AnyTrigger);
  }
  if (!name.empty()) collector.Clip.Name = name;
  // A member is not moved implicitly on return, so this avoids copying the clip.
  return std::move(collector.Clip);
}

}  // namespace Platform
