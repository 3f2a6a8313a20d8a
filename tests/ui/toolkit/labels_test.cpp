#include <gmock/gmock.h>

#include "app/contract/panel_type.h"
#include "data/tables/player/server_state.h"
#include "data/tables/static/texts.h"
#include "platform/content/content.h"
#include "platform/device/host.h"
#include "platform/ui/label.h"
#include "tests/support/app_contract/test_game_master.h"
#include "tests/support/model/model_services.h"
#include "ui/toolkit/labels/generic_timer_behaviour.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/labels/text_tags.h"
#include "ui/toolkit/switches/multi_switch_text.h"

namespace Brannick::Ui {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class LabelsTest : public testing::Test, protected ModelServices {
 protected:
  LabelsTest() {
    TestGameMaster::Use(Services);
    Receive<Tables::StaticClientStrings>(R"({Collection: [
        {Key: "T_COINS", Id: 1, Value: "{0} coins", ValueDE: "{0} Taler"},
        {Key: "T_SCORE", Id: 2, Value: "{0} of {1}", ValueDE: "{0} von {1}"},
        {Key: "T_SHOP", Id: 3, Value: "Shop", ValueDE: "Laden"},
        {Key: "GENERIC_DAYS_FORMAT", Id: 4, Value: "{0}d"},
        {Key: "GENERIC_HOURS_FORMAT", Id: 5, Value: "{0}h"},
        {Key: "GENERIC_MINUTES_FORMAT", Id: 6, Value: "{0}m"},
        {Key: "GENERIC_SECONDS_FORMAT", Id: 7, Value: "{0}s"}]})");
    Logger->TakeLines();
  }

  template <class T>
  T& Make(const std::string& fields, bool isActive = true) {
    const std::string layout =
        Base::Format("object \"Text\" {{ active: {0} Label {{}} {1} {{ {2} }} }}",
                     isActive ? "true" : "false", Platform::ClassInfo::Of<T>().ShortName(), fields);
    return *Platform::ReadObject(layout, "test").template Get<T>();
  }
  static std::string TextOf(const Platform::Component& component) {
    return component.Object().Get<Platform::Label>()->Text();
  }
};

TEST_F(LabelsTest, TextsKeepTheirParametersInAnotherLanguage) {
  auto& coins = Make<TextSetter>("_translationTag: \"T_COINS\"");
  auto& shop = Make<TextSetter>("_translationTag: \"T_SHOP\"");
  auto& unfilled = Make<TextSetter>("_translationTag: \"T_SCORE\"");
  auto& sleeping = Make<TextSetter>("_translationTag: \"T_SCORE\"", false);
  auto& leaving = Make<TextSetter>("_translationTag: \"T_SHOP\"");
  coins.SetText("5");
  sleeping.SetText({3, "5"});
  EXPECT_EQ(TextOf(coins), "5 coins");
  Platform::Destroy(&leaving.Object());
  Runtime.Step(0);

  Languages.SetLanguage(Model::DeviceLanguage::German);
  EXPECT_EQ(TextOf(coins), "5 Taler");
  EXPECT_EQ(TextOf(shop), "Laden");
  EXPECT_EQ(TextOf(unfilled), "");
  sleeping.Object().SetActive(true);
  EXPECT_EQ(TextOf(sleeping), "3 von 5");
}

TEST_F(LabelsTest, ParametersAreShownWithOrWithoutAFormat) {
  EXPECT_EQ(TextOf(Make<TextSetter>("_textFormat: \":-}\"")), ":-}");
  auto& text = Make<TextSetter>("");
  text.SetText({3, 5});
  EXPECT_EQ(TextOf(text), "3 5");
  text.SetText("7");
  EXPECT_EQ(TextOf(text), "7");
  text.Setup("T_MISSING", "{0}/{1}");
  text.SetText({3, 5});
  EXPECT_EQ(TextOf(text), "3/5");
  Logger->TakeLines();
  text.SetText({3});
  EXPECT_EQ(TextOf(text), "{0}/{1}");
  EXPECT_THAT(Logger->TakeLines(),
              ElementsAre(testing::AllOf(testing::StartsWith("Error: Error while formatting text."),
                                         testing::HasSubstr("Parameters count: 1"))));
}

TEST_F(LabelsTest, ASwitchChoosesATextAndTheCallerSetsItsParameters) {
  auto& texts = Make<MultiSwitchText>(
      R"(_texts: [{TranslationTag: "T_SHOP" DefaultValue: "Shop"}
                  {TranslationTag: "T_COINS" DefaultValue: "{0} coins"}
                  {DefaultValue: "of {1}"}])");
  texts.SetState(0);
  EXPECT_EQ(TextOf(texts), "Shop");
  texts.SetState(1);
  EXPECT_EQ(TextOf(texts), "Shop");
  texts.SetText({12});
  EXPECT_EQ(TextOf(texts), "12 coins");
  texts.SetState(2);
  EXPECT_EQ(TextOf(texts), "12 coins");
  texts.SetText({12, 30});
  EXPECT_EQ(TextOf(texts), "of 30");
}

TEST_F(LabelsTest, LinksOpenScreensThatExist) {
  const TextTags tags(Services);
  const auto opened = [&](std::string_view tag) {
    tags.GoToTag(tag);
    std::string text;
    for (const auto& shown : Panels.Take()) {
      text += Base::EnumText(shown.Type);
      if (Panels.LastTab) text += " " + std::to_string(Panels.LastTab->Index());
    }
    return text;
  };
  EXPECT_EQ(opened("panel:Missions;tab:2"), "Missions 2");
  EXPECT_EQ(opened("panel:36:tab:2"), "Missions 2");
  for (const std::string_view tag : {"panel:Missions", "panel:Missions;tab:0",
                                     "panel:Missions;tab:abc", "panel:Missions;tab:"}) {
    EXPECT_EQ(opened(tag), "Missions") << tag;
  }
  for (const std::string_view tag :
       {"", "panel", "panel:missions", "panel:12345", "panel:0", "tab:2", "Missions:2"}) {
    EXPECT_EQ(opened(tag), "") << tag;
  }
}

class TimerTest : public LabelsTest {
 protected:
  TimerTest() { Receive<Tables::WorldState>("{ServerTimestamp: 1000}"); }

  // Runs frames of about a second each, the time between two updates of a timer.
  void Wait(int seconds) {
    for (int i = 0; i < seconds; ++i)
      Runtime.Step(1.001);
  }
  GenericTimerBehaviour::Action Count() {
    return [this] { ++_ends; };
  }
  int _ends = 0;
};

TEST_F(TimerTest, CountsDownAndActsOnce) {
  auto& timer = Make<GenericTimerBehaviour>("");
  timer.SetTimer(1000 + 90000, Count());
  EXPECT_EQ(TextOf(timer), "1d 1h");
  timer.SetTimer(1002.5, Count());
  EXPECT_EQ(TextOf(timer), "3s");
  timer.Object().SetActive(false);  // timers of hidden screens continue
  Wait(1);
  EXPECT_EQ(TextOf(timer), "2s");
  Wait(4);
  EXPECT_EQ(TextOf(timer), "");
  EXPECT_EQ(_ends, 1);
  timer.SetTimer(999, Count());
  EXPECT_EQ(_ends, 2);
}

TEST_F(TimerTest, AHiddenTimerContinuesInvisibly) {
  auto& timer = Make<GenericTimerBehaviour>("");
  timer.SetTimer(1003, Count());
  timer.HideTimer();
  Wait(1);
  EXPECT_EQ(TextOf(timer), "");
  Wait(3);
  EXPECT_EQ(_ends, 1);
  timer.SetTimer(1009);
  EXPECT_NE(TextOf(timer), "");
}

TEST_F(TimerTest, TheActionAtTheEndCanSetTheTimerAgain) {
  auto& timer = Make<GenericTimerBehaviour>("");
  timer.SetTimer(1001, [&] { timer.SetTimer(1004, Count()); });
  Wait(2);
  EXPECT_EQ(TextOf(timer), "2s");
  EXPECT_EQ(_ends, 0);
  Wait(4);
  EXPECT_EQ(_ends, 1);
}

TEST_F(TimerTest, ATimerThatCanBeNegativeContinuesAfterItsEnd) {
  auto& timer = Make<GenericTimerBehaviour>(
      "_canBeNegative: true _timerFormats: [\"\" \"\" \"\" \"{0} sec\"]");
  timer.SetTimer(1002, Count());
  Runtime.Step(5);  // the timer isn't updated exactly at 0
  EXPECT_EQ(_ends, 1);
  EXPECT_EQ(TextOf(timer), "-3 sec");
  Wait(3);
  EXPECT_EQ(_ends, 1);
}

TEST_F(TimerTest, EndsWithItsObject) {
  auto& sleeping = Make<GenericTimerBehaviour>("", false);
  sleeping.SetTimer(1002, Count());
  Platform::Destroy(&sleeping.Object());
  Wait(4);
  EXPECT_EQ(_ends, 0);
}

}  // namespace
}  // namespace Brannick::Ui
