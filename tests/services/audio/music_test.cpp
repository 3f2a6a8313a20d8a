#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "platform/audio/sound_mixer.h"
#include "platform/device/host.h"
#include "tests/support/paths.h"

namespace Platform {
namespace {

// What is heard of a piece: the sum of both sides, from where it has faded in to the middle of its
// second round.
class Heard {
 public:
  static constexpr int kFadeIn = 2 * SoundMixer::kRate;

  explicit Heard(const std::string& bankName) {
    const PackedFiles packed(BuildFolder() / "packed");
    SoundMixer mixer;
    AudioEngine::Bank bank;
    std::vector<std::string> paths;
    EXPECT_EQ(mixer.OpenBank(packed.Folder() / bankName, bank), AudioResult::Ok);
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

  // The largest jump from one sample to the next, within 5 ms of the seam or elsewhere.
  float LargestStep(bool isAtSeam) const {
    float largest = 0;
    for (size_t i = kFadeIn; i < _samples.size(); ++i) {
      const bool isNear = std::abs(static_cast<int>(i) - _seam) < SoundMixer::kRate / 200;
      if (isNear == isAtSeam) largest = std::max(largest, std::abs(_samples[i] - _samples[i - 1]));
    }
    return largest;
  }

  // The quietest twentieth of a second, within half a second of the seam or elsewhere.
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

TEST(MusicTest, GoesOnWithoutAClickOrAGap) {
  const PackedFiles packed(BuildFolder() / "packed");
  int pieces = 0;
  for (const std::string& bank : packed.List("sounds")) {
    if (bank.find("music_") == std::string::npos) continue;
    const Heard heard(bank);
    EXPECT_LT(heard.Peak, 0.9F) << bank;
    EXPECT_LE(heard.LargestStep(true), heard.LargestStep(false)) << bank;
    EXPECT_GE(heard.Quietest(true), 0.7F * heard.Quietest(false)) << bank;
    ++pieces;
  }
  EXPECT_EQ(pieces, 5);
}

}  // namespace
}  // namespace Platform
