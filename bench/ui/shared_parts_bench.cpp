#include "bench/goals.h"
#include "data/tables/player/inventory.h"
#include "data/tables/static/heroes.h"
#include "data/tables/static/texts.h"
#include "model/player/seen_badges.h"
#include "platform/content/content.h"
#include "platform/scene/game_object.h"
#include "services/log/glog.h"
#include "tests/support/app_contract/test_game_master.h"
#include "tests/support/model/model_services.h"
#include "ui/toolkit/badges/badge_actions.h"
#include "ui/toolkit/badges/collect_badge.h"
#include "ui/toolkit/labels/text_setter.h"

namespace Brannick::Ui {
namespace {

struct Screen : ModelServices {
  Screen() {
    GLog::SetLogger(nullptr);
    TestGameMaster::Use(Services);
  }
  template <class T>
  std::vector<T*> Make(int count, const std::string& layout) {
    const auto made = Platform::Template::Read(layout, "bench");
    std::vector<T*> parts;
    for (int i = 0; i < count; ++i)
      parts.push_back(made->Instantiate().Get<T>());
    return parts;
  }
};

void ChangeLanguageOf1000Texts(benchmark::State& state) {
  Screen screen;
  screen.Receive<Tables::StaticClientStrings>(
      "{Collection: [{Key: \"T_COINS\", Id: 1, Value: \"{0} coins\", ValueDE: \"{0} Taler\"}]}");
  for (TextSetter* const text : screen.Make<TextSetter>(
           1000, "object \"Text\" { Label {} TextSetter { _translationTag: \"T_COINS\" } }")) {
    text->SetText({5});
  }
  using enum Model::DeviceLanguage;
  for (auto _ : state) {
    screen.Languages.SetLanguage(screen.Languages.Language() == German ? English : German);
  }
}
BENCHMARK(ChangeLanguageOf1000Texts)->Unit(benchmark::kMicrosecond);
const Bench::TimeGoal languageGoal("ChangeLanguageOf1000Texts", 500'000);

// Refreshes the badges after an answer from the server that changes one of 500 heroes.
void Refresh30Badges(benchmark::State& state) {
  Screen screen;
  Model::SeenBadges seen(screen.Services);
  screen.Services.SetSeenBadges(&seen);
  BadgeActions actions(screen.Services);
  screen.Store<Tables::StaticHeroes>("{Collection: [{Id: 1, StarsMin: 3, StarsMax: 6}]}");
  for (int id = 1; id <= 500; ++id) {
    screen.Store<Tables::PlayerHeroRef>("{Id: " + std::to_string(id) + ", HeroTpl: 1, Stars: 3}");
  }
  screen.Notify();
  for (CollectBadge* const badge :
       screen.Make<CollectBadge>(30, "object \"Badge\" { CollectBadge {} }")) {
    badge->Setup(CollectBadge::Config{
        .Events = actions.AutoAscendEvents() + actions.QuestsEvents() + actions.MissionsEvents(),
        .DoneDelegate = {&actions, &BadgeActions::MissionDoneDelegate},
        .ExclamationDelegate = {&actions, &BadgeActions::IsAnyAutoAscendAvailable}});
  }
  for (auto _ : state) {
    state.PauseTiming();
    screen.Receive<Tables::PlayerHeroRef>("{Id: 7, HeroTpl: 1, Stars: 3}");
    actions.IsAnyAutoAscendAvailable();  // fills the model's cache before the measurement
    state.ResumeTiming();
    screen.Runtime.Step(0);
  }
}
BENCHMARK(Refresh30Badges)->Unit(benchmark::kMicrosecond);
const Bench::TimeGoal badgeGoal("Refresh30Badges", 200'000);

}  // namespace
}  // namespace Brannick::Ui
