#include <gmock/gmock.h>

#include "app/contract/panel_type.h"
#include "net/requests/battle_requests.h"
#include "net/requests/diagnostic_requests.h"
#include "net/requests/event_requests.h"
#include "net/requests/hero_requests.h"
#include "net/requests/progress_requests.h"
#include "net/requests/social_requests.h"
#include "net/requests/start_requests.h"
#include "platform/frame/runtime.h"
#include "tests/support/app_contract/test_game_master.h"

namespace Brannick::Net {
namespace {

using testing::ElementsAre;

struct Login : ILogin {
  GenericData GetGenericData() const override { return Data; }
  GenericData Data{.DeviceId = "d1", .Platform = "android", .LanguageCode = "en"};
};

std::string Text(const NameValueCollection& values) {
  std::string text;
  for (const auto& [name, value] : values.Entries())
    text.append(text.empty() ? "" : "&").append(name).append("=").append(value);
  return text;
}

// Returns the request as text, such as "GET api/x/ a=1&b=2", without its number.
std::string Text(const INetworkRequest& request) {
  std::string text = request.PostData() ? "POST " : "GET ";
  text += request.Endpoint() + " ";
  if (const PostBody* const body = request.PostData()) {
    for (const auto& part : body->Form)
      text += part.Name + "=" + part.Value + ";";
    return text + body->Text;
  }
  const std::string parameters = Text(request.Parameters());
  const size_t end = parameters.find('&');
  return end == std::string::npos ? text : text + parameters.substr(end + 1);
}

TEST(Requests, ContainTheSenderAndAreNumberedFromTheLogin) {
  Login login;
  EXPECT_EQ(Text(GetUrlsRequest(login).Headers()),
            "device_id=d1&platform=android&version=1.0.1.1046&language=en");
  login.Data.Token = "t";
  login.Data.Drafts = {"a", "b"};
  login.Data.DeepLinks.Add("invite", "x\r\n");
  login.Data.DeepLinks.Add("long", std::string(8000, 'a'));
  login.Data.DeepLinks.Add("too_long", std::string(8001, 'a'));
  const ClientInitRequest init(login, {.IsAfterCrash = true});
  EXPECT_EQ(
      Text(init.Headers()),
      "qz-token=t&device_id=d1&platform=android&version=1.0.1.1046&language=en&invite=x&long=" +
          std::string(8000, 'a'));
  EXPECT_EQ(Text(init.Parameters()), "drafts_csv=a,b&request_id=1&after_crash=1");
  EXPECT_EQ(*GetEnergy(login).Parameters().Find("request_id"), "2");
}

struct Tutorials : ITutorialManager {
  void Initialize() override {}
  void StartTutorial(std::string_view, Base::Callback<void()>) override {}
  void StopTutorial() override {}
  void Pause() override {}
  void Resume() override {}
  bool IsTutorialCompleted(std::string_view) const override { return false; }
  const TutorialSaveData* CurrentTutorialData() const override { return &Data; }
  bool ShowHeroCardTooltip() const override { return false; }
  bool ShowBattleHints() const override { return false; }
  void NotifyPanelSwitch(PanelType) override {}
  void NotifyBattleStarted() override {}
  void RegisterTag(Ui::TutorialTag&) override {}
  void TutorialTagSelected(const Ui::TutorialTag&) override {}
  const std::string& HandTag() const override { return Data.Type; }
  TutorialSaveData Data{.Version = 2, .Type = "Initial", .Status = "start", .TotalSteps = 9};
};

TEST(Requests, ContainTheProgressOfTheTutorial) {
  const Platform::Runtime runtime;
  Tutorials tutorials;
  ServiceLocator services;
  services.SetTutorialManager(&tutorials);
  TestGameMaster::Use(services);
  const Login login;
  EXPECT_EQ(Text(GetEnergy(login)),
            "GET /api/player/getenergy/ tutorial_version=2&tutorial_type=Initial&"
            "tutorial_status=start&tutorial_step_no=1&tutorial_total_steps=9&"
            "tutorial_save_step=0&tutorial_return_to_step_no=1");
  const auto savesStep = [](const INetworkRequest& request) {
    return *request.Parameters().Find("tutorial_save_step") == "1";
  };
  EXPECT_FALSE(savesStep(GetStaticDataRequest(login, "StaticHeroes", "1")));
  tutorials.Data.SaveStepOnRequestEndpoint = "/api/player/getenergy/";
  EXPECT_TRUE(savesStep(GetEnergy(login)));
  EXPECT_FALSE(savesStep(GetEventsRequest(login)));
}

TEST(Requests, WriteParametersInTheServersFormat) {
  const Login login;
  using Tables::LevelType;
  using Tables::MilestoneType;
  const std::pair<RequestPointer, std::string_view> cases[] = {
      {std::make_shared<CreatePlayerRequest>(login, "", true),
       "GET unlogged/createplayer/ name=&tutorial=1"},
      {std::make_shared<GetFilesRequest>(login, "1.0", 100),
       "GET /unlogged/files/1.0/Android/100/ "},
      {std::make_shared<CampaignBattleBeginRequest>(
           login, BattleBegin{LevelType::Event, 3, 2, true, {{"event_id", 9}}}),
       "GET api/campaign/battlebegin/ type=Event&level_no=3&team_no=2&is_preview=1&event_id=9"},
      {std::make_shared<PvPBattleBeginRequest>(login, PvPBattleBeginRequest::Arguments{4}),
       "GET api/campaign/battlebegin/ type=PvP&level_no=1&team_no=4&is_preview=0"},
      {std::make_shared<EditTeamRequest>(login, 1, std::vector<uint64_t>{7, 8}, false),
       "GET api/heroes/teamedit/ team_no=1&slot1=7&slot2=8"},
      {std::make_shared<LevelUpTeamRequest>(login, std::vector<uint64_t>{7, 8}),
       "GET api/heroes/teamlevelup/ components=7,8"},
      {std::make_shared<LockMissionRequest>(login, 5, false),
       "GET api/missions/lock/ mission_id=5&set=-1"},
      {std::make_shared<CollectMilestonesRequest>(
           login, std::vector{MilestoneType::FreePass, MilestoneType::PremiumPass},
           std::vector{3, 3}),
       "GET api/items/collectmilestone/ type=FreePass,PremiumPass&nos=3,3"},
      {std::make_shared<ClaimMessagesRequest>(login, 5, true),
       "GET /api/messages/collect/ message_id=5&mark_as_read=True"},
      {std::make_shared<GetRankingRequest>(login, Tables::RankingType::PvP, std::nullopt,
                                           std::nullopt),
       "GET api/rankings/get/ type=PvP"},
      {std::make_shared<VerifyPaymentRequest>(login, "receipt", std::vector<uint32_t>{1}),
       "POST api/offers/androidverify/ transaction_data=receipt;"},
      {std::make_shared<RateRequest>(login, "", "Great!", 5),
       "POST api/player/addrate/ email=;message=Great!;stars=5;"},
      {std::make_shared<NetworkMonitorFastSamplesRequest>("{}"), "POST /network/stats-fast/ {}"},
  };
  for (const auto& [request, text] : cases)
    EXPECT_EQ(Text(*request), text);
}

TEST(Requests, SplitLongAscensions) {
  const Login login;
  const std::vector<uint64_t> ids(60, 1'000'000'000);
  const auto requests =
      HeroesGroupAscendRequest::GenerateAutoAscendRequests(login, {ids, ids, ids}, "1_2");
  ASSERT_TRUE(requests);
  ASSERT_EQ(requests->size(), 2U);
  // A request is full when its three lists have more than 1,000 characters together. This happens
  // after 31 ids in each list, since an id has ten digits and a comma.
  EXPECT_EQ((*requests)[0]->Parameters().Find("hero_ids")->size(), 31 * 11 - 1);
  EXPECT_EQ((*requests)[1]->Parameters().Find("hero_ids")->size(), 29 * 11 - 1);
  EXPECT_FALSE(HeroesGroupAscendRequest::GenerateAutoAscendRequests(login, {ids, ids, {}}, "1_2"));
}

}  // namespace
}  // namespace Brannick::Net
