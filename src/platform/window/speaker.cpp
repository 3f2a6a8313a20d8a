#include "platform/window/speaker.h"

#include <SDL.h>

#include "platform/audio/sound_mixer.h"
#include "platform/device/application.h"

namespace Platform {
namespace {

constexpr Uint16 kFramesAtOnce = 1024;  // a fiftieth of a second

class Speaker final : public SoundMixer {
 public:
  Speaker() {
    SDL_AudioSpec wanted = {};
    wanted.freq = kRate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = kFramesAtOnce;
    wanted.callback = [](void* speaker, Uint8* output, int bytes) {
      static_cast<Speaker*>(speaker)->Mix(
          {reinterpret_cast<float*>(output), static_cast<size_t>(bytes) / sizeof(float)});
    };
    wanted.userdata = this;
    _device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    SDL_PauseAudioDevice(_device, 0);
    _pausing = Application::Current().Paused.Subscribe(
        [this](bool isPaused) { SDL_PauseAudioDevice(_device, isPaused ? 1 : 0); });
  }
  Speaker(const Speaker&) = delete;
  Speaker& operator=(const Speaker&) = delete;
  // Closing waits for the thread that mixes.
  ~Speaker() override {
    SDL_CloseAudioDevice(_device);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
  }

  bool IsOpen() const { return _device != 0; }

 private:
  SDL_AudioDeviceID _device = 0;
  Subscription _pausing;
};

}  // namespace

std::unique_ptr<AudioEngine> OpenSpeaker() {
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return nullptr;
  auto speaker = std::make_unique<Speaker>();
  if (!speaker->IsOpen()) return nullptr;
  return speaker;
}

}  // namespace Platform
