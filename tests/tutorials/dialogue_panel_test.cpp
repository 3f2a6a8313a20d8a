/*
 * Plays dialogues and tutorial tooltips on real screens, by tapping objects, advancing the time
 * and reading what is visible. Most tests open a dialogue with Begin, go through its lines with
 * TapThrough, and then look at names, figures or the panel itself. Dialogues come from the sample
 * game, or from a small table that a test stores in its place. A stored choice of companion
 * connects one dialogue with a later one. The last tests open tooltips directly, without a running
 * tutorial.
 */
#include <gmock/gmock.h>

#include "app/contract/main_screen.h"
#include "app/contract/panel_instance.h"
#include "base/format.h"
#include "data/root/language_codes.h"
#include "data/root/local_data_manager.h"
#include "data/tables/static/dialogues.h"
#include "data/tables/static/game_settings.h"
#include "data/tables/static/heroes.h"
#include "data/tables/static/levels.h"
#include "model/texts/language_manager.h"
#include "model/tutorials/tutorial_steps.h"
#include "platform/content/content.h"
#include "platform/device/host.h"
#include "platform/scene/game_object.h"
#include "platform/ui/label.h"
#include "tests/support/app/screen_test.h"
#include "tests/support/platform/look_check.h"
#include "tests/support/platform/sheets.h"
#include "tutorials/dialogues/dialogue_manager.h"
#include "tutorials/tooltips/tutorial_tooltips.h"
#include "tutorials/tutorial_manager.h"
#include "ui/toolkit/assets/skeleton_data_asset_cache.h"

namespace Brannick {
namespace {

// Uses the dialogues of the sample game.
class DialoguePanelTest : public ScreenTest {
 protected:
  DialoguePanelTest() {
    LoadBundles();
    Services.SetSkeletonDataAssetCache(&_figures);
    ReceiveSample<Tables::StaticHeroes>();
    ReceiveSample<Tables::StaticDialogues>();
    LogIn("{Id: 1, NoCampaign: 30}");
  }
  // The services outlive _figures, which is destroyed right after this body, so they must let go
  // of it first.
  ~DialoguePanelTest() override { Services.SetSkeletonDataAssetCache(nullptr); }

  // Opens a dialogue and gives it time to appear and to begin its first line. The manager is gone
  // after its statement, so the panel and the callback have to work without it.
  void Begin(uint16_t id = 1) {
    DialogueManager(Services).ShowDialogue(
        id, true, [this] { IsOver = true; }, true);
    Driver.Advance(2.5);
  }
  // Returns the visible part of the line.
  std::string Line() { return Driver.TextOf("DialoguePanel/Line/Bubble/Text"); }
  float Height() { return Driver.Find("DialoguePanel/Line")->Transform().Position().Y; }
  // Completes the line with one tap, and goes to the next one with another.
  void TapThrough() {
    // A failed ASSERT leaves only this function, not the test that called it.
    ASSERT_TRUE(Driver.Tap("DialoguePanel/Night")) << Driver.Dump();
    ASSERT_TRUE(Driver.Tap("DialoguePanel/Night"));
  }
  // Opens a tooltip as the game's scripts do. They pass each configuration as its base class,
  // TutorialTooltipConfig.
  void OpenTooltip(PanelType tooltip, const TutorialBlocksTooltipConfig& config) {
    // The configuration is copied, so the caller may change or drop its own while the tooltip is
    // open. Keep names the base class explicitly, since the pointer alone would give the derived
    // one.
    PanelOpening opening(tooltip);
    opening.Setup->Keep<TutorialTooltipConfig>(
        std::make_shared<TutorialBlocksTooltipConfig>(config));
    Open(std::move(opening));
  }

  bool IsOver = false;

 private:
  Ui::SkeletonDataAssetCache _figures{Services};
};

// The game is paused, which must not stop the dialogue.
TEST_F(DialoguePanelTest, TapsLeadThroughTheDialogue) {
  Runtime.SetTimeScale(0);
  Begin();
  const std::string first = Line();
  // By now the first line is written to its end, so the next tap goes straight to the question
  // instead of completing the line.
  Driver.Advance(4);
  Driver.Picture("dialogue_line.png");
  ASSERT_TRUE(Driver.Tap("DialoguePanel/Night"));
  // Measured while the question is still being written, before its answers take up room.
  const float height = Height();
  ASSERT_TRUE(Driver.Tap("DialoguePanel/Night")) << "all of the question, with its answers";
  Driver.Advance(1);
  const std::string question = Line();
  EXPECT_NE(question, first);
  EXPECT_FLOAT_EQ(Height(), height) << "it stays where it is read when the answers come";
  Driver.Picture("dialogue_question.png");
  // A tap beside the answers must not choose one or go on.
  ASSERT_TRUE(Driver.Tap("DialoguePanel/Night"));
  EXPECT_EQ(Line(), question) << "it waits for an answer";
  ASSERT_TRUE(Driver.Tap("DialogueSingleChoiceDisplay[1]")) << Driver.Dump();
  // Two more lines follow the answer. Leaving the second one ends the dialogue, which closes the
  // panel and calls the callback.
  TapThrough();
  TapThrough();
  Driver.Advance(2);
  EXPECT_FALSE(Screens().IsVisible(PanelType::Dialogue));
  EXPECT_TRUE(IsOver);
}

// Only this test receives the sample's chapters, so elsewhere the dialogues begin with their first
// line at once. Here the chapter's title comes first, and one tap leads from it to the line.
TEST_F(DialoguePanelTest, BeginsWithTheChapter) {
  ReceiveSample<Tables::StaticChapters>();
  Runtime.SetTimeScale(0);
  Begin();
  Driver.Advance(1);
  Driver.Picture("dialogue_chapter.png");
  EXPECT_TRUE(Driver.IsSeen("DialoguePanel/Chapter"));
  ASSERT_TRUE(Driver.Tap("DialoguePanel/Night"));
  Driver.Advance(1);
  EXPECT_FALSE(Driver.IsSeen("DialoguePanel/Chapter"));
  EXPECT_TRUE(Driver.IsSeen("DialoguePanel/Line"));
  ASSERT_TRUE(Driver.Tap("DialoguePanel/Skip"));
  Driver.Advance(2);
  EXPECT_FALSE(Screens().IsVisible(PanelType::Dialogue));
}

// The player chooses the companion in one dialogue, and he speaks in the next one.
TEST_F(DialoguePanelTest, TheNameOfACompanionFollowsTheLanguage) {
  // Plays dialogue 3 up to its second line, where the companion speaks, and returns the name above
  // it. Skipping at the end closes the panel, so that the next call can open it again. The tap is
  // checked with EXPECT because ASSERT can't leave a function that returns a value.
  const auto listen = [&](Model::DeviceLanguage language) {
    Languages.SetLanguage(language);
    Begin(3);
    TapThrough();
    Driver.Advance(1);
    const std::string name = Driver.TextOf("DialoguePanel/Line/RightName");
    EXPECT_TRUE(Driver.Tap("DialoguePanel/Skip"));
    Driver.Advance(1);
    return name;
  };
  // The choice is made in a third language, so that neither name expected below can be the stored
  // one.
  Languages.SetLanguage(Model::DeviceLanguage::Japanese);
  Begin(2);
  TapThrough();
  // Waits until the question is written out and its answers appear, instead of completing it with
  // a tap.
  Driver.Advance(10);
  ASSERT_TRUE(Driver.Tap("DialogueSingleChoiceDisplay[0]"));
  EXPECT_EQ(listen(Model::DeviceLanguage::Spanish), "Vessa");
  EXPECT_EQ(listen(Model::DeviceLanguage::Russian), "Весса");

  auto companion = DialogueChoiceOverrideTrigger::Find(*Services.LocalData(), "companion");
  ASSERT_TRUE(companion);
  // What is stored is still the name from the moment of the choice. The translation happens when
  // the name is shown.
  EXPECT_EQ(companion->Name, "ヴェッサ");
  // A stored name that isn't the companion's own must appear unchanged, in place of "Vessa".
  companion->Name = "A stranger";
  DialogueChoiceOverrideTrigger{"companion", *companion}.Save(*Services.LocalData());
  EXPECT_EQ(listen(Model::DeviceLanguage::Spanish), "A stranger") << "the story calls him so";
}

// Looks for flaws in the layout at 360 by 640, first with texts written to be long, and then in
// dialogues 1 to 4 of the sample game.
TEST_F(DialoguePanelTest, LongLinesAndFourAnswersFitOnASmallPhone) {
  Platform::Host::Current().Device().Screen.Resize(360, 640);
  Store<Tables::StaticDialogues>(R"({Collection: [{Id: 9, Name: "Long", LineStart: 1, Lines: [{
      Id: 1, CharacterName: "The oldest of the smiths", CharacterFile: 1,
      Text: "The forge has been cold since the first snow fell, and nobody in the village remembers who carried the last embers over the mountains. Whom do you want to ask, before the night comes and the wolves with it?",
      Choice1Text: "The miller, who sees everyone who comes along the river",
      Choice2Text: "The old woman at the well, though she has never answered anyone",
      Choice3Text: "Nobody: we follow the tracks in the snow as long as there is light",
      Choice4Text: "Let us wait until the morning and keep a fire burning in the meantime"}]}]})");
  Notify();
  for (const auto language : {Model::DeviceLanguage::English, Model::DeviceLanguage::German}) {
    Languages.SetLanguage(language);
    Begin(9);
    // Completes the line, which brings up all four answers. Index 3 is the last of them.
    ASSERT_TRUE(Driver.Tap("DialoguePanel/Night"));
    Driver.Advance(1);
    Driver.Picture("dialogue_small_" + std::string(Base::EnumName(language)) + ".png");
    EXPECT_TRUE(Driver.IsSeen("DialogueSingleChoiceDisplay[3]"));
    EXPECT_EQ(FindFlaws(), "");
    ASSERT_TRUE(Driver.Tap("DialoguePanel/Skip"));
    Driver.Advance(1);
  }
  // The sample game's own dialogues, in the language with the longest words.
  ReceiveSample<Tables::StaticDialogues>();
  // German is still set, as the last language of the loop above, so the order of that list matters
  // here.
  for (uint16_t id = 1; id <= 4; ++id) {
    Begin(id);
    // Stops when the dialogue has closed. The limit of 12 taps keeps one that never ends from
    // hanging the test, and the check after the loop reports it.
    for (int tap = 0; tap < 12 && Driver.IsSeen("DialoguePanel/Night"); ++tap) {
      // A question ignores taps on the background, so it gets its first answer. Any other tap
      // completes a line or goes on to the next one.
      const bool isQuestion = Driver.IsSeen("DialogueSingleChoiceDisplay[0]");
      ASSERT_TRUE(
          Driver.Tap(isQuestion ? "DialogueSingleChoiceDisplay[0]" : "DialoguePanel/Night"));
      Driver.Advance(1);
      EXPECT_EQ(FindFlaws(), "") << "dialogue " << id << " after " << tap << " taps";
    }
    EXPECT_FALSE(Screens().IsVisible(PanelType::Dialogue)) << id;
  }
}

// In each line of the text, the highlight reaches from the first <b> to the last </b>, and tags
// between them stay as they are. So "oldest" to "smiths" becomes one highlight, and "Now" gets its
// own. The first line has no closing tag and doesn't change, nor does it pair up with a tag in a
// later line.
TEST_F(DialoguePanelTest, BoldTextIsHighlightedOnEachLine) {
  Store<Tables::StaticDialogues>(R"({Collection: [{Id: 9, Name: "Bold", LineStart: 1, Lines: [{
      Id: 1, Text: "<b>\nThe <b>oldest</b> of the <b>smiths</b>!\n<b>Now</b>"}]}]})");
  Notify();
  Begin(9);
  // Reads the label's whole text with its tags, not the visible part that Line returns.
  const auto& label = *Driver.Find("DialoguePanel/Line/Bubble/Text")->Get<Platform::Label>();
  EXPECT_THAT(label.Text(),
              testing::HasSubstr("<b>\nThe <color=#8A3FD1>oldest</b> of the <b>smiths</color>!\n"
                                 "<color=#8A3FD1>Now</color>"));
}

// The second line names neither a hero nor a character, which makes it the narrator's. The hero of
// the first line must then disappear.
TEST_F(DialoguePanelTest, ANarratorHidesTheOtherFigures) {
  Store<Tables::StaticDialogues>(R"({Collection: [{Id: 9, Name: "Night", LineStart: 1, Lines: [
      {Id: 1, HeroId: 101, Text: "Good night!", Choice1Next: 2}, {Id: 2, Text: "They sleep."}]}]})");
  Notify();
  Begin(9);
  EXPECT_TRUE(Driver.IsSeen("DialoguePanel/Right/Skeleton"));
  TapThrough();
  Driver.Advance(2);
  Driver.Picture("dialogue_narrator.png");
  EXPECT_FALSE(Driver.IsSeen("DialoguePanel/Right/Skeleton"));
}

// Orvin speaks, then the narrator, then Orvin again, and his figure arrives only during the third
// line. It must then appear as a speaker's does, although his first line and the narrator's passed
// without it.
TEST_F(DialoguePanelTest, ASpeakerAppearsOnceHisFigureIsLoaded) {
  Store<Tables::StaticDialogues>(R"({Collection: [{Id: 9, Name: "Doubt", LineStart: 1, Lines: [
      {Id: 1, CharacterName: "Orvin", CharacterFile: 50, Text: "Yes!", Choice1Next: 2},
      {Id: 2, Text: "A long silence.", Choice1Next: 3},
      {Id: 3, CharacterName: "Orvin", CharacterFile: 50, Text: "No!"}]}]})");
  Notify();
  Ostrel::Vantic::Assets::TestAssets slow;
  auto& assets = *Services.AssetsLoader();
  // Replaces the loader with one that delivers a figure only when the test sets it.
  Services.SetAssetsLoader(&slow.Loader);
  Begin(9);
  TapThrough();
  TapThrough();
  slow.Set(50, std::make_shared<Platform::SkeletonData>());
  Driver.Advance(1);
  const auto& speaker = *Driver.Find("DialoguePanel/Right/Skeleton")->Get<Platform::Graphic>();
  EXPECT_EQ(speaker.Color(), Platform::Color());
  // Puts the usual loader back, because the slow one ends with this test while the services live
  // on.
  Services.SetAssetsLoader(&assets);
}

// The third line of dialogue 8 brings in a new speaker, whose figure must have the plain default
// color.
TEST_F(DialoguePanelTest, ANewSpeakerIsNotDarkenedLikeAListener) {
  Begin(8);
  TapThrough();
  TapThrough();
  Driver.Advance(1);
  const auto& speaker = *Driver.Find("DialoguePanel/Right/Skeleton")->Get<Platform::Graphic>();
  EXPECT_EQ(speaker.Color(), Platform::Color());
}

// Takes the second answer, where the language test takes the first, so Torvel speaks in dialogue 3
// instead of Vessa.
TEST_F(DialoguePanelTest, TheChosenCompanionSpeaksLater) {
  Begin(2);
  TapThrough();
  ASSERT_TRUE(Driver.Tap("DialoguePanel/Night"));
  Driver.Advance(1);
  Driver.Picture("dialogue_companions.png");
  ASSERT_TRUE(Driver.Tap("DialogueSingleChoiceDisplay[1]")) << Driver.Dump();
  // The rest of the dialogue is skipped, so the choice has to be stored when the answer is tapped,
  // not when the dialogue ends.
  ASSERT_TRUE(Driver.Tap("DialoguePanel/Skip"));
  Driver.Advance(1);
  Begin(3);
  TapThrough();
  Driver.Advance(3);
  Driver.Picture("dialogue_companion.png");
  EXPECT_EQ(Driver.TextOf("Bubble/RightName"), "Torvel") << Driver.Dump();
}

// A dialogue for the player's stage opens when the home screen comes up, but only the first time.
TEST_F(DialoguePanelTest, OpensWhenThePlayerComesHome) {
  Receive<Tables::GameSettings>("{FeatureDialogue: 1, PreserveScreensAndroidHd: \"MainScreen\"}");
  TutorialManager tutorials(Services);
  Services.SetTutorialManager(&tutorials);
  const auto mainScreen = Screens().GetVisiblePanelByType(PanelType::MainScreen);
  // Adds a popup manager, and a place for its popups, to the main screen that is already open.
  Platform::Template::Read(
      "object \"Popups\" { HomeScreenPopupManager {} "
      "object \"Place\" { ScreenPlace { _name: \"HomePopups\" } } }",
      "test")
      ->Instantiate(&mainScreen->PanelBehaviour()->Object());
  Driver.Advance(1);
  LogIn("{Id: 1, NoCampaign: 5}");
  // Leaves for another screen first, so that the main screen really comes back.
  const auto arrive = [&] {
    Open(PanelType::Quests);
    Driver.Advance(1);
    Open(MainScreenTabToOpenSetupConfig{MainScreenType::Home});
    Driver.Advance(2);
  };
  arrive();
  EXPECT_TRUE(Screens().IsVisible(PanelType::Dialogue)) << Driver.Dump();
  ASSERT_TRUE(Driver.Tap("DialoguePanel/Skip"));
  Driver.Advance(0.3);  // the main screen still fades in
  // Comes home again before the fade has ended. The tap on the shop below shows that the main
  // screen still accepts taps after that.
  arrive();
  EXPECT_FALSE(Screens().IsVisible(PanelType::Dialogue)) << "it was seen";
  EXPECT_TRUE(Driver.Tap("BottomMenu/Shop"));
  // The manager is local to this test, so the services must forget it before it is destroyed.
  Services.SetTutorialManager(nullptr);
}

// Opening the panel by its type alone gives it no configuration. It logs that, and must still
// offer a way out.
TEST_F(DialoguePanelTest, CanBeClosedWithoutADialogue) {
  Open(PanelType::Dialogue);
  Driver.Advance(2);
  EXPECT_THAT(Logger->TakeLines(),
              testing::Contains(testing::HasSubstr("Wrong panel config in dialogue panel")));
  Driver.Picture("dialogue_none.png");
  ASSERT_TRUE(Driver.Tap("DialoguePanel/Skip")) << Driver.Dump();
  Driver.Advance(1);
  EXPECT_FALSE(Screens().IsVisible(PanelType::Dialogue));
}

// A range shows both ends, equal ends show one number, and a maximum of 0 means that there is no
// upper end: 3 and 0 give "+3".
TEST_F(DialoguePanelTest, TooltipsSayHowManyTilesMakeABomb) {
  const struct {
    int Min, Max;
    std::string Text;
  } cases[] = {{4, 6, "4 ~6"}, {5, 5, "5"}, {3, 0, "+3"}};
  for (const auto& each : cases) {
    TutorialBlocksTooltipConfig config;
    config.TranslationTag = "TUTORIAL_ELEMENTS";
    config.MinAmount = each.Min;
    config.MaxAmount = each.Max;
    config.Type = TutorialBlocksTooltipType::CrossBomb;
    OpenTooltip(PanelType::TutorialBlocksTooltip, config);
    Driver.Advance(1);
    Driver.Picture("tutorial_blocks.png");
    EXPECT_EQ(Driver.TextOf("TutorialBlocksTooltip/Amount"), each.Text);
  }
}

// Opens a tooltip for each tutorial step that has a text, in the language under test, and looks
// for text that doesn't fit.
TEST_F(DialoguePanelTest, TooltipsHaveRoomForAllLanguages) {
  const std::string language = Platform::TestedLanguage();
  Languages.SetLanguage(Data::LanguageOf(language));
  ReceiveSample<Tables::StaticTutorialSteps>();
  for (const auto& [id, step] : DataRoot.TutorialsStepsCache().Data()) {
    const std::string* const text = step->Config().Find("TextTag");
    if (!text) continue;
    // The order decides: a step whose configuration has both "Bomb" and "Tooltip" gets the tooltip
    // with the tiles.
    const PanelType tooltip = step->Config().Contains("Bomb") ? PanelType::TutorialBlocksTooltip
                              : step->Config().Contains("Tooltip")
                                  ? PanelType::TutorialLegendTooltip
                                  : PanelType::TutorialTooltip;
    // One configuration serves all three tooltips, since each gets it as the base class. The
    // amounts belong to the derived class.
    TutorialBlocksTooltipConfig config;
    config.TranslationTag = *text;
    config.ButtonEnabled = true;
    config.MinAmount = 5;
    config.MaxAmount = 6;
    OpenTooltip(tooltip, config);
    Driver.Advance(1);
    Driver.Picture(Base::Format("tutorial_{0}_{1}.png", language, *text));
    // Both searches return an empty text if they find nothing, so one comparison covers them, and
    // a failure shows the findings of both.
    EXPECT_EQ(FindFlaws() + Platform::FindFlawsInAllLanguages(), "") << *text;
    // Closes this tooltip, so that it doesn't cover the next one or add to its flaws.
    Screens().HidePanel(tooltip);
    Driver.Advance(1);
  }
}

// The legend's button looks for a running battle. Without one, the tap only logs a message and the
// legend stays open, unlike the plain tooltip in the next test.
TEST_F(DialoguePanelTest, TheLegendStaysWithoutABattle) {
  TutorialTooltipConfig config;
  config.TranslationTag = "TUTORIAL_ELEMENTS";
  config.ButtonEnabled = true;
  Open(PanelOpening(PanelType::TutorialLegendTooltip, config));
  Driver.Advance(1);
  Driver.Picture("tutorial_legend.png");
  ASSERT_TRUE(Driver.Tap("TutorialLegendTooltip/Bubble/Button")) << Driver.Dump();
  Driver.Advance(1);
  EXPECT_TRUE(Screens().IsVisible(PanelType::TutorialLegendTooltip));
  EXPECT_THAT(Logger->TakeLines(),
              testing::Contains(testing::HasSubstr("can't find running BattlePanel")));
}

TEST_F(DialoguePanelTest, TooltipsCanBeClosed) {
  TutorialTooltipConfig config;
  config.TranslationTag = "TUTORIAL_ELEMENTS";
  config.ButtonEnabled = true;
  Open(PanelOpening(PanelType::TutorialTooltip, config));
  Driver.Advance(1);
  Driver.Picture("tutorial_tooltip.png");
  // The tooltip's object has a longer name than its panel type.
  ASSERT_TRUE(Driver.Tap("TutorialTooltipWithMessage/Bubble/Button")) << Driver.Dump();
  Driver.Advance(1);
  EXPECT_FALSE(Screens().IsVisible(PanelType::TutorialTooltip));
}

}  // namespace
}  // namespace Brannick
