#include "services/audio/fmod_audio_manager.h"

#include <gmock/gmock.h>

#include <regex>

#include "data/root/local_data_manager.h"
#include "platform/audio/audio.h"
#include "platform/audio/recording_audio.h"
#include "platform/content/content.h"
#include "platform/device/host.h"
#include "platform/scene/game_object.h"
#include "tests/support/framework/test_assets.h"
#include "tests/support/model/model_services.h"
#include "tests/support/paths.h"

using namespace Brannick;

namespace {

constexpr auto kManager = R"(object "Audio" {
  FMODAudioManager {
    _musicEmitter: "./Music"
    _settings: {
      MainMusic: "event:/music/home"
      IntroMusic: "event:/music/intro"
      MasterVcaName: "vca:/master"
      SfxVcaName: "vca:/effects"
      MsxVcaName: "vca:/music"
      PanelMusics: [
        { PanelType: Battle EventName: "event:/music/battle" }
        { PanelType: BattleDefeat EventName: "" }
      ]
      PanelParameters: [{ PanelType: BattlePause ParameterName: "Muffled" }]
      SkipPanels: [BattlePause RewardsPopup]
    }
  }
  object "Music" { AudioEmitter {} }
})";

class FMODAudioManagerTest : public testing::Test, protected ModelServices {
 protected:
  FMODAudioManagerTest() {
    Platform::Host::Current().UsePackedFiles(BuildFolder() / "packed");
    Manager = Platform::ReadObject(kManager, "test").Get<FMODAudioManager>();
    Manager->SetServices(Services.LocalData(), nullptr);
  }
  static Platform::RecordingAudio& Engine() {
    return static_cast<Platform::RecordingAudio&>(Platform::Audio::Current().Engine());
  }
  std::string MusicOn(PanelType screen) {
    Manager->NotifyPanelSwitch(screen);
    for (const char* const music : {"home", "battle", "intro"}) {
      if (Engine().IsPlaying("event:/music/" + std::string(music))) return music;
    }
    return "";
  }

  FMODAudioManager* Manager = nullptr;
};

TEST_F(FMODAudioManagerTest, EachScreenHasItsMusic) {
  EXPECT_EQ(MusicOn(PanelType::MainScreen), "home");
  const size_t started = Engine().Sounds().size();
  EXPECT_EQ(MusicOn(PanelType::Quests), "home");
  EXPECT_EQ(Engine().Sounds().size(), started) << "the music isn't started again";
  EXPECT_EQ(MusicOn(PanelType::Battle), "battle");
  EXPECT_EQ(MusicOn(PanelType::BattlePause), "battle");
  EXPECT_EQ(Engine().ParameterValue("Muffled"), 1);
  EXPECT_EQ(MusicOn(PanelType::Battle), "battle");
  EXPECT_EQ(Engine().ParameterValue("Muffled"), 0);
  EXPECT_EQ(MusicOn(PanelType::BattleDefeat), "");
  EXPECT_EQ(MusicOn(PanelType::Battle), "battle")
      << "the battle's music starts again after a revive";

  Services.LocalData()->PlayIntroMusic = true;
  EXPECT_EQ(MusicOn(PanelType::MainScreen), "intro");
  Services.LocalData()->PlayIntroMusic = false;
  EXPECT_EQ(MusicOn(PanelType::Quests), "intro");
  MusicOn(PanelType::Battle);
  EXPECT_EQ(MusicOn(PanelType::MainScreen), "intro") << "the intro continues until the next screen";
  EXPECT_EQ(MusicOn(PanelType::Quests), "home");
}

TEST_F(FMODAudioManagerTest, SettingsAreStored) {
  Manager->SetMusicEnabled(false);
  EXPECT_EQ(Engine().Volume("vca:/music"), 0);
  EXPECT_EQ(Engine().Volume("vca:/effects"), 1);
  EXPECT_FALSE(Services.LocalData()->MusicEnabled().Get());
  Manager->SetServices(Services.LocalData(), nullptr);
  EXPECT_FALSE(Manager->MusicEnabled());
  Manager->SetMusicEnabled(true);
  EXPECT_EQ(Engine().Volume("vca:/music"), 1);
}

TEST_F(FMODAudioManagerTest, DownloadedFilesMustContainOneSound) {
  const auto load = [this](const std::string& text) {
    return Manager->LoadBank({reinterpret_cast<const uint8_t*>(text.data()), text.size()},
                             {7, "voice.bank"});
  };
  EXPECT_FALSE(load(""));
  EXPECT_FALSE(load("noise"));
  EXPECT_FALSE(load("sounds\nevent:/a 1\nevent:/b 1\n"));
  EXPECT_FALSE(Manager->HasSoundFile(7));
  EXPECT_TRUE(load("sounds\nevent:/voices/knight 1\n"));
  EXPECT_TRUE(Manager->HasSoundFile(7));
  Manager->PlaySound(7, nullptr);
  EXPECT_TRUE(Engine().IsPlaying("event:/voices/knight"));
  Manager->StopSound(7, nullptr);
  EXPECT_FALSE(Engine().IsPlaying("event:/voices/knight"));
  Logger->TakeLines();
}

// Tests sounds that are stopped while they load, and music that is replaced while it loads.
TEST_F(FMODAudioManagerTest, SoundsThatLoadTooLateAreNotPlayed) {
  Ostrel::Vantic::Assets::TestAssets assets(Logger);
  Manager->SetServices(Services.LocalData(), &assets.Loader);
  const auto arrive = [&](uint64_t file, const std::string& event) {
    const std::string bank = "sounds\n" + event + " 100\n";
    EXPECT_TRUE(Manager->LoadBank({reinterpret_cast<const uint8_t*>(bank.data()), bank.size()},
                                  {file, "story.bank"}));
    assets.Set(file, nullptr);
    return Engine().IsPlaying(event);
  };
  Manager->PlaySound(7, nullptr);
  EXPECT_TRUE(arrive(7, "event:/voices/knight"));
  Manager->PlaySound(8, nullptr);
  Manager->StopSound(8, nullptr);
  EXPECT_FALSE(arrive(8, "event:/voices/mage"));

  Manager->PlayMusic(9, nullptr);
  EXPECT_TRUE(arrive(9, "event:/music/story"));
  Manager->PlayMusic(10, nullptr);
  EXPECT_EQ(MusicOn(PanelType::Battle), "battle");
  EXPECT_FALSE(arrive(10, "event:/music/camp"));
  EXPECT_TRUE(Engine().IsPlaying("event:/music/battle"));
}

TEST_F(FMODAudioManagerTest, SnapshotsPlayAsLongAsTheirSound) {
  const std::string bank = "sounds\nsnapshot:/speech 100\nevent:/voices/knight 1\n";
  EXPECT_TRUE(Manager->LoadBank({reinterpret_cast<const uint8_t*>(bank.data()), bank.size()},
                                {7, "voice.bank"}));
  const auto isQuiet = [] { return Engine().IsPlaying("snapshot:/speech"); };
  Manager->PlaySound(7, nullptr);
  EXPECT_TRUE(isQuiet());
  Runtime.Step(0.5);
  EXPECT_TRUE(isQuiet());
  Runtime.Step(0.6);
  Runtime.Step(0.1);
  EXPECT_FALSE(isQuiet());
  Manager->PlaySound(7, nullptr);
  Manager->StopSound(7, nullptr);
  Runtime.Step(0.1);
  EXPECT_FALSE(isQuiet());
}

// Looks for the sounds that are named in code, layouts and tables.
TEST_F(FMODAudioManagerTest, AllNamedSoundsExist) {
  const auto isMade = [](const std::string& path) { return Engine().SecondsOf(path) != 1; };
  const std::regex name("event:/[a-z_/]+");
  int count = 0;
  for (const char* const folder : {"src", "content/packed", "content/tables"}) {
    for (const auto& entry :
         std::filesystem::recursive_directory_iterator(ProjectFolder() / folder)) {
      const auto ending = entry.path().extension();
      if (ending != ".h" && ending != ".cpp" && ending != ".tree" && ending != ".json") continue;
      // The comments in folders named "audio" name sounds as examples.
      if (entry.path().parent_path().filename() == "audio") continue;
      const std::string text = Platform::PackedFiles(entry.path().parent_path())
                                   .ReadText(entry.path().filename().string());
      for (std::sregex_iterator found(text.begin(), text.end(), name), end; found != end; ++found) {
        EXPECT_TRUE(isMade(found->str())) << found->str() << " in " << entry.path();
        ++count;
      }
    }
  }
  EXPECT_GT(count, 50);
}

}  // namespace
