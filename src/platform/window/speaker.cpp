#include "platform/window/speaker.h"

#include <SDL.h>

#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <mutex>
#include <optional>
#include <string>
#include <thread>
#include <vector>

#include "platform/audio/sound_mixer.h"
#include "platform/device/application.h"

namespace Platform {
namespace {

using Clock = std::chrono::steady_clock;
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

  // Opens a device, and another one whenever the desktop's sound server has restarted, since the
  // old one stays silent for good. SDL 3 also needs a new connection to the server, which must be
  // of the same kind: directly on the hardware, the game would keep the server from starting again.
  void Run() {
    // All speakers share SDL's connection to the server, so the last one's thread must have ended.
    static std::mutex onlyOne;
    const std::scoped_lock running(onlyOne);
    SDL_AudioDeviceID device = Open(nullptr);
    const char* const found = SDL_GetCurrentAudioDriver();
    const std::string driver = found ? found : "";
    std::unique_lock lock(_mutex);
    while (_mixer) {
      _hasDevice = device != 0;
      _changed.notify_all();
      SkipUnheard(lock);
      lock.unlock();
      SDL_PauseAudioDevice(device, 0);
      lock.lock();
      _changed.wait_for(lock, 1s, [&] { return !_mixer; });
      if (!_mixer) break;
      lock.unlock();
      // SDL 3 keeps playing to a device that has gone, but no longer lists it.
      if (SDL_GetAudioDeviceStatus(device) == SDL_AUDIO_STOPPED ||
          (_isListed && SDL_GetNumAudioDevices(0) == 0)) {
        SDL_CloseAudioDevice(device);
        SDL_AudioQuit();
        device = Open(driver.empty() ? nullptr : driver.c_str());
      }
      lock.lock();
    }
    lock.unlock();
    SDL_CloseAudioDevice(device);
    SDL_AudioQuit();
    SDL_TLSCleanup();  // SDL only does this for threads that it has created
  }

 private:
  // Connects to a kind of sound server, or to the best one if `driver` is null, and opens its
  // device. Returns 0 if there is none.
  SDL_AudioDeviceID Open(const char* driver) {
    // Unlike `SDL_InitSubSystem`, this may run while the main thread uses other parts of SDL.
    SDL_AudioInit(driver);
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
    const SDL_AudioDeviceID device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    _isListed = SDL_GetNumAudioDevices(0) > 0;
    return device;
  }

  // Takes the sound of the time in which no device took any. Otherwise, the next device would play
  // all of it at once.
  void SkipUnheard(std::unique_lock<std::mutex>& lock) {
    std::vector<float> unheard(2 * SoundMixer::kRate / 10);
    for (; _mixer && Clock::now() - _taken > 200ms; _taken += 100ms) {
      if (!_isPaused) _mixer->Mix(unheard);
      lock.unlock();  // the main thread may be waiting
      lock.lock();
    }
  }

  void Fill(std::span<float> samples) {
    const std::scoped_lock lock(_mutex);
    _taken = Clock::now();
    if (_mixer && !_isPaused) return _mixer->Mix(samples);
    std::ranges::fill(samples, 0.0F);
  }

  bool _isListed = false;  // whether SDL listed any device when one was opened

  std::mutex _mutex;
  std::condition_variable _changed;
  SoundMixer* _mixer;              // null once the speaker is gone
  std::optional<bool> _hasDevice;  // null until the thread has tried to open a device
  bool _isPaused = false;
  Clock::time_point _taken = Clock::now();  // until when the sound was taken from the mixer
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
