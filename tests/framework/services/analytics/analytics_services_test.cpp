#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "framework/core/kernel/process_state.h"
#include "framework/services/analytics/analytics_event.h"
#include "framework/services/analytics/analytics_screens.h"
#include "framework/services/analytics/analytics_threshold_event.h"
#include "framework/services/analytics/apps_flyer_service.h"
#include "framework/services/analytics/facebook_service.h"
#include "framework/services/analytics/firebase_service.h"
#include "framework/services/analytics/game_analytics_service.h"
#include "framework/services/ports/recording_services.h"
#include "platform/device/host.h"
#include "platform/scene/game_object.h"
#include "tests/support/framework/recording_logger.h"

namespace Ostrel::Analytics {
namespace {

using Vantic::Ports::DependencyStatus;
using Vantic::Wrappers::DefaultCoroutineRunner;
using Lines = Core::IOstrelLogger::Lines;

const AnalyticsPurchaseEvent purchase = {.Amount = *Base::Decimal::Parse("9.99"),
                                         .Currency = "EUR",
                                         .ItemId = "offer.10",
                                         .Receipt = "receipt",
                                         .Signature = "signature"};

struct AnalyticsServicesTest : testing::Test {
  AnalyticsServicesTest() { Kernel::ProcessState::Reset(); }
  ~AnalyticsServicesTest() override { Kernel::ProcessState::Reset(); }
  void Step(double seconds, int times = 2) {
    for (int i = 0; i < times; ++i)
      Runtime.Step(seconds);
  }

  Platform::Runtime Runtime;
  DefaultCoroutineRunner& Runner =
      Platform::GameObject::Create("runner").Add<DefaultCoroutineRunner>();
  std::shared_ptr<Core::RecordingLogger> Logger = std::make_shared<Core::RecordingLogger>();
  std::shared_ptr<Core::Threading::DispatcherMock> Dispatcher =
      std::make_shared<Core::Threading::DispatcherMock>();
};

TEST_F(AnalyticsServicesTest, EventsAreLoggedWithoutSecrets) {
  AnalyticsEvent event("rate_us_event");
  EXPECT_EQ(event.ToString(), "Name: rate_us_event");
  event.SetValue("screen").AddParameter("stars_clicked", 5).AddParameter("Feedback", "Great!");
  event.Segments = {"a", "b"};
  EXPECT_EQ(
      event.ToString(),
      "Name: rate_us_event, Value: screen, Segments: a:b, stars_clicked: 5, Feedback: Great!");
  EXPECT_THROW(event.AddParameter("Feedback", "again"), std::invalid_argument);
  EXPECT_EQ(purchase.ToString(), "Amount: 9.99, Currency: EUR, ItemId: offer.10");
}

TEST_F(AnalyticsServicesTest, CrashReportsReceiveDataThatWasSetBeforeTheyWereReady) {
  const auto reports = std::make_shared<Vantic::Ports::RecordingCrashReports>();
  reports->Status = DependencyStatus::UnavailableMissing;
  std::string done;
  {
    FirebaseService service(Logger, Dispatcher, reports);
    service.SendEvent(AnalyticsEvent("x"));
    service.Initialize();
    Step(0.1);
    EXPECT_EQ(
        Logger->TakeLines(),
        (Lines{"Info: cannot send event, Firebase not initialized", "Info: initializing Firebase",
               "Warning: Could not resolve all Firebase dependencies: UnavailableMissing"}));
    reports->Status = DependencyStatus::Available;
    service.Initialize();
    service.ExecuteWhenInitialized([&] { done += "lost;"; });
  }
  FirebaseService service(Logger, Dispatcher, reports);  // the game has restarted in the meantime
  service.Initialize();
  service.SetUserId("7");
  service.SetCustomKey("screen", "a");
  service.SetCustomKey("screen", "b");
  service.ExecuteWhenInitialized([&] { done += "done;"; });
  EXPECT_EQ(reports->UserId, "");
  Step(0.1);
  EXPECT_EQ(reports->UserId, "7");
  EXPECT_EQ(*reports->CustomKeys.Find("screen"), "b");
  service.ExecuteWhenInitialized([&] { done += "at once;"; });
  EXPECT_EQ(done, "done;at once;");
}

TEST_F(AnalyticsServicesTest, AttributionNotifiesTheCurrentRun) {
  const auto attribution = std::make_shared<Vantic::Ports::RecordingAttribution>();
  std::string invitedBy;
  const auto remember = [&](const AppsFlyerService::Texts& texts) {
    if (const std::string* const code = texts.Find("af_sub1")) invitedBy += *code + ";";
  };
  const AppsFlyerService::Settings settings = {.Config = {"key", "id", "development id", "link"},
                                               .InviteCodeCallback = remember,
                                               .DeepLinkCallback = remember};
  { AppsFlyerService(attribution, settings).Initialize(); }
  AppsFlyerService service(attribution, settings);
  service.Initialize();
  const std::string data = R"({"af_sub1":"FRIEND","is_first_launch":true,"more":{}})";
  attribution->Listener->OnConversionDataSuccess(data);
  attribution->Listener->OnDeepLinkReceived("FOUND", {{"af_sub1", "OTHER"}});
  attribution->Listener->OnAppOpenAttribution("no JSON");
  EXPECT_EQ(invitedBy, "FRIEND;OTHER;");
  EXPECT_EQ(service.DeferredDeepLink()->DeepLinkData(), data);
  EXPECT_EQ(service.DirectDeepLink()->DeepLinkData(), "no JSON");

  service.SendPurchaseEvent(purchase);
  service.SendEvent(Properties::AnalyticsRevenueThresholdEvent(6, "$7.00"));
  service.SendEvent(AnalyticsEvent("visited_panels").SetValue("Home"));
  ASSERT_EQ(attribution->Events.size(), 2);
  EXPECT_EQ(*attribution->Events[0].second.Find("af_revenue"), "9.99");
  EXPECT_EQ(attribution->Events[1].first, "payment_tresh_6");
  EXPECT_EQ(*attribution->Events[1].second.Find("af_price"), "$7.00");

  std::string link;
  AppsFlyerService::Listener()->GenerateInviteLink(
      "CODE", [&](const std::string& made) { link = made; }, {});
  Step(0.1);
  EXPECT_THAT(link, testing::HasSubstr("af_sub1=CODE"));
}

TEST_F(AnalyticsServicesTest, TheAttributionIdIsSentUntilTheServerConfirmsIt) {
  const auto attribution = std::make_shared<Vantic::Ports::RecordingAttribution>();
  attribution->Id = "installation";
  std::vector<Base::Callback<void(bool)>> answers;
  const AppsFlyerDataSender sender(
      Runner, attribution,
      [&](const std::string&, Base::Callback<void(bool)> answer) { answers.push_back(answer); });
  Step(0.6, 1);
  EXPECT_EQ(answers.size(), 0);
  Step(0.6, 10);
  EXPECT_EQ(answers.size(), 1) << "the next request waits for the answer";
  answers[0](false);
  Step(1, 3);
  EXPECT_EQ(answers.size(), 2);
  answers[1](true);
  Step(1, 9);
  EXPECT_EQ(answers.size(), 2);
}

TEST_F(AnalyticsServicesTest, LinksOfTheSocialNetworkBecomeHeaders) {
  const auto network = std::make_shared<Vantic::Ports::RecordingSocialNetwork>();
  network->DirectLink = {.Extras = {{"from", "friend"}}};
  network->DeferredLink.emplace();
  FacebookService service(Logger, network);
  DeepLinkProvider provider({service.DeferredDeepLink(), service.DirectDeepLink()});
  EXPECT_TRUE(provider.GetData().IsEmpty());
  service.Initialize();
  Step(0.1, 4);
  EXPECT_TRUE(network->HasAutomaticEvents);
  EXPECT_EQ(network->Activations, 1);
  EXPECT_TRUE(provider.HasDataChanged());
  ASSERT_EQ(provider.GetData().Entries().size(), 1);
  EXPECT_EQ(*provider.GetData().Find("fb_direct_deep_link"),
            R"({"url":null,"target_url":null,"ref":null,"extras":{"from":"friend"}})");
  EXPECT_FALSE(provider.HasDataChanged());
}

TEST_F(AnalyticsServicesTest, GameAnalyticsReceivesAmountsInCents) {
  const auto analytics = std::make_shared<Vantic::Ports::RecordingGameAnalytics>();
  GameAnalyticsService(analytics).SendPurchaseEvent(purchase);
  EXPECT_EQ(analytics->Events.at(0).AmountInCents, 999);
}

struct TestClock final : Core::IUnixTimeProvider {
  int64_t GetUnixTimeSeconds() override { return 100; }
};

TEST_F(AnalyticsServicesTest, VisitsAreSentInBatches) {
  Vantic::PlayerPrefsLocalDataStorage storage(Logger, "KP_", Platform::Host::Current().Settings(),
                                              nullptr);
  Vantic::LocalDataGroup group(Logger, "player", storage);
  auto& stored = group.Create<AnalyticsScreens::Visits>("visited_panels", {{"Old", 1, 2}});
  bool hasToken = false;
  std::string sent;
  Base::Callback<void()> answer;
  AnalyticsScreens screens(
      {.HasToken = [&] { return hasToken; },
       .GetLimits = [] { return AnalyticsScreens::Limits{.Capacity = 3, .DelaySeconds = 5}; },
       .GetServerTime = [] { return 200.9; },
       .Send =
           [&](const AnalyticsScreens::Visits& visits, Base::Callback<void()> answered) {
             for (const AnalyticsScreenData& visit : visits)
               sent += visit.Type + " ";
             sent += "at " + std::to_string(visits.back().ServerTs) + ";";
             answer = std::move(answered);
           }},
      stored, std::make_shared<TestClock>(), Runner);
  screens.Initialize();
  const auto visit = [&](std::string place) {
    screens.SendEvent(AnalyticsEvent("visited_panels").SetValue(std::move(place)));
  };
  screens.SendEvent(AnalyticsEvent("rate_us_event"));
  visit("Home");
  visit("Shop");
  EXPECT_EQ(sent, "");
  hasToken = true;
  Step(3);
  EXPECT_EQ(std::exchange(sent, {}), "Old Home Shop at 200;")
      << "the timer sends the visits that were held back";
  visit("Arena");
  answer();
  EXPECT_TRUE(stored.Get().empty());
  visit("Tower");
  visit("Home");
  EXPECT_EQ(sent, "");
  visit("Shop");
  EXPECT_EQ(sent, "Tower Home Shop at 200;");
}

}  // namespace
}  // namespace Ostrel::Analytics
