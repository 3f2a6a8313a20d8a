#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/event.h"
#include "platform/animation/animation_clip.h"
#include "platform/animation/clip_player.h"
#include "platform/animation/cued_clip.h"
#include "platform/fields/fields.h"
#include "platform/scene/component.h"

namespace Platform {

class AnimatorSystem;
struct FrameTime;

// Plays the clips of its table according to the table's rules. Clips change values of components
// along curves, and call operations at set times. Routines wait for these calls, so they are
// reliable:
//
// - Triggers and parameters take effect after the frame's routines, and a clip raises its first
//   event in the next frame at the earliest. Each clip raises at most one event a frame, and ends
//   in a frame without an event.
// - Setting a trigger again while its clip plays restarts the clip.
// - A trigger without a clip raises the events that components announce for it (see AnimationCue).
// - When the animator or its object is disabled, all clips end silently. Triggers and parameters
//   are reset. Animated values jump to the end of their clip, unless it loops or is held. While the
//   animator is disabled, clips can't be played, and triggers and parameters can't be set.
class Animator : public Component {
 public:
  using Action = ClipPlayer::Action;

  // Parameters and clips are identified by their names, or by the hashes of their names.
  static int32_t Hash(std::string_view name);

  ~Animator() override;

  // `ended` is called when the clip has ended, or was ended by another one.
  void SetTrigger(std::string_view name, Action ended = {});
  void SetTrigger(int32_t hash) { SetTrigger(hash, {}, {}); }
  // Cancels triggers that have not taken effect yet.
  void ResetTrigger(std::string_view name) { ResetTrigger(Hash(name)); }
  void ResetTrigger(int32_t hash);

  void SetBool(std::string_view name, bool value) { SetValue(Hash(name), value); }
  void SetBool(int32_t hash, bool value) { SetValue(hash, value); }
  bool GetBool(std::string_view name) const { return GetBool(Hash(name)); }
  bool GetBool(int32_t hash) const { return GetValue(hash) != 0; }
  void SetInteger(std::string_view name, int32_t value) { SetValue(Hash(name), value); }
  void SetInteger(int32_t hash, int32_t value) { SetValue(hash, value); }
  int32_t GetInteger(std::string_view name) const { return GetInteger(Hash(name)); }
  int32_t GetInteger(int32_t hash) const { return static_cast<int32_t>(GetValue(hash)); }
  void SetFloat(std::string_view name, float value) { SetValue(Hash(name), value); }
  void SetFloat(int32_t hash, float value) { SetValue(hash, value); }
  float GetFloat(std::string_view name) const { return GetFloat(Hash(name)); }
  float GetFloat(int32_t hash) const { return static_cast<float>(GetValue(hash)); }

  // Whether there is any clip at all.
  bool HasGraph() const { return !_table.Clips.empty(); }
  const AnimatorTable& Table() const { return _table; }
  // Throws if one of the animator's own events calls it.
  void SetTable(AnimatorTable table);

  // Ends all clips, resets triggers and parameters, restores the animated values from before the
  // first clip, and starts again.
  void Rebind();
  // Applies triggers and parameters, and advances the clips at once. Events are still raised in the
  // next frames.
  void Update(float seconds);

  // Returns -1 if there is no such layer. Layer 0 always has the full weight.
  int LayerIndex(std::string_view name) const;
  float LayerWeight(int layer) const;
  void SetLayerWeight(int layer, float weight);

  struct ClipState {
    const AnimationClip* Clip = nullptr;  // null if there is none
    float NormalizedTime = 0;

    explicit operator bool() const { return Clip != nullptr; }
  };
  // The clip that started last, if any is playing.
  ClipState CurrentClip(int layer = 0) const;
  // The clip that a waiting trigger will start, or that follows the current one.
  ClipState NextClip(int layer = 0) const;
  // Plays the clip from `normalizedTime` on, which is 0 for its start and 1 for its end. At 1, the
  // last event is still raised. Unknown clips are reported.
  void Play(std::string_view clip, float normalizedTime = 0) { Play(Hash(clip), normalizedTime); }
  void Play(int32_t clip, float normalizedTime = 0) { MoveTo(clip, normalizedTime, false); }
  // Shows the clip at this time, and keeps it there until another call moves it.
  void Hold(std::string_view clip, float normalizedTime) { Hold(Hash(clip), normalizedTime); }
  void Hold(int32_t clip, float normalizedTime) { MoveTo(clip, normalizedTime, true); }

  void AddEvent(std::string_view clip, ClipEvent event);

  // Raised when a clip has ended or was ended by another one. If another clip follows, it is
  // already playing by then.
  Base::Event<const AnimationClip&>& Left() { return _left; }

  void Describe(Fields& fields) override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  friend class AnimatorSystem;

  struct Parameter {
    int32_t Hash;
    double Value = 0;
    double Obeyed = 0;  // the value for which the animator last applied its rules
  };
  struct Trigger {
    int32_t Hash;
    std::string Name;
    Action Ended;
  };

  void SetTrigger(int32_t hash, std::string_view name, Action ended);
  void SetValue(int32_t hash, double value);
  double GetValue(int32_t hash) const;

  void Wake();
  bool IsBusy() const;
  void Step(const FrameTime& time);
  void TakeCauses();
  void StartBy(Trigger trigger);
  void StartBy(const Parameter& parameter);
  void StartAnew();
  // Returns false if the rule's clip is missing.
  bool Follow(const AnimatorRule& rule, std::vector<Action>& endActions);
  void StartSubstitute(AnimationCue::Cause cause, int32_t hash, std::string_view name,
                       std::vector<Action>& endActions);
  void Start(AnimationClip& clip, std::vector<Action>& endActions);
  void Stop(ClipPlayer& player);
  void ApplyValues();
  void RaiseEvents();
  void EndClips();
  void End(ClipPlayer& player);
  void DropAll();
  void MoveTo(int32_t clip, float normalizedTime, bool isHeld);

  AnimationClip* FindClip(int32_t hash);
  ClipPlayer* FindPlayer(const AnimationClip& clip) const;
  ClipPlayer& PlayerOf(AnimationClip& clip);
  void Append(ClipPlayer& player);
  float SpeedOf(const ClipPlayer& player) const;

  AnimatorTable _table;
  bool _isUnscaled = false;

  // Set at run time, not by layouts.
  std::vector<Parameter> _parameters;
  std::vector<Trigger> _triggers;  // not handled yet
  std::vector<float> _layerWeights;
  std::vector<std::unique_ptr<ClipPlayer>> _players;         // of every clip that ever played
  std::vector<ClipPlayer*> _playing;                         // in the order of their start
  std::vector<std::unique_ptr<AnimationClip>> _substitutes;  // for missing clips
  FarListeners _farListeners;
  std::vector<Action> _endedByOthers;
  Base::Event<const AnimationClip&> _left;
  // Components whose OnAnimationApplied is called by ApplyValues. Empty at other times.
  std::vector<Handle<Component>> _listeners;
  int _stepDepth = 0;
  bool _isOn = false;
  bool _hasChanges = false;  // whether a parameter has changed since the last step
  bool _startsAnew = false;
  bool _isListed = false;  // whether AnimatorSystem has this animator in its list
};

}  // namespace Platform
