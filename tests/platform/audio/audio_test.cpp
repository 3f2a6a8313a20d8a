#include "platform/audio/audio.h"

#include <gtest/gtest.h>

#include <span>

#include "base/files.h"
#include "platform/audio/audio_emitter.h"
#include "platform/audio/recording_audio.h"
#include "platform/audio/sound_mixer.h"
#include "platform/device/host.h"
#include "platform/scene/game_object.h"

namespace Platform {
namespace {

class AudioTest : public testing::Test {
 protected:
  AudioResult Load(std::string_view text) {
    return _audio.LoadBank({reinterpret_cast<const uint8_t*>(text.data()), text.size()}, _bank);
  }

  Runtime _runtime;
  RecordingAudio& _audio = static_cast<RecordingAudio&>(Audio::Current().Engine());
  AudioEngine::Bank _bank;
};

TEST_F(AudioTest, PackedBanksAreOpenedOnceForEachEngine) {
  const auto folder = Host::Current().Device().PersistentDataFolder;
  Host::Current().UsePackedFiles(folder);
  EXPECT_EQ(Audio::Current().OpenPackedBank("a.bank"), AudioResult::InvalidData);
  const std::string_view data =
      "bank\n[{\"Path\":\"event:/a\",\"Packets\":1,\"PacketSize\":2}]\n12";
  Base::ReplaceFile(folder / "a.bank", std::as_bytes(std::span(data)));
  const auto countBanks = [] {
    std::vector<std::string> paths;
    uint32_t count = 0;
    while (Audio::Current().Engine().ListPaths({count + 1}, paths) == AudioResult::Ok)
      ++count;
    return count;
  };
  for (int run = 0; run < 2; ++run)
    EXPECT_EQ(Audio::Current().OpenPackedBank("a.bank"), AudioResult::Ok);
  EXPECT_EQ(countBanks(), 1);
  Audio::Current().Use(std::make_unique<SoundMixer>());
  EXPECT_EQ(countBanks(), 0);
  EXPECT_EQ(Audio::Current().OpenPackedBank("a.bank"), AudioResult::Ok);
  EXPECT_EQ(countBanks(), 1);
}

TEST_F(AudioTest, EmittersPlayForTheLengthOfTheirSound) {
  EXPECT_EQ(Load("sounds\nevent:/voices/knight 1.5\nsnapshot:/quiet\n"), AudioResult::Ok);
  std::vector<std::string> paths;
  EXPECT_EQ(_audio.ListPaths(_bank, paths), AudioResult::Ok);
  EXPECT_EQ(paths, (std::vector<std::string>{"event:/voices/knight", "snapshot:/quiet"}));

  AudioEmitter& emitter = GameObject::Create("voice").Add<AudioEmitter>();
  EXPECT_THROW(emitter.Play(), AudioError);
  emitter.SetPath("event:/voices/knight");
  emitter.Play();
  _runtime.SetTimeScale(0);
  _runtime.Step(1);
  EXPECT_TRUE(emitter.IsPlaying());
  _runtime.Step(0.5);
  EXPECT_FALSE(emitter.IsPlaying());

  emitter.Play();
  emitter.Play();
  Destroy(&emitter.Object());
  _runtime.Step(0.5);
  EXPECT_FALSE(_audio.IsPlaying("event:/voices/knight"));
  EXPECT_EQ(_audio.Sounds().size(), 3);
}

TEST_F(AudioTest, FailuresAreReported) {
  for (const char* const text : {"", "noise", "sounds\nevent:/a x", "sounds\nevent:/a -1"})
    EXPECT_EQ(Load(text), AudioResult::InvalidData) << text;
  std::vector<std::string> paths;
  EXPECT_EQ(_audio.ListPaths({7}, paths), AudioResult::NotFound);
  EXPECT_EQ(_audio.SetParameter({7}, 1), AudioResult::NotFound);

  const auto parameter = _audio.FindParameter("InMenu");
  EXPECT_EQ(_audio.SetParameter(parameter.value(), 1), AudioResult::Ok);
  EXPECT_EQ(_audio.ParameterValue("InMenu"), 1);
  _audio.SetVolume("vca:/Music", 0.25F);
  EXPECT_EQ(_audio.Volume("vca:/Music"), 0.25F);

  _audio.SetFailing(true);
  EXPECT_EQ(Load("sounds\n"), AudioResult::Failed);
  EXPECT_FALSE(_audio.FindParameter("InMenu"));
  EXPECT_THROW(_audio.Start("event:/ui/click"), AudioError);
}

}  // namespace
}  // namespace Platform
