#include "platform/window/speaker.h"

#include <SDL.h>

#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <mutex>
#include <optional>
#include <thread>
#include <utility>
#include <vector>

#include "platform/audio/sound_mixer.h"
#include "platform/device/application.h"

namespace Platform {
namespace {

using namespace std::chrono_literals;

// 43 ms of sound. With half as many frames, sounds crackle on a busy computer.
constexpr Uint16 kFramesAtOnce = 2048;

// Opens the sound device on a thread of its own, since a sound server that hangs may block each of
// SDL's calls for half a minute. The game never waits for this thread, so it may outlive the
// speaker, and ends with the process at the latest.
class Output {
 public:
  explicit Output(SoundMixer& mixer) : _mixer(&mixer) {}

  // Returns false if it is known by now that there is no device.
  bool WaitForDevice(std::chrono::milliseconds longest) {
    std::unique_lock lock(_mutex);
    _changed.wait_for(lock, longest, [&] { return _hasDevice.has_value(); });
    return _hasDevice.value_or(true);
  }
  void SetPaused(bool isPaused) {
    const std::scoped_lock lock(_mutex);
    _isPaused = isPaused;
  }
  // Ends the thread. The mixer isn't used afterwards.
  void End() {
    const std::scoped_lock lock(_mutex);
    _mixer = nullptr;
    _changed.notify_all();
  }

  // Opens a device, and another one whenever the desktop's sound server has restarted, since SDL
  // stops the old one for good. SDL still takes sound for the old one until it is closed. Without a
  // device, this function takes the sound itself. Otherwise, sounds would never end.
  void Run() {
    // The audio subsystem is never quit, since the main thread may quit another one at the same
    // time.
    SDL_InitSubSystem(SDL_INIT_AUDIO);
    SDL_AudioDeviceID device = 0;
    std::unique_lock lock(_mutex);
    while (_mixer) {
      lock.unlock();
      if (SDL_GetAudioDeviceStatus(device) == SDL_AUDIO_STOPPED) {
        if (const SDL_AudioDeviceID opened = Open()) {
          SDL_CloseAudioDevice(std::exchange(device, opened));
          SDL_PauseAudioDevice(device, 0);
        }
      }
      lock.lock();
      _hasDevice = device != 0;
      _changed.notify_all();
      _changed.wait_for(lock, 1s, [&] { return !_mixer; });
      if (device == 0 && _mixer && !_isPaused) {
        std::vector<float> unheard(2 * SoundMixer::kRate);  // a second
        _mixer->Mix(unheard);
      }
    }
    lock.unlock();
    SDL_CloseAudioDevice(device);
  }

 private:
  // Returns 0 if there is no device.
  SDL_AudioDeviceID Open() {
    SDL_AudioSpec wanted = {};
    wanted.freq = SoundMixer::kRate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = kFramesAtOnce;
    wanted.callback = [](void* output, Uint8* samples, int bytes) {
      static_cast<Output*>(output)->Fill(
          {reinterpret_cast<float*>(samples), static_cast<size_t>(bytes) / sizeof(float)});
    };
    wanted.userdata = this;
    return SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
  }

  void Fill(std::span<float> samples) {
    const std::scoped_lock lock(_mutex);
    if (_mixer && !_isPaused) return _mixer->Mix(samples);
    std::ranges::fill(samples, 0.0F);
  }

  std::mutex _mutex;
  std::condition_variable _changed;
  SoundMixer* _mixer;              // null once the speaker is gone
  std::optional<bool> _hasDevice;  // null until the thread has tried to open a device
  bool _isPaused = false;
};

class Speaker final : public SoundMixer {
 public:
  Speaker() {
    std::thread([output = _output] { output->Run(); }).detach();
    _pausing = Application::Current().Paused.Subscribe(
        [this](bool isPaused) { _output->SetPaused(isPaused); });
  }
  Speaker(const Speaker&) = delete;
  Speaker& operator=(const Speaker&) = delete;
  ~Speaker() override { _output->End(); }

  bool HasDevice() const { return _output->WaitForDevice(200ms); }

 private:
  const std::shared_ptr<Output> _output = std::make_shared<Output>(*this);
  Subscription _pausing;
};

}  // namespace

std::unique_ptr<AudioEngine> OpenSpeaker() {
  auto speaker = std::make_unique<Speaker>();
  if (!speaker->HasDevice()) return nullptr;
  return speaker;
}

}  // namespace Platform
