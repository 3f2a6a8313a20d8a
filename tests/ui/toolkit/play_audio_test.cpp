#include "ui/toolkit/audio/play_audio.h"

#include <gmock/gmock.h>

#include "platform/content/content.h"
#include "tests/support/app_contract/test_game_master.h"
#include "tests/support/model/model_services.h"

namespace Brannick::Ui {
namespace {

using testing::ElementsAre;

struct PlayAudioTest : testing::Test, ModelServices {
  PlayAudioTest() { TestGameMaster::Use(Services); }
};

TEST_F(PlayAudioTest, SoundsFollowTheLifeOfTheirObject) {
  auto& sound = *Platform::ReadObject(R"(
    object "Button" {
      active: false
      PlayAudio { _emitters: ["./Click"] _moment: OnEnable _stopMoment: OnDisable }
      object "Click" { AudioEmitter { _path: "event:/click" } }
    })",
                                      "test")
                     .Get<PlayAudio>();
  EXPECT_THAT(Audio.Take(), testing::IsEmpty());
  sound.Object().SetActive(true);
  sound.Object().SetActive(false);
  EXPECT_THAT(Audio.Take(), ElementsAre("Play event:/click", "Stop event:/click"));
  sound.SetupCustomSound("event:/coins");
  sound.Play();
  EXPECT_THAT(Audio.Take(), ElementsAre("Play event:/coins"));
}

}  // namespace
}  // namespace Brannick::Ui
