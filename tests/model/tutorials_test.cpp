#include <gmock/gmock.h>

#include "data/tables/player/progress.h"
#include "model/tutorials/tutorials.h"
#include "tests/support/model/model_services.h"

namespace Brannick::Model {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

struct TutorialsTest : testing::Test, ModelServices {
  TutorialsTest() {
    Store<Tables::StaticTutorials>(R"({Collection: [
        {Id: 1, Name: "Heroes", ClientVersion: "1.0"},
        {Id: 2, Name: "Heroes", ClientVersion: "1.0.1", StepsId: [7, 5, 8, 9], LuaScriptId: 3},
        {Id: 3, Name: "Later", ClientVersion: "9.0.0"},
        {Id: 4, Name: "Heroes", ClientVersion: "1.0.1"},
        {Id: 5, Name: "Heroes", ClientVersion: "9.1"},
        {Id: 6, Name: "Heroes", ClientVersion: "newest"},
        {Id: 7, Name: "Never", ClientVersion: "8.0"}, {Id: 8, Name: "Never", ClientVersion: "9.0"},
        {Id: 9, Name: "Odd", ClientVersion: "1"}]})");
    Store<Tables::StaticTutorialLuaScripts>("{Collection: [{Id: 3, Contents: \"start()\"}]}");
    Notify();
  }
  std::shared_ptr<PlayerTutorial> Get(std::string_view type) {
    return DataRoot.TutorialsCache().GetTutorial(type);
  }
};

TEST_F(TutorialsTest, UseTheNewestVersionThatTheGameSupports) {
  EXPECT_EQ(Get("Heroes")->Id(), 2);
  EXPECT_EQ(Get("Later")->Id(), 3);  // a tutorial's only version is always used
  EXPECT_EQ(Get("Odd")->Id(), 9);
  EXPECT_EQ(Get("Never"), nullptr);
  EXPECT_EQ(Get("What"), nullptr);
  std::vector<int> ids;
  for (const auto& tutorial : DataRoot.TutorialsCache().GetAllPerType())
    ids.push_back(tutorial->Id());
  EXPECT_THAT(ids, ElementsAre(2, 3, 9));
  EXPECT_THAT(Logger->TakeLines(),
              ElementsAre("Error: The client version of tutorial 6 can't be read: newest",
                          "Error: The client version of tutorial 9 can't be read: 1"));
}

TEST_F(TutorialsTest, RunTheirStepsInOrder) {
  Receive<Tables::StaticTutorialSteps>(R"({Collection: [
      {Id: 5, StepNo: 1, LuaScriptId: 3}, {Id: 7, StepNo: 3}, {Id: 9, StepNo: 2}]})");
  std::vector<uint32_t> ids;
  for (const auto& step : Get("Heroes")->Steps())
    ids.push_back(step->Data().Id());
  EXPECT_THAT(ids, ElementsAre(5, 9, 7));
  EXPECT_EQ(Get("Heroes")->StartMoment(), "start()");
  EXPECT_EQ(Get("Later")->StartMoment(), std::nullopt);
  EXPECT_EQ(Get("Heroes")->Steps()[0]->LuaScript(), "start()");
}

TEST_F(TutorialsTest, RememberThePlayersProgress) {
  Store<Tables::PlayerTutorialRef>("{Id: 1, Type: \"Heroes\", Step: 2}");
  Store<Tables::PlayerTutorialRef>(
      "{Id: 2, Type: \"Heroes\", Step: 4, Completed: true, ClientVersion: \"1.0\"}");
  Notify();
  EXPECT_TRUE(Get("Heroes")->Completed());
  EXPECT_EQ(Get("Heroes")->SavedStep(), 4);
  EXPECT_EQ(Get("Heroes")->StartedOnClientVersion(), "1.0");
  EXPECT_FALSE(Get("Later")->Completed());
  EXPECT_EQ(Get("Later")->SavedStep(), 1);
  EXPECT_EQ(Get("Later")->StartedOnClientVersion(), std::nullopt);
}

TEST_F(TutorialsTest, ReadTheConfigurationOfSteps) {
  PlayerTutorialStep step;
  const auto read = [&](const std::string& config) {
    std::string row = "{StepNo: 4, LuaConfig: '" + config + "'}";
    step.UpdateData(DataRoot, Written<Tables::StaticTutorialStepEntity>(row));
  };
  read("");
  EXPECT_TRUE(step.BlockInput());
  EXPECT_FALSE(step.SaveStepOnStart());
  EXPECT_EQ(step.SaveStepOnRequestEndpoint(), "");
  EXPECT_EQ(step.ReturnToStep(), 3);
  EXPECT_EQ(step.AmountOfStepsToSkip(), 1);
  read(R"({"BlockInput": " False ", "SaveStepOnStart": true, "SaveStepOnFinish": "yes", )"
       R"("SaveStepOnRequestEndpoint": "api/x", "ReturnToStep": " +2 ", )"
       R"("AmountOfStepsToSkip": "a"})");
  EXPECT_FALSE(step.BlockInput());
  EXPECT_TRUE(step.SaveStepOnStart());
  EXPECT_FALSE(step.SaveStepOnFinish());
  EXPECT_EQ(step.SaveStepOnRequestEndpoint(), "api/x");
  EXPECT_EQ(step.ReturnToStep(), 2);
  EXPECT_EQ(step.AmountOfStepsToSkip(), 1);
  EXPECT_THAT(Logger->TakeLines(), IsEmpty());
  for (const char* const broken : {"no json", "[1]", "{\"BlockInput\": [false]}"}) {
    read(broken);
    EXPECT_TRUE(step.Config().empty());
    EXPECT_THAT(Logger->TakeLines(),
                ElementsAre(HasSubstr("Exception while deserializing tutorial step no: 4")));
  }
}

}  // namespace
}  // namespace Brannick::Model
