/*
 * Plays and stops audio emitters through the shared audio manager. The life-cycle methods each
 * pass their moment to OnMoment, which compares it with the chosen start and stop moments, while
 * Play and Stop can also be called directly. ShopButtonPlayAudio stands before such a component
 * and decides whether to pass a call on to it.
 */
#include "ui/toolkit/audio/play_audio.h"

#include "app/contract/service_locator.h"
#include "platform/animation/animator.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "services/log/glog.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<PlayAudio, ShopButtonPlayAudio> registered;

}  // namespace

// Also returns null if there is nothing to play.
IAudioManager* PlayAudio::FindAudio() const {
  // Stop comes through here as well, so stopping with an empty list also logs this warning.
  if (_emitters.empty()) {
    GLog::Warning("no sounds attached", &Object());
    return nullptr;
  }
  return Services().AudioManager();
}

void PlayAudio::Play() {
  IAudioManager* const audio = FindAudio();
  if (!audio) return;
  for (const auto& emitter : _emitters) {
    const AudioResource resource(emitter.Get());
    _group == PlayGroup::Music ? audio->PlayMusic(resource, this)
                               : audio->PlaySound(resource, this);
  }
}

void PlayAudio::Stop() {
  IAudioManager* const audio = FindAudio();
  if (!audio) return;
  for (const auto& emitter : _emitters)
    audio->StopSound(AudioResource(emitter.Get()), this);
}

void PlayAudio::SetupCustomSound(const std::string& eventPath) {
  // The first call adds an emitter and makes it the whole list. Later calls only change its path,
  // so emitters don't pile up on the object.
  if (!_customSoundEmitter) {
    _customSoundEmitter = &Object().Add<Platform::AudioEmitter>();
    _emitters = {_customSoundEmitter};
  }
  _customSoundEmitter->SetPath(eventPath);
}

void PlayAudio::OnMoment(PlayMoment moment) {
  // If both moments are the same, the sounds are started and then stopped at once. Both default to
  // `Custom`, which no life-cycle method passes, so by default nothing happens here.
  if (_moment == moment) Play();
  if (_stopMoment == moment) Stop();
}

void PlayAudio::CustomAwake() {
  SceneObject::CustomAwake();
  OnMoment(PlayMoment::OnCreation);
}
void PlayAudio::CustomStart() {
  SceneObject::CustomStart();
  OnMoment(PlayMoment::OnFirstFrame);
}
void PlayAudio::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  OnMoment(PlayMoment::OnEnable);
}
void PlayAudio::CustomOnDisable() {
  SceneObject::CustomOnDisable();
  OnMoment(PlayMoment::OnDisable);
}

void PlayAudio::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_group, _moment, _stopMoment));
  fields.Optional(FIELDS(_emitters));
  fields.Call("Play", &PlayAudio::Play);
  fields.Call("Stop", &PlayAudio::Stop);
}

void ShopButtonPlayAudio::PlayAudio() {
  // Without an animator there is no selected state to check, so the sound is played.
  if (_animator && _animator->GetBool(_selectedBoolAnimator)) return;
  if (_audio) _audio->Play();
}

void ShopButtonPlayAudio::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.SameObject(FIELDS(_animator, _audio));
  fields(FIELDS(_selectedBoolAnimator));
  fields.Call("PlayAudio", &ShopButtonPlayAudio::PlayAudio);
}

}  // namespace Brannick::Ui
