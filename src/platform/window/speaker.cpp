#include "platform/window/speaker.h"

#include <SDL.h>

#include <chrono>
#include <future>
#include <utility>

#include "platform/audio/sound_mixer.h"
#include "platform/device/application.h"
#include "platform/frame/runtime.h"

namespace Platform {
namespace {

// 43 ms of sound. With half as many frames, sounds crackle on a busy computer.
constexpr Uint16 kFramesAtOnce = 2048;
constexpr double kCheckInterval = 1;  // seconds

class Speaker final : public SoundMixer {
 public:
  Speaker() : _device(OpenDevice()) {
    SDL_PauseAudioDevice(_device, 0);
    _pausing = Application::Current().Paused.Subscribe([this](bool isPaused) {
      _isPaused = isPaused;
      SDL_PauseAudioDevice(_device, isPaused ? 1 : 0);
    });
    _frames = Runtime::Current().On(FramePhase::Loading).Subscribe([this] { ReopenIfStopped(); });
  }
  Speaker(const Speaker&) = delete;
  Speaker& operator=(const Speaker&) = delete;
  // SDL_CloseAudioDevice waits for SDL's sound thread, so `Mix` isn't called afterwards.
  ~Speaker() override {
    if (_opening.valid()) SDL_CloseAudioDevice(_opening.get());
    SDL_CloseAudioDevice(_device);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
  }

  bool IsOpen() const { return _device != 0; }

 private:
  // Returns 0 if there is no device.
  SDL_AudioDeviceID OpenDevice() {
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
    return SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
  }

  // When the desktop's sound server restarts, SDL stops the device and never starts it again. The
  // stopped device stays open until another one has been opened, because SDL still calls `Mix` for
  // it. Without these calls, sounds would never end.
  void ReopenIfStopped() {
    const double now = Runtime::Current().Time().UnscaledTime;
    if (now < _nextCheck) return;
    _nextCheck = now + kCheckInterval;
    if (!_opening.valid()) {
      if (SDL_GetAudioDeviceStatus(_device) != SDL_AUDIO_STOPPED) return;
      // On another thread, since a sound server that hangs only answers after half a minute.
      _opening = std::async(std::launch::async, [this] { return OpenDevice(); });
    }
    if (_opening.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
    const SDL_AudioDeviceID opened = _opening.get();
    if (opened == 0) return;
    SDL_CloseAudioDevice(std::exchange(_device, opened));
    SDL_PauseAudioDevice(_device, _isPaused ? 1 : 0);
  }

  SDL_AudioDeviceID _device = 0;
  std::future<SDL_AudioDeviceID> _opening;  // of the next device; not valid most of the time
  double _nextCheck = 0;  // in the runtime's unscaled time
  bool _isPaused = false;
  Subscription _pausing;
  Subscription _frames;
};

}  // namespace

std::unique_ptr<AudioEngine> OpenSpeaker() {
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return nullptr;
  auto speaker = std::make_unique<Speaker>();
  if (!speaker->IsOpen()) return nullptr;
  return speaker;
}

}  // namespace Platform
