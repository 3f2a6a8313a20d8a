/*
 * Measures what a game frame costs when it starts three sounds while music plays and a second
 * thread mixes. The fixture installs the mixer, reads the audio manager from a small scene, starts
 * the music and only then the mixing thread. The game thread and the mixing thread share the
 * mixer, so waiting for each other counts towards the time.
 */
#include <chrono>
#include <thread>

#include "bench/goals.h"
#include "platform/audio/audio.h"
#include "platform/audio/sound_mixer.h"
#include "platform/content/content.h"
#include "platform/device/host.h"
#include "platform/scene/game_object.h"
#include "services/audio/fmod_audio_manager.h"
#include "tests/support/model/model_services.h"
#include "tests/support/paths.h"

namespace {

using namespace Brannick;

const Bench::TimeGoal frame("BM_SoundsOfAFrame", 200e3);

// Music plays, and another thread takes its samples, as a sound device does.
struct LoudGame : ModelServices {
  LoudGame() {
    Platform::Host::Current().UsePackedFiles(BuildFolder() / "packed");
    Platform::Audio::Current().Use(std::make_unique<Platform::SoundMixer>());
    Manager = Platform::ReadObject(
                  "object \"Audio\" { FMODAudioManager { _musicEmitter: \"./Music\" } "
                  "object \"Music\" { AudioEmitter {} } }",
                  "bench")
                  .Get<FMODAudioManager>();
    Manager->PlayMusic(AudioResource("event:/music/battle"), nullptr);
    // The cast relies on the SoundMixer installed above; with another engine it would be invalid.
    auto& mixer = static_cast<Platform::SoundMixer&>(Platform::Audio::Current().Engine());
    _device = std::jthread([&mixer](const std::stop_token& stop) {
      std::vector<float> samples(2048);
      while (!stop.stop_requested()) {
        mixer.Mix(samples);
        std::this_thread::sleep_for(std::chrono::milliseconds(21));
      }
    });
  }

  FMODAudioManager* Manager = nullptr;

 private:
  // As the last member it is destroyed first: it asks the thread to stop and joins it before the
  // base class is torn down.
  std::jthread _device;
};

// Starts three sounds in each frame, as in a busy battle.
void BM_SoundsOfAFrame(benchmark::State& state) {
  LoudGame game;
  for (auto _ : state) {
    for (const char* const path :
         {"event:/board/match", "event:/battle/hit", "event:/battle/attack"})
      game.Manager->PlaySound(AudioResource(path), nullptr);
    game.Runtime.Step(1.0 / 60);
    state.PauseTiming();
    // Lets about a frame of real time pass uncounted, so that the mixing thread can keep up with
    // the game's 1/60 s steps.
    std::this_thread::sleep_for(std::chrono::milliseconds(16));
    state.ResumeTiming();
  }
}
BENCHMARK(BM_SoundsOfAFrame)->Iterations(300);

}  // namespace
