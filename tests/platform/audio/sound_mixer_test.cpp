#include "platform/audio/sound_mixer.h"

#include <gtest/gtest.h>
#include <opus/opus.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cmath>
#include <filesystem>
#include <numbers>
#include <span>
#include <string>
#include <thread>
#include <vector>

#include "base/files.h"
#include "base/format.h"

namespace Platform {
namespace {

struct Sound {
  std::string About;  // fields of its description
  float Left = 0;     // the loudness of its tone
  float Right = 0;
  int Frequency = 1010;  // a multiple of 10, so that the tone can be repeated without a click
};

constexpr int kFramesInPacket = 960;
constexpr int kPackets = 5;
constexpr int kPacketSize = 400;

// Compresses a tone of 0.1 s, as the end of a longer one.
std::vector<uint8_t> Compress(const Sound& sound) {
  OpusEncoder* const encoder =
      opus_encoder_create(SoundMixer::kRate, 2, OPUS_APPLICATION_RESTRICTED_LOWDELAY, nullptr);
  opus_encoder_ctl(encoder, OPUS_SET_VBR(0));
  opus_encoder_ctl(encoder, OPUS_SET_BITRATE(OPUS_BITRATE_MAX));
  opus_encoder_ctl(encoder, OPUS_SET_PREDICTION_DISABLED(1));
  std::vector<uint8_t> packets(static_cast<size_t>(kPackets) * kPacketSize);
  for (int packet = 0; packet < 2 * kPackets; ++packet) {
    std::vector<float> samples;
    for (int i = packet * kFramesInPacket; i < (packet + 1) * kFramesInPacket; ++i) {
      const auto value = static_cast<float>(
          std::sin(2 * std::numbers::pi * sound.Frequency * i / SoundMixer::kRate));
      samples.insert(samples.end(), {sound.Left * value, sound.Right * value});
    }
    EXPECT_EQ(opus_encode_float(encoder, samples.data(), kFramesInPacket,
                                &packets[static_cast<size_t>(packet % kPackets) * kPacketSize],
                                kPacketSize),
              kPacketSize);
  }
  opus_encoder_destroy(encoder);
  return packets;
}

std::vector<uint8_t> Bank(const std::string& sounds, const std::vector<uint8_t>& packets) {
  const std::string head = "bank\n" + sounds + "\n";
  std::vector<uint8_t> data(head.begin(), head.end());
  data.insert(data.end(), packets.begin(), packets.end());
  return data;
}

std::vector<uint8_t> Bank(const std::vector<Sound>& sounds) {
  std::string list;
  std::vector<uint8_t> packets;
  for (const Sound& sound : sounds) {
    list += Base::Format("{0}{{{1},\"Packets\":{2},\"PacketSize\":{3}}}", list.empty() ? "" : ",",
                         sound.About, kPackets, kPacketSize);
    const auto compressed = Compress(sound);
    packets.insert(packets.end(), compressed.begin(), compressed.end());
  }
  return Bank("[" + list + "]", packets);
}

struct SoundMixerTest : testing::Test {
  SoundMixerTest() {
    Load(Bank(
        {{R"("Path":"event:/hit")", 0.9F, 0.9F},
         {R"("Path":"event:/tune","Group":"vca:/music","Gain":0.5,"IsLoop":true)", 0.9F, 0.9F}}));
  }

  void Load(const std::vector<uint8_t>& data) {
    AudioEngine::Bank bank;
    EXPECT_EQ(Mixer.LoadBank(data, bank), AudioResult::Ok);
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
  EXPECT_GT(PeakOf(Play(0.005)), 0.8F) << "sounds start at once";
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
  const float step =
      2 * std::numbers::pi_v<float> * 1010 / SoundMixer::kRate * 0.5F;  // the wave's largest step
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
  Load(Bank(R"([{"Path":"snapshot:/speech","Group":"vca:/music","Gain":0.5}])", {}));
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
  Load(Bank({{R"("Path":"event:/a")", 0, 0.5F}}));
  EXPECT_EQ(Mixer.SecondsOf("event:/a"), 0.1F);
  Mixer.Start("event:/a");
  Play(0.09);
  const std::vector<float> played = Play(0.005);
  for (const size_t side : {0, 1}) {
    float peak = 0;
    for (size_t i = side; i < played.size(); i += 2)
      peak = std::max(peak, played[i]);
    EXPECT_NEAR(peak, side == 0 ? 0 : 0.5F, 0.01F);
  }
  Play(0.006);
  EXPECT_EQ(PeakOf(Play(0.1)), 0);
}

TEST_F(SoundMixerTest, TheMusicCanBeMuffled) {
  Load(Bank({{R"("Path":"event:/a","Group":"vca:/music","IsLoop":true)", 0.5F, 0.5F, 8010}}));
  Mixer.Start("event:/a");
  for (const float muffling : {0.0F, 1.0F, 0.0F}) {
    Mixer.SetParameter(Mixer.FindParameter(SoundMixer::kMuffling).value(), muffling);
    Play(2);
    EXPECT_NEAR(PeakOf(Play(0.1)), muffling == 0 ? 0.5F : 0.03F, 0.01F);
  }
}

TEST_F(SoundMixerTest, RecordingsOfOneSoundPlayInTurn) {
  const auto data =
      Bank({{R"("Path":"event:/step")", 0.25F, 0.25F}, {R"("Path":"event:/step")", 0.5F, 0.5F}});
  AudioEngine::Bank bank;
  for (int i = 0; i < 2; ++i)  // the game loads the bank again when it restarts
    ASSERT_EQ(Mixer.LoadBank(data, bank), AudioResult::Ok);
  std::vector<std::string> paths;
  Mixer.ListPaths(bank, paths);
  EXPECT_EQ(paths, std::vector<std::string>{"event:/step"});
  for (const float loud : {0.25F, 0.5F, 0.25F}) {
    Mixer.Start("event:/step");
    EXPECT_NEAR(PeakOf(Play(0.1)), loud, 0.01F);
  }
}

TEST_F(SoundMixerTest, SoundsMayStartAndStopWhileTheDeviceMixes) {
  std::atomic<bool> hasEnded = false;
  std::thread device([&] {
    while (!hasEnded)
      Play(0.01);
  });
  for (int i = 0; i < 300; ++i) {
    const auto voice = Mixer.Start(i % 2 == 0 ? "event:/hit" : "event:/tune");
    Mixer.IsPlaying(voice);
    if (i % 3 != 0) Mixer.Stop(voice);
  }
  hasEnded = true;
  device.join();
}

TEST_F(SoundMixerTest, PacketsInAFileAreReadWhenTheirSoundPlays) {
  const auto file = std::filesystem::temp_directory_path() /
                    ("sound_mixer_test_" + std::to_string(getpid()) + ".bank");
  const auto write = [&](const std::vector<uint8_t>& data) {
    Base::ReplaceFile(file, std::as_bytes(std::span(data)), Base::Safety::EndOfProcess);
  };
  const auto data = Bank({{R"("Path":"event:/none")"}, {R"("Path":"event:/a")", 0.5F, 0.5F}});
  AudioEngine::Bank bank;
  write({data.begin(), data.end() - 1});
  EXPECT_EQ(Mixer.OpenBank(file, bank), AudioResult::InvalidData) << "a byte is missing";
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

// Banks may come from any server.
TEST_F(SoundMixerTest, RefusesInvalidBanks) {
  AudioEngine::Bank bank;
  for (const char* const sounds :
       {"", "{}", R"([{"Path":"event:/a","Packets":1,"PacketSize":3}])",
        R"([{"Path":"event:/a","Packets":1,"PacketSize":5}])",
        R"([{"Path":"event:/a","Packets":-1,"PacketSize":-4}])",
        R"([{"Path":"event:/a","Packets":2147483647,"PacketSize":1275}])",
        R"([{"Path":"event:/a","Packets":1,"PacketSize":4,"Gain":1e30}])",
        R"([{"Path":"snapshot:/a","Packets":1,"PacketSize":4}])", R"([{"Path":"event:/a"}])"})
    EXPECT_EQ(Mixer.LoadBank(Bank(sounds, {1, 2, 3, 4}), bank), AudioResult::InvalidData) << sounds;
  EXPECT_THROW(Mixer.Start("event:/a"), AudioError);
}

TEST_F(SoundMixerTest, DamagedPacketsAreSilent) {
  // The first byte promises 60 ms, or two pieces of unequal length that don't fit in.
  Load(Bank(R"([{"Path":"event:/a","Packets":2,"PacketSize":4},)"
            R"({"Path":"event:/b","Packets":2,"PacketSize":4,"IsLoop":true}])",
            {0x18, 1, 2, 3, 0xFA, 255, 255, 3, 0x18, 1, 2, 3, 0xFA, 255, 255, 3}));
  for (const char* const sound : {"event:/a", "event:/b"}) {
    Mixer.Start(sound);
    EXPECT_EQ(PeakOf(Play(1)), 0);
  }
}

}  // namespace
}  // namespace Platform
