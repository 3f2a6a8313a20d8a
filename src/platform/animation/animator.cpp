/*
 * Turns triggers, parameter changes and the animator's start into playing clips. SetTrigger and
 * SetValue only record a cause and put the animator on AnimatorSystem's list through Wake. Step
 * then takes the causes, advances the players, applies their values, raises due events and ends
 * finished clips, in this order. Update does the first three at once and leaves events and ends to
 * a later Step. Players are matched to clips by address, so clips must not move while players
 * exist. Callbacks may call the animator again, so queued actions, listeners and due events are
 * moved or copied out before they are used.
 */
#include "platform/animation/animator.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "platform/animation/animator_system.h"
#include "platform/device/log.h"
#include "platform/fields/class_info.h"
#include "platform/frame/frame_time.h"
#include "platform/frame/runtime.h"
#include "platform/scene/game_object.h"

namespace Platform {
namespace {

const Registered<Animator> registered;

using Cause = AnimatorRule::Cause;

// The double is compared with the rule's float without a tolerance. A value from SetFloat passes
// through double unchanged, so Equal works for it. Causes that aren't conditions never hold.
bool Holds(const AnimatorRule& rule, double value) {
  switch (rule.On) {
    case Cause::Equal:
      return value == rule.Value;
    case Cause::NotEqual:
      return value != rule.Value;
    case Cause::Greater:
      return value > rule.Value;
    case Cause::Less:
      return value < rule.Value;
    default:
      return false;
  }
}

// Relies on Equal, NotEqual, Greater and Less being adjacent in Cause, in this order. A new cause
// between them would count as a condition.
bool IsCondition(const AnimatorRule& rule) {
  return rule.On >= Cause::Equal && rule.On <= Cause::Less;
}

// Replaces negative times and times that aren't finite by 0. The latter are also reported, since
// they would never be reached.
void MakeValid(float& time, const AnimationClip& clip, const GameObject& object) {
  // This has to come before the call of max, which would return a NaN unchanged.
  if (!std::isfinite(time)) {
    AnimatorSystem::ReportOnce(
        "Clip \"" + clip.Name + "\" of \"" + object.Name() + "\" has a time that is not finite",
        object);
    time = 0;
  }
  time = std::max(time, 0.0F);
}

void MakeValid(AnimationClip& clip, const GameObject& object) {
  MakeValid(clip.Duration, clip, object);
  for (ClipEvent& event : clip.Events)
    MakeValid(event.Time, clip, object);
  // A stable sort keeps events with equal times in the order of the table. AddEvent needs the
  // sorted order for its binary search.
  std::ranges::stable_sort(clip.Events, {}, &ClipEvent::Time);
}

// The result tells whether the component has the operation, not how the call went.
bool CallOn(Component& component, const ClipEvent& event) {
  const Operation* const operation = component.Description().FindOperation(event.Operation);
  if (!operation) return false;
  const Argument argument = operation->Parameter ? Argument(event.Argument) : Argument();
  Log::Guard([&] { (*operation)(component, argument); }, &component);
  return true;
}

// Searches the object and its ancestors for components that have the event's operation. Calls it on
// all such components of the nearest object.
bool CallAround(GameObject& object, const ClipEvent& event) {
  const ClassInfo* const receiver = ClassInfo::Find(event.Receiver);
  // An empty receiver admits components of every class, but a name that matches no class admits
  // none, so that a misspelt receiver doesn't reach the wrong components.
  if (!receiver && !event.Receiver.empty()) return false;
  bool wasCalled = false;
  for (GameObject* each = &object; each && !wasCalled; each = each->Parent()) {
    // The index and the repeated call of size() allow an operation to add or remove components
    // during the loop. The ancestors are left out only once all components of this object have had
    // their turn.
    for (size_t i = 0; i < each->Components().size(); ++i) {
      Component& component = *each->Components()[i];
      if (!receiver || receiver->IsInstance(component)) wasCalled |= CallOn(component, event);
    }
  }
  return wasCalled;
}

void Raise(GameObject& object, const AnimationClip& clip, const ClipEvent& event) {
  // A lost target drops the event without a report. Without this check, Get might yield null, and
  // the event would go to other components through CallAround.
  if (event.Target.IsLost()) return;
  Component* const target = event.Target.Get();
  if (target ? CallOn(*target, event) : CallAround(object, event)) return;
  const std::string receiver = event.Receiver.empty() ? "" : event.Receiver + ".";
  AnimatorSystem::ReportOnce("Clip \"" + clip.Name + "\" of \"" + object.Name() + "\" calls " +
                                 receiver + event.Operation +
                                 ", but no component there has this operation",
                             object);
}

}  // namespace

// This is 32-bit FNV-1a, which relies on unsigned wrap-around. The cast to uint8_t keeps letters
// above 127 from being sign-extended, so the hash doesn't depend on whether char is signed. An
// empty name hashes to 2166136261, which is returned as -2128831035.
int32_t Animator::Hash(std::string_view name) {
  uint32_t hash = 2166136261U;
  for (const char letter : name)
    hash = (hash ^ static_cast<uint8_t>(letter)) * 16777619U;
  return static_cast<int32_t>(hash);
}

Animator::~Animator() {
  if (_isListed) Runtime::Current().System<AnimatorSystem>().Remove(*this);
}

void Animator::Describe(Fields& fields) {
  Component::Describe(fields);
  fields(FIELDS(_table, _isUnscaled));
}

void Animator::OnEnabled() {
  // Update may have called this method already. The second call must not set _startsAnew again, or
  // the start rules would be followed twice.
  if (std::exchange(_isOn, true)) return;
  _startsAnew = true;
  Wake();
}

// Finish needs the players that are still in _playing, so it comes before DropAll. End actions and
// Left are not called here.
void Animator::OnDisabled() {
  _isOn = false;
  for (size_t i = 0; i < _playing.size(); ++i)
    _playing[i]->Finish(LayerWeight(_playing[i]->Clip().Layer));
  DropAll();
}

void Animator::Wake() {
  if (std::exchange(_isListed, true)) return;
  Runtime::Current().System<AnimatorSystem>().Add(*this);
}

// True while there is something left for a step to do. A held clip stays in _playing, so it keeps
// the animator busy.
bool Animator::IsBusy() const {
  return !_playing.empty() || !_triggers.empty() || !_endedByOthers.empty() || _hasChanges ||
         _startsAnew;
}

void Animator::DropAll() {
  for (ClipPlayer* const player : _playing) {
    player->Stop();
    // The actions are taken and discarded, so that they are neither called now nor left over for
    // the player's next run.
    player->TakeEndActions();
  }
  _playing.clear();
  // A parameter that isn't in the list reads as 0, so clearing the list resets both Value and
  // Obeyed.
  _parameters.clear();
  _triggers.clear();
  _endedByOthers.clear();
  _hasChanges = _startsAnew = false;
}

// Players are matched to the table's clips by address. They are therefore stopped and destroyed
// before the table is replaced, and a step, which still uses them, forbids the change. DropAll
// also discards queued calls of Left that point to old clips.
void Animator::SetTable(AnimatorTable table) {
  if (_stepDepth > 0)
    throw std::logic_error("An animator's table can't be replaced while it plays");
  DropAll();
  _players.clear();
  _table = std::move(table);
  if (!IsActiveAndEnabled()) return;
  _startsAnew = true;
  Wake();
}

void Animator::Rebind() {
  DropAll();
  // Covers every player created for the current table, including those that have stopped, since
  // their clips may have changed values too. The players themselves are kept.
  for (const auto& player : _players)
    player->Restore();
  if (!IsActiveAndEnabled()) return;
  _startsAnew = true;
  Wake();
}

void Animator::SetTrigger(std::string_view name, Action ended) {
  SetTrigger(Hash(name), name, std::move(ended));
}

void Animator::SetTrigger(int32_t hash, std::string_view name, Action ended) {
  // While the animator is disabled, the trigger is dropped together with `ended`, which is then
  // never called.
  if (!IsActiveAndEnabled()) return;
  _triggers.push_back({hash, std::string(name), std::move(ended)});
  Wake();
}

void Animator::ResetTrigger(int32_t hash) {
  std::erase_if(_triggers, [&](const Trigger& trigger) { return trigger.Hash == hash; });
}

void Animator::SetValue(int32_t hash, double value) {
  if (!IsActiveAndEnabled()) return;
  auto place = std::ranges::find(_parameters, hash, &Parameter::Hash);
  if (place == _parameters.end()) {
    place = _parameters.insert(place, {.Hash = hash});
  }
  // A new parameter starts at 0, so setting it to 0 for the first time adds it but causes no step.
  if (place->Value == value) return;
  place->Value = value;
  _hasChanges = true;
  Wake();
}

double Animator::GetValue(int32_t hash) const {
  const auto place = std::ranges::find(_parameters, hash, &Parameter::Hash);
  return place == _parameters.end() ? 0 : place->Value;
}

int Animator::LayerIndex(std::string_view name) const {
  const auto place = std::ranges::find(_table.Layers, name);
  return place == _table.Layers.end() ? -1 : static_cast<int>(place - _table.Layers.begin());
}

// Layer 0, negative layers and layers without a stored weight count as 1.
float Animator::LayerWeight(int layer) const {
  const bool isSet = layer > 0 && static_cast<size_t>(layer) < _layerWeights.size();
  return isSet ? _layerWeights[layer] : 1;
}

void Animator::SetLayerWeight(int layer, float weight) {
  if (layer <= 0 || static_cast<size_t>(layer) >= _table.Layers.size()) return;
  // Layers without a weight get 1, and the others keep theirs. With four layers, setting only
  // layer 2 to 0.5 gives 1, 1, 0.5, 1.
  _layerWeights.resize(_table.Layers.size(), 1);
  _layerWeights[layer] = std::clamp(weight, 0.0F, 1.0F);
}

Animator::ClipState Animator::CurrentClip(int layer) const {
  // _playing is in the order of starts, so the search from its end finds the latest clip of the
  // layer.
  for (auto player = _playing.rbegin(); player != _playing.rend(); ++player) {
    const AnimationClip& clip = (*player)->Clip();
    if (clip.Layer == layer) return {&clip, (*player)->NormalizedTime()};
  }
  return {};
}

// This is a forecast from waiting triggers and End rules alone. Changed parameters aren't
// considered, and the first rule with a clip on this layer wins.
Animator::ClipState Animator::NextClip(int layer) const {
  const auto after = [&](Cause cause, int32_t hash) -> const AnimationClip* {
    for (const AnimatorRule& rule : _table.Rules) {
      if (rule.On != cause || Hash(rule.Name) != hash) continue;
      const auto clip = std::ranges::find(_table.Clips, rule.Clip, &AnimationClip::Name);
      if (clip != _table.Clips.end() && clip->Layer == layer) return &*clip;
    }
    return nullptr;
  };
  for (const Trigger& trigger : _triggers) {
    if (const AnimationClip* const clip = after(Cause::Trigger, trigger.Hash)) return {clip, 0};
  }
  const ClipState current = CurrentClip(layer);
  return {current ? after(Cause::End, Hash(current.Clip->Name)) : nullptr, 0};
}

AnimationClip* Animator::FindClip(int32_t hash) {
  const auto clip = std::ranges::find_if(
      _table.Clips, [&](const AnimationClip& each) { return Hash(each.Name) == hash; });
  return clip == _table.Clips.end() ? nullptr : &*clip;
}

ClipPlayer* Animator::FindPlayer(const AnimationClip& clip) const {
  for (const auto& player : _players) {
    if (&player->Clip() == &clip) return player.get();
  }
  return nullptr;
}

ClipPlayer& Animator::PlayerOf(AnimationClip& clip) {
  if (ClipPlayer* const player = FindPlayer(clip)) return *player;
  // Done once per clip, before its player exists, because sorting later would change the indices
  // of events under a running player.
  MakeValid(clip, Object());
  _players.push_back(std::make_unique<ClipPlayer>(Object(), clip));
  return *_players.back();
}

void Animator::AddEvent(std::string_view name, ClipEvent event) {
  AnimationClip* const clip = FindClip(Hash(name));
  if (!clip) {
    AnimatorSystem::ReportOnce("The animator of \"" + Object().Name() + "\" has no clip \"" +
                                   std::string(name) + "\" to add an event to",
                               *this);
    return;
  }
  // PlayerOf comes first, since it puts the clip's events in order, as upper_bound requires. With
  // events at 0, 0.5, 0.5 and 1, a new one at 0.5 gets index 3, after its equals. The player is
  // then told this index, because later events have moved up by one.
  ClipPlayer& player = PlayerOf(*clip);
  MakeValid(event.Time, *clip, Object());
  const auto place = std::ranges::upper_bound(clip->Events, event.Time, {}, &ClipEvent::Time);
  const auto index = static_cast<size_t>(place - clip->Events.begin());
  clip->Events.insert(place, std::move(event));
  player.EventAdded(index);
}

void Animator::MoveTo(int32_t hash, float normalizedTime, bool isHeld) {
  if (!IsActiveAndEnabled()) return;
  AnimationClip* const clip = FindClip(hash);
  if (!clip) {
    if (!HasGraph()) return;  // the animator has no clips yet
    AnimatorSystem::ReportOnce(
        "The animator of \"" + Object().Name() + "\" has no clip with the requested name", *this);
    return;
  }
  ClipPlayer& player = PlayerOf(*clip);
  player.MoveTo(normalizedTime, isHeld);
  Append(player);
  Wake();
}

void Animator::Append(ClipPlayer& player) {
  // A player may be in _playing only once. Removing it first also moves a restarted clip to the
  // end, where CurrentClip looks first.
  std::erase(_playing, &player);
  _playing.push_back(&player);
}

void Animator::Start(AnimationClip& clip, std::vector<Action>& endActions) {
  ClipPlayer& player = PlayerOf(clip);
  player.Start();
  Append(player);
  // The exchange empties the caller's list. If several rules answer one trigger, the first clip to
  // start thus gets the actions, and they run once.
  for (Action& action : std::exchange(endActions, {}))
    player.AddEndAction(std::move(action));
}

void Animator::Stop(ClipPlayer& player) {
  player.Stop();
  std::erase(_playing, &player);
  // The actions are queued for EndClips rather than called here, so that the clip replacing this
  // one is already playing when they run.
  std::ranges::move(player.TakeEndActions(), std::back_inserter(_endedByOthers));
  if (_left) _endedByOthers.push_back([this, clip = &player.Clip()] { _left(*clip); });
}

// Stops come before the start, so a rule that names the same clip in both ends it and plays it
// anew. A rule without a clip counts as followed.
bool Animator::Follow(const AnimatorRule& rule, std::vector<Action>& endActions) {
  for (const std::string& name : rule.Stops) {
    const AnimationClip* const clip = FindClip(Hash(name));
    ClipPlayer* const player = clip ? FindPlayer(*clip) : nullptr;
    if (player && player->IsPlaying()) Stop(*player);
  }
  if (rule.Clip.empty()) return true;
  if (AnimationClip* const clip = FindClip(Hash(rule.Clip))) {
    Start(*clip, endActions);
    return true;
  }
  AnimatorSystem::ReportOnce("The animator of \"" + Object().Name() + "\" has no clip \"" +
                                 rule.Clip + "\" that \"" + rule.Name + "\" starts",
                             *this);
  return false;
}

void Animator::StartSubstitute(AnimationCue::Cause cause, int32_t hash, std::string_view name,
                               std::vector<Action>& endActions) {
  AnimationClip wanted = CuedClip(*this, _farListeners, cause, hash, name);
  auto place =
      std::ranges::find_if(_substitutes, [&](const auto& each) { return *each == wanted; });
  if (place == _substitutes.end()) {
    // Each substitute has its own allocation, so its address stays the same when the vector grows.
    // Equal clips share one substitute and thus one player.
    place = _substitutes.insert(place, std::make_unique<AnimationClip>(std::move(wanted)));
  }
  AnimationClip& clip = **place;
  const bool isCued = !clip.Events.empty();
  if (isCued || !name.empty()) {
    AnimatorSystem::ReportOnce("The animator of \"" + Object().Name() + "\" has no clip for " +
                                   (clip.Name.empty() ? "its start" : '"' + clip.Name + '"'),
                               *this, false);
  }
  // A clip without events is still started if someone waits for its end. Otherwise there is
  // nothing to play.
  if (isCued || !endActions.empty()) Start(clip, endActions);
}

void Animator::TakeCauses() {
  if (std::exchange(_startsAnew, false)) StartAnew();
  if (std::exchange(_hasChanges, false)) {
    for (Parameter& parameter : _parameters) {
      // Only the values at the time of the step matter. A parameter that went from 0 to 1 and back
      // to 0 since the last step equals Obeyed, so no rule is tried.
      if (std::exchange(parameter.Obeyed, parameter.Value) != parameter.Value) StartBy(parameter);
    }
  }
  if (_triggers.empty()) return;
  // The list is emptied first, so a trigger set during this loop waits for the next pass.
  for (Trigger& trigger : std::exchange(_triggers, {}))
    StartBy(std::move(trigger));
}

void Animator::StartAnew() {
  bool hasRule = false;
  std::vector<Action> none;
  for (const AnimatorRule& rule : _table.Rules) {
    if (rule.On == Cause::Start) hasRule |= Follow(rule, none);
  }
  if (!hasRule) StartSubstitute(AnimationCue::Cause::Enabling, 0, {}, none);
}

void Animator::StartBy(const Parameter& parameter) {
  bool hasRule = false;
  std::vector<Action> none;
  for (const AnimatorRule& rule : _table.Rules) {
    if (!IsCondition(rule) || Hash(rule.Name) != parameter.Hash) continue;
    // A rule whose condition fails still counts as a rule for the parameter. With a rule for
    // Greater than 5 and a value of 3, nothing starts, not even a substitute.
    hasRule |= !Holds(rule, parameter.Value) || Follow(rule, none);
  }
  if (hasRule || parameter.Value <= 0) return;
  StartSubstitute(AnimationCue::Cause::Trigger, parameter.Hash, {}, none);
}

void Animator::StartBy(Trigger trigger) {
  std::vector<Action> endActions;
  if (trigger.Ended) endActions.push_back(std::move(trigger.Ended));
  bool hasRule = false;
  for (const AnimatorRule& rule : _table.Rules) {
    if (rule.On != Cause::Trigger || Hash(rule.Name) != trigger.Hash) continue;
    hasRule |= Follow(rule, endActions);
  }
  if (!hasRule) {
    StartSubstitute(AnimationCue::Cause::Trigger, trigger.Hash, trigger.Name, endActions);
  }
  // If the rules only stopped clips, no player has taken the actions. They are queued here so that
  // `ended` is still called.
  std::ranges::move(endActions, std::back_inserter(_endedByOthers));
}

float Animator::SpeedOf(const ClipPlayer& player) const {
  if (player.SpeedParameter() == 0) return 1;
  const float speed = GetFloat(player.SpeedParameter());
  // Zero, negative, infinite and NaN speeds become 1. The comparison with 0 already rejects NaN.
  return speed > 0 && std::isfinite(speed) ? speed : 1;
}

void Animator::ApplyValues() {
  // Unlike an iterator, the index stays usable if applying a value changes _playing, for instance
  // through OnDisabled.
  for (size_t i = 0; i < _playing.size(); ++i)
    _playing[i]->Apply(LayerWeight(_playing[i]->Clip().Layer));
  for (const ClipPlayer* const player : _playing)
    player->CollectListeners(_listeners);
  if (_listeners.empty()) return;
  // The list is taken out because a listener may call Update, which fills _listeners again. It is
  // put back empty below to reuse its memory.
  auto listeners = std::exchange(_listeners, {});
  for (const Handle<Component>& listener : listeners) {
    Component* const component = listener.Get();
    if (!component || !component->IsActiveAndEnabled()) continue;
    Log::Guard([&] { component->OnAnimationApplied(); }, component);
  }
  listeners.clear();
  _listeners = std::move(listeners);
}

// An event may start and stop any clip, so each event is raised only if its own clip is still
// playing by then.
void Animator::RaiseEvents() {
  // The event is a copy, since an operation may call AddEvent and move the clip's events. Run
  // tells a restarted clip from the run that the event was taken from.
  struct Due {
    ClipPlayer* Player;
    uint32_t Run;
    ClipEvent Event;
  };
  std::vector<Due> due;
  for (ClipPlayer* const player : _playing) {
    if (const ClipEvent* const event = player->TakeEvent()) {
      due.push_back({player, player->Run(), *event});
    }
  }
  for (const Due& each : due) {
    if (each.Player->IsPlaying() && each.Player->Run() == each.Run) {
      Raise(Object(), each.Player->Clip(), each.Event);
    }
  }
}

void Animator::EndClips() {
  if (!_endedByOthers.empty()) {
    // Actions queued from here on, such as those of clips that End stops through a rule, wait for
    // the next step.
    for (const Action& action : std::exchange(_endedByOthers, {}))
      Log::Guard([&] { action(); }, this);
  }
  for (;;) {
    // The search begins anew each time, because End and its callbacks can change _playing.
    const auto ended =
        std::ranges::find_if(_playing, [](const ClipPlayer* player) { return player->HasEnded(); });
    if (ended == _playing.end()) return;
    End(**ended);
  }
}

void Animator::End(ClipPlayer& player) {
  // The clip is removed before the rules are followed, so that an End rule can start the same clip
  // again. Left and the end actions come last, when any following clip is already playing.
  player.Stop();
  std::erase(_playing, &player);
  std::vector<Action> none;
  const int32_t hash = Hash(player.Clip().Name);
  for (const AnimatorRule& rule : _table.Rules) {
    if (rule.On == Cause::End && Hash(rule.Name) == hash) Follow(rule, none);
  }
  Log::Guard([&] { _left(player.Clip()); }, this);
  for (const Action& action : player.TakeEndActions())
    Log::Guard([&] { action(); }, this);
}

void Animator::Step(const FrameTime& time) {
  // The animator was used before OnEnabled, but has been disabled since.
  if (!_isOn) return DropAll();
  // A depth rather than a flag, since an event may call Update within a step, and Update's return
  // must not lift the ban on SetTable.
  ++_stepDepth;
  const float seconds = _isUnscaled ? time.UnscaledDeltaTime : time.DeltaTime;
  TakeCauses();
  for (ClipPlayer* const player : _playing) {
    // A fresh clip is applied at its starting position first. Others move by scaled time: 0.02
    // seconds at speed 2 advance a clip by 0.04.
    if (!player->IsFresh()) player->Advance(seconds * SpeedOf(*player));
  }
  ApplyValues();
  RaiseEvents();
  EndClips();
  --_stepDepth;
}

void Animator::Update(float seconds) {
  if (!IsActiveAndEnabled()) return;
  OnEnabled();  // a component that woke earlier may call Update before OnEnabled
  ++_stepDepth;
  TakeCauses();
  // Unlike Step, this also advances fresh clips, so a clip started by a trigger just now is
  // already moved by `seconds`.
  for (ClipPlayer* const player : _playing)
    player->Advance(seconds * SpeedOf(*player));
  ApplyValues();
  --_stepDepth;
}

}  // namespace Platform
