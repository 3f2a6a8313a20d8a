/*
 * Tests which dialogues the manager queues as the player reaches stages, and how a dialogue's tree
 * moves from line to line. The fixture stores small tables, logs the player in at a stage, and
 * reads the tree from the panel that the manager opened. Nothing is drawn: the panels are only
 * recorded, and each check takes them away. What was shown and what was answered is kept outside
 * the manager and the tree, so some tests look for it there.
 */
#include "tutorials/dialogues/dialogue_manager.h"

#include <gmock/gmock.h>

#include "data/root/local_data_manager.h"
#include "data/tables/static/dialogues.h"
#include "data/tables/static/game_settings.h"
#include "data/tables/static/levels.h"
#include "tests/support/model/model_services.h"

namespace Brannick {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

// Stage 3 begins a chapter, and has a dialogue with a question. Stage 4 has a dialogue, too.
struct DialogueManagerTest : testing::Test, ModelServices {
  DialogueManagerTest() {
    Store<Tables::GameSettings>("{FeatureDialogue: 1}");
    Store<Tables::StaticChapters>("{Collection: [{StageNo: 3}, {StageNo: 9}]}");
    Store<Tables::StaticDialogues>(R"({Collection: [
        {Id: 7, Name: "Gate", StageNo: 3, LineStart: 1, Lines: [
          {Id: 1, Text: "It hums.", Choice1Next: 2},
          {Id: 2, Text: "And now?", CharacterName: "Orvin", CharacterFile: 50,
           Choice2Text: "In!", Choice2Next: 3, Choice2Trigger: "friend", Choice2Image: 60,
           Choice2OverrideCharacterName: "Mira", Choice2OverrideCharacterId: 51,
           Choice4Text: "Away!", Choice4Next: 8},
          {Id: 3, Text: "So be it."}]},
        {Id: 8, Name: "Later", StageNo: 4, LineStart: 1, Lines: [{Id: 1, Text: "Hello"}]},
        {Id: 9, Name: "Second", StageNo: 3, LineStart: 1, Lines: [{Id: 1, Text: "Again"}]},
        {Id: 10, Name: "Rootless", StageNo: 5, LineStart: 4, Lines: [{Id: 1}]}]})");
    Notify();
    // Drops what the set-up logged, so that a test finds its own messages.
    Logger->TakeLines();
  }
  void Reach(int stage) { LogIn("{Id: 1, NoCampaign: " + std::to_string(stage) + "}"); }
  // Returns null unless exactly one panel was opened since the last call and it is a dialogue.
  std::shared_ptr<DialogueTree> Shown() {
    const auto shown = Panels.Take();
    if (shown.size() != 1 || shown[0].Type != PanelType::Dialogue) return nullptr;
    return shown[0].Config->Find<DialoguePanelConfig>()->DialogueTree;
  }

  Data::LocalDataManager& LocalData = *Services.LocalData();
  DialogueManager Manager{Services};
};

// A second manager with the same services must not repeat what the first one has shown. Stage 9
// begins a chapter but has no dialogue, so its tree has no lines.
TEST_F(DialogueManagerTest, ShowsEachDialogueOnce) {
  Reach(2);
  EXPECT_FALSE(Manager.IsAnyDialogInQueue());
  Reach(3);
  ASSERT_TRUE(Manager.IsAnyDialogInQueue());
  Manager.ShowAwaitingDialog();
  EXPECT_EQ(Shown()->Name(), "Gate");
  EXPECT_FALSE(Manager.IsAnyDialogInQueue());
  Reach(4);
  // Going back to stage 3 must neither queue "Gate" again nor push out "Later", which still waits.
  Reach(3);
  Manager.ShowAwaitingDialog();
  EXPECT_EQ(Shown()->Name(), "Later") << "it was never shown";
  DialogueManager nextRun(Services);
  Reach(4);
  Reach(3);
  EXPECT_FALSE(nextRun.IsAnyDialogInQueue());
  Reach(9);
  nextRun.ShowAwaitingDialog();
  EXPECT_EQ(Shown()->Count(), 0) << "only the chapter's title";
}

TEST_F(DialogueManagerTest, KeepsADialogueUntilThereAreScreens) {
  // The type is named because it can't be deduced from nullptr.
  Services.SetPanelsManager<RecordingPanels>(nullptr);
  Reach(3);
  Manager.ShowAwaitingDialog();
  Services.SetPanelsManager(&Panels);
  Manager.ShowAwaitingDialog();
  EXPECT_EQ(Shown()->Name(), "Gate");
}

TEST_F(DialogueManagerTest, ShowsNothingIfDialoguesAreDisabled) {
  Receive<Tables::GameSettings>("{FeatureDialogue: 0}");
  Reach(3);
  Manager.ShowAwaitingDialog();
  EXPECT_EQ(Shown(), nullptr);
}

TEST_F(DialogueManagerTest, FollowsTheAnswers) {
  Manager.ShowDialogue(7, true, {}, true);
  const auto tree = Shown();
  ASSERT_TRUE(tree);
  EXPECT_NE(tree->Chapter(), nullptr);
  // 50 is the speaker's file and 60 the image of an answer. The override's character, 51, is not
  // in the list.
  EXPECT_THAT(tree->GetAllAssetsIds(), ElementsAre(50, 60));
  EXPECT_EQ(tree->Current()->Character, std::nullopt);
  EXPECT_TRUE(tree->GoToNextEntry());
  EXPECT_FALSE(tree->GoToNextEntry()) << "the question waits";
  ASSERT_EQ(tree->Current()->Choices.size(), 2);
  tree->Current()->SelectChoice(1, LocalData);
  EXPECT_FALSE(tree->GoToNextEntry()) << "there is no line 8";
  EXPECT_FALSE(tree->IsFinished());
  EXPECT_EQ(DialogueChoiceOverrideTrigger::Find(LocalData, "friend"), std::nullopt);
  tree->Current()->SelectChoice(0, LocalData);
  EXPECT_EQ(DialogueChoiceOverrideTrigger::Find(LocalData, "friend")->Name, "Mira");
  EXPECT_TRUE(tree->GoToNextEntry());
  EXPECT_EQ(tree->Current()->Text, "So be it.");
  // Leaving the last line counts as a step, too, and only then is the tree finished.
  EXPECT_TRUE(tree->GoToNextEntry());
  EXPECT_TRUE(tree->IsFinished());

  tree->Reset();
  EXPECT_TRUE(tree->GoToNextEntry());
  EXPECT_FALSE(tree->GoToNextEntry()) << "the question is asked again";
}

TEST_F(DialogueManagerTest, FindsDialoguesByTheirOwnId) {
  Manager.ShowDialogue(7, true, {}, true);
  EXPECT_EQ(Shown()->Name(), "Gate");
  Manager.ShowDialogue(9, true, {}, true);
  EXPECT_EQ(Shown()->Name(), "Second") << "not the other one of that stage";
  Manager.ShowDialogue(10, true, {}, true);
  EXPECT_EQ(Shown(), nullptr);
  EXPECT_THAT(Logger->TakeLines(), Contains(HasSubstr("can't find proper root: 4")));
}

}  // namespace
}  // namespace Brannick
