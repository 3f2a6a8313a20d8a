#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <string>
#include <vector>

#include "platform/audio/sound_mixer.h"
#include "tests/support/paths.h"

namespace Platform {
namespace {

// Plays a piece of music for one and a half loops, and measures the sum of both channels after the
// fade-in. The seam is the moment when the loop starts again.
class Heard {
 public:
  static constexpr int kFadeIn = 2 * SoundMixer::kRate;

  explicit Heard(const std::filesystem::path& file) {
    SoundMixer mixer;
    AudioEngine::Bank bank;
    std::vector<std::string> paths;
    EXPECT_EQ(mixer.OpenBank(file, bank), AudioResult::Ok);
    EXPECT_EQ(mixer.ListPaths(bank, paths), AudioResult::Ok);
    mixer.Start(paths.at(0));
    _seam = static_cast<int>(mixer.SecondsOf(paths[0]) * SoundMixer::kRate);
    std::vector<float> output(static_cast<size_t>(_seam) * 3);
    mixer.Mix(output);
    for (size_t i = 0; i + 1 < output.size(); i += 2) {
      Peak = std::max({Peak, std::abs(output[i]), std::abs(output[i + 1])});
      _samples.push_back(output[i] + output[i + 1]);
    }
  }

  // Returns the largest jump from one sample to the next. If `isAtSeam` is true, only the 5 ms
  // before and after the start of the second loop count, otherwise only the rest of the music.
  float LargestStep(bool isAtSeam) const {
    float largest = 0;
    for (size_t i = kFadeIn; i < _samples.size(); ++i) {
      const bool isNear = std::abs(static_cast<int>(i) - _seam) < SoundMixer::kRate / 200;
      if (isNear == isAtSeam) largest = std::max(largest, std::abs(_samples[i] - _samples[i - 1]));
    }
    return largest;
  }

  // Returns the volume of the quietest twentieth of a second. If `isAtSeam` is true, only the half
  // seconds before and after the start of the second loop count, otherwise only the rest.
  float Quietest(bool isAtSeam) const {
    constexpr size_t part = SoundMixer::kRate / 20;
    float quietest = 1;
    for (size_t start = kFadeIn; start + part < _samples.size(); start += part) {
      const bool isNear = std::abs(static_cast<int>(start) - _seam) < SoundMixer::kRate / 2;
      if (isNear != isAtSeam) continue;
      float sum = 0;
      for (size_t i = start; i < start + part; ++i)
        sum += _samples[i] * _samples[i];
      quietest = std::min(quietest, std::sqrt(sum / part));
    }
    return quietest;
  }

  float Peak = 0;

 private:
  int _seam = 0;
  std::vector<float> _samples;
};

// Returns the music that comes with the client, and the music that the server sends.
std::vector<std::filesystem::path> FindMusic() {
  std::vector<std::filesystem::path> found;
  for (const char* const folder : {"content/sounds", "content/graphics"}) {
    for (const auto& file : std::filesystem::directory_iterator(BuildFolder() / folder))
      if (file.path().filename().string().starts_with("music_")) found.push_back(file);
  }
  return found;
}

TEST(MusicTest, LoopsWithoutAClickOrAGap) {
  const auto music = FindMusic();
  EXPECT_GE(music.size(), 4U);
  for (const std::filesystem::path& piece : music) {
    const Heard heard(piece);
    EXPECT_LT(heard.Peak, 0.9F) << piece;
    EXPECT_LE(heard.LargestStep(true), heard.LargestStep(false)) << piece;
    EXPECT_GE(heard.Quietest(true), 0.7F * heard.Quietest(false)) << piece;
  }
}

}  // namespace
}  // namespace Platform
