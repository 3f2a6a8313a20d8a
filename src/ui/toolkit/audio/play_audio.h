#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "app/contract/audio.h"
#include "app/contract/scene_object.h"
#include "base/enum_names.h"

namespace Platform {
class Animator;
}

namespace Brannick::Ui {

enum class PlayGroup : int32_t { Sound, Music };
constexpr auto EnumNames(PlayGroup) {
  using enum PlayGroup;
  return std::to_array<Base::EnumEntry>({{Sound, "Sound"}, {Music, "Music"}});
}

// When sounds start or stop by themselves. `Custom` means never.
enum class PlayMoment : int32_t { Custom, OnCreation, OnFirstFrame, OnEnable, OnDisable };
constexpr auto EnumNames(PlayMoment) {
  using enum PlayMoment;
  return std::to_array<Base::EnumEntry>({{Custom, "Custom"},
                                         {OnCreation, "OnCreation"},
                                         {OnFirstFrame, "OnFirstFrame"},
                                         {OnEnable, "OnEnable"},
                                         {OnDisable, "OnDisable"}});
}

// Plays the sounds that the layout lists, or one that code has chosen. They start when `Play` is
// called, or at a certain moment in the life of this object.
class PlayAudio : public SceneObject {
 public:
  void Play();
  void Stop();
  // Replaces all sounds of this component with the audio event at `eventPath`.
  void SetupCustomSound(const std::string& eventPath);

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomStart() override;
  void CustomOnEnable() override;
  void CustomOnDisable() override;

 private:
  void OnMoment(PlayMoment moment);
  IAudioManager* FindAudio() const;

  PlayGroup _group = PlayGroup::Sound;
  std::vector<Platform::Handle<Platform::AudioEmitter>> _emitters;
  PlayMoment _moment = PlayMoment::Custom;
  PlayMoment _stopMoment = PlayMoment::Custom;

  // Set at run time, not by layouts.
  Platform::Handle<Platform::AudioEmitter> _customSoundEmitter;
};

// Plays the sound of a button, except while the button is selected.
class ShopButtonPlayAudio : public SceneObject {
 public:
  void PlayAudio();
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Platform::Animator> _animator;
  std::string _selectedBoolAnimator = "Selected";
  Platform::Handle<Ui::PlayAudio> _audio;
};

}  // namespace Brannick::Ui
