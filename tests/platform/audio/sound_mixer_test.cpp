#include "platform/audio/sound_mixer.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <numbers>
#include <span>
#include <string>

#include "base/files.h"

namespace Platform {
namespace {

std::vector<uint8_t> Bank(const std::string& sounds, const std::vector<int16_t>& samples) {
  const std::string head = "bank\n" + sounds + "\n";
  std::vector<uint8_t> data(head.begin(), head.end());
  const auto* const bytes = reinterpret_cast<const uint8_t*>(samples.data());
  data.insert(data.end(), bytes, bytes + samples.size() * sizeof(int16_t));
  return data;
}

// A hundred whole waves, which can be repeated without a click.
std::vector<int16_t> Tone() {
  std::vector<int16_t> samples(4800);
  for (size_t i = 0; i < samples.size(); ++i) {
    samples[i] = static_cast<int16_t>(
        30000 * std::sin(2 * std::numbers::pi * 100 * static_cast<double>(i) / 4800.0));
  }
  return samples;
}

struct SoundMixerTest : testing::Test {
  SoundMixerTest() {
    std::vector<int16_t> samples = Tone();
    const auto once = samples;
    samples.insert(samples.end(), once.begin(), once.end());
    AudioEngine::Bank bank;
    EXPECT_EQ(Mixer.LoadBank(Bank(R"([{"Path":"event:/hit","Rate":48000,"Frames":4800},)"
                                  R"({"Path":"event:/tune","Group":"vca:/music","Gain":0.5,)"
                                  R"("Rate":48000,"Frames":4800,"IsLoop":true}])",
                                  samples),
                             bank),
              AudioResult::Ok);
  }

  std::vector<float> Play(double seconds) {
    std::vector<float> output(static_cast<size_t>(seconds * SoundMixer::kRate) * 2);
    Mixer.Mix(output);
    return output;
  }
  static float PeakOf(const std::vector<float>& output) {
    float peak = 0;
    for (const float value : output)
      peak = std::max(peak, std::abs(value));
    return peak;
  }
  // Returns the largest step between two successive samples of the same channel.
  static float LargestStep(const std::vector<float>& output) {
    float step = 0;
    for (size_t i = 2; i < output.size(); ++i)
      step = std::max(step, std::abs(output[i] - output[i - 2]));
    return step;
  }

  SoundMixer Mixer;
};

TEST_F(SoundMixerTest, ManySoundsAreNeitherClippedNorMuchLouder) {
  Mixer.Stop(Mixer.Start("event:/hit"));  // a stopped sound doesn't make the next one softer
  Mixer.Start("event:/hit");
  Play(0.025);
  const float one = PeakOf(Play(0.05));
  EXPECT_GT(one, 0.8F);
  for (int i = 0; i < 20; ++i)
    Mixer.Start("event:/hit");
  EXPECT_LE(PeakOf(Play(0.05)), 1);
  Play(0.2);
  EXPECT_EQ(PeakOf(Play(0.05)), 0) << "all sounds have ended";
  Play(0.3);
  Mixer.Start("event:/hit");
  EXPECT_NEAR(PeakOf(Play(0.2)), one, 0.01F) << "a single sound is as loud as at first";

  // At this volume, sounds are far below the level at which loud sounds are limited.
  Mixer.SetVolume(SoundMixer::kEffects, 0.2F);
  Play(0.2);
  for (int i = 0; i < 5; ++i)
    Mixer.Start("event:/hit");
  EXPECT_LT(PeakOf(Play(0.05)), one * 0.2F * 1.7F)
      << "simultaneous sounds of the same kind must not add up";
}

TEST_F(SoundMixerTest, MusicFadesAndLoopsWithoutAClick) {
  const auto tune = Mixer.Start("event:/tune");
  EXPECT_LT(PeakOf(Play(0.1)), 0.1F) << "the music fades in";
  std::vector<float> played = Play(3);
  EXPECT_GT(PeakOf(played), 0.4F);
  const float step = 2 * std::numbers::pi_v<float> * 100 / 4800 * 0.5F;  // the wave's largest step
  EXPECT_LT(LargestStep(played), step);
  EXPECT_GT(PeakOf(Play(0.1)), 0.4F) << "the end of a block may be the end of the loop";
  Mixer.Stop(tune);
  EXPECT_FALSE(Mixer.IsPlaying(tune));
  played = Play(0.5);
  EXPECT_LT(LargestStep(played), step);
  EXPECT_GT(PeakOf(Play(0.1)), 0.1F) << "the music fades out";
  played = Play(2);
  EXPECT_LT(LargestStep(played), step);
  EXPECT_EQ(PeakOf(Play(0.1)), 0);
}

TEST_F(SoundMixerTest, GroupsHaveTheirOwnVolume) {
  Mixer.SetVolume(SoundMixer::kMusic, 0);
  Mixer.Start("event:/tune");
  Play(1);
  EXPECT_EQ(PeakOf(Play(0.1)), 0);
  Mixer.Start("event:/hit");
  EXPECT_GT(PeakOf(Play(0.05)), 0.8F);
  Mixer.SetVolume(SoundMixer::kAllSounds, 0);
  Play(0.2);
  Mixer.Start("event:/hit");
  EXPECT_EQ(PeakOf(Play(0.05)), 0);
}

TEST_F(SoundMixerTest, ASnapshotLowersItsGroup) {
  AudioEngine::Bank bank;
  ASSERT_EQ(Mixer.LoadBank(
                Bank(R"([{"Path":"snapshot:/speech","Group":"vca:/music","Gain":0.5}])", {}), bank),
            AudioResult::Ok);
  Mixer.Start("event:/tune");
  Play(2);
  const float before = PeakOf(Play(0.1));
  const auto speech = Mixer.Start("snapshot:/speech");
  Play(1);
  EXPECT_NEAR(PeakOf(Play(0.1)), before / 2, 0.01F);
  EXPECT_TRUE(Mixer.IsPlaying(speech));
  Mixer.Stop(speech);
  Play(1);
  EXPECT_NEAR(PeakOf(Play(0.1)), before, 0.01F);
}

TEST_F(SoundMixerTest, SoundsKeepTheirLengthAndStereoSide) {
  std::vector<int16_t> samples(4800);
  for (size_t i = 1; i < samples.size(); i += 2)
    samples[i] = 16384;
  AudioEngine::Bank bank;
  ASSERT_EQ(
      Mixer.LoadBank(
          Bank(R"([{"Path":"event:/a","Rate":24000,"Frames":2400,"Channels":2}])", samples), bank),
      AudioResult::Ok);
  Mixer.Start("event:/a");
  Play(0.09);
  const std::vector<float> played = Play(0.005);
  EXPECT_EQ(played[0], 0);
  EXPECT_NEAR(played[1], 0.5F, 0.01F);
  Play(0.006);
  EXPECT_EQ(PeakOf(Play(0.1)), 0);
}

TEST_F(SoundMixerTest, TheMusicCanBeMuffled) {
  AudioEngine::Bank bank;
  ASSERT_EQ(Mixer.LoadBank(Bank(R"([{"Path":"event:/a","Group":"vca:/music","Rate":48000,)"
                                R"("Frames":2,"IsLoop":true}])",
                                {16384, -16384}),
                           bank),
            AudioResult::Ok);
  Mixer.Start("event:/a");
  for (const float muffling : {0.0F, 1.0F, 0.0F}) {
    Mixer.SetParameter(Mixer.FindParameter(SoundMixer::kMuffling).value(), muffling);
    Play(2);
    EXPECT_NEAR(PeakOf(Play(0.1)), muffling == 0 ? 0.5F : 0.015F, 0.01F);
  }
}

TEST_F(SoundMixerTest, RecordingsOfOneSoundPlayInTurn) {
  const std::string sounds = R"([{"Path":"event:/step","Rate":48000,"Frames":1},)"
                             R"({"Path":"event:/step","Rate":48000,"Frames":1}])";
  AudioEngine::Bank bank;
  for (int i = 0; i < 2; ++i)  // the game loads the bank again when it restarts
    ASSERT_EQ(Mixer.LoadBank(Bank(sounds, {8192, 16384}), bank), AudioResult::Ok);
  std::vector<std::string> paths;
  Mixer.ListPaths(bank, paths);
  EXPECT_EQ(paths, std::vector<std::string>{"event:/step"});
  for (const float loud : {0.25F, 0.5F, 0.25F}) {
    Mixer.Start("event:/step");
    EXPECT_NEAR(PeakOf(Play(0.1)), loud, 0.01F);
  }
}

// A short loop with a high rate begins again more than once between two samples of the output.
TEST_F(SoundMixerTest, ALoopMayBeShorterThanAStep) {
  AudioEngine::Bank bank;
  ASSERT_EQ(
      Mixer.LoadBank(
          Bank(R"([{"Path":"event:/a","Rate":192000,"Frames":1,"IsLoop":true}])", {16384}), bank),
      AudioResult::Ok);
  Mixer.Start("event:/a");
  EXPECT_NEAR(PeakOf(Play(0.1)), 0.5F, 0.01F);
}

TEST_F(SoundMixerTest, SamplesInAFileAreReadWhenTheirSoundPlays) {
  const auto file = std::filesystem::temp_directory_path() /
                    ("sound_mixer_test_" + std::to_string(getpid()) + ".bank");
  const auto write = [&](const std::vector<uint8_t>& data) {
    Base::ReplaceFile(file, std::as_bytes(std::span(data)), Base::Safety::EndOfProcess);
  };
  const std::string sounds =
      R"([{"Path":"event:/none","Frames":2},{"Path":"event:/a","Frames":3}])";
  const auto data = Bank(sounds, {0, 0, 16384, 16384, 16384});
  AudioEngine::Bank bank;
  write({data.begin(), data.end() - 2});
  EXPECT_EQ(Mixer.OpenBank(file, bank), AudioResult::InvalidData) << "a sample is missing";
  write(data);
  EXPECT_EQ(Mixer.OpenBank(file, bank), AudioResult::Ok);
  std::filesystem::remove(file);
  EXPECT_THROW(Mixer.Start("event:/a"), AudioError);
  write(data);
  Mixer.Start("event:/a");
  std::filesystem::remove(file);
  EXPECT_NEAR(PeakOf(Play(0.1)), 0.5F, 0.01F);
  Mixer.Start("event:/a");
  EXPECT_NEAR(PeakOf(Play(0.1)), 0.5F, 0.01F) << "from memory";
}

TEST_F(SoundMixerTest, RefusesInvalidBanks) {
  AudioEngine::Bank bank;
  const std::string sound = R"([{"Path":"event:/a","Frames":2}])";
  for (const auto& data : {Bank("", {}), Bank("{}", {}), Bank(sound, {1}), Bank(sound, {1, 2, 3})})
    EXPECT_EQ(Mixer.LoadBank(data, bank), AudioResult::InvalidData);
  EXPECT_THROW(Mixer.Start("event:/a"), AudioError);
}

}  // namespace
}  // namespace Platform
