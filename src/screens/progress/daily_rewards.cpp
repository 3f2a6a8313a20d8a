#include <algorithm>
#include <array>
#include <string>
#include <vector>

#include "app/contract/panel_behaviour.h"
#include "app/contract/screen_place.h"
#include "app/contract/service_locator.h"
#include "app/contract/tutorial_state.h"
#include "base/format.h"
#include "data/root/data_root.h"
#include "data/root/local_data_manager.h"
#include "data/tables/player/player.h"
#include "data/tables/player/rewards.h"
#include "data/tables/static/missions.h"
#include "framework/core/engine/ostrel_image.h"
#include "framework/services/device/notification_manager.h"
#include "model/actions/player_actions.h"
#include "model/events/milestones.h"
#include "model/heroes/hero_template.h"
#include "model/items/item_template.h"
#include "model/items/items_inventory.h"
#include "model/player/current_player.h"
#include "model/player/daily_bonuses.h"
#include "model/records/rewards_popup_config.h"
#include "net/requests/progress_requests.h"
#include "platform/animation/animator.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/label.h"
#include "platform/ui/rect_transform.h"
#include "screens/progress/quest_lists.h"
#include "services/log/glog.h"
#include "ui/cards/flights/idle_rewards_animation_manager.h"
#include "ui/cards/home/home_popups.h"
#include "ui/cards/rewards/reward_cards.h"
#include "ui/cards/rewards/reward_entry.h"
#include "ui/cards/upwards.h"
#include "ui/toolkit/bars/progress_bar.h"
#include "ui/toolkit/heroes/hero_skeleton_graphic_loader.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

// One of the seven days in the popup, with its rewards.
struct DailyRewardSlot {
  enum class SlotState : int32_t { Claimed, ToClaimToday, Future };
  friend constexpr auto EnumNames(SlotState) {
    using enum SlotState;
    return std::to_array<Base::EnumEntry>(
        {{Claimed, "Claimed"}, {ToClaimToday, "ToClaimToday"}, {Future, "Future"}});
  }
  std::shared_ptr<Model::DailyBonus> Bonus;
  SlotState State = SlotState::Future;
  int32_t DayNo = 0;
};

class DailyRewardDisplay : public SceneObject {
 public:
  using State = DailyRewardSlot::SlotState;

  void Setup(const DailyRewardSlot& slot, Base::Callback<void()> onShortTap) {
    _onShortTap = std::move(onShortTap);
    _dayTextSetter->SetText({slot.DayNo});
    _state->SetState(slot.State);
    std::vector<Model::RewardEntrySlot> rewards;
    for (const auto& item : slot.Bonus->Data().RewardItems())
      rewards.push_back(Model::RewardEntrySlot::From(item));
    for (const uint16_t hero : slot.Bonus->Data().RewardHeroes()) {
      if (hero != 0) rewards.push_back({.HeroTemplateId = hero, .Amount = 1});
    }
    ShowAllOnCards(rewards, _rewards);
  }
  // Shows the day as claimed. Calls `onEnded` after the animation, or at once if there is none.
  void OnClaim(Base::Callback<void()> onEnded) const {
    _state->SetState(State::Claimed);
    if (!_animator || !_animator->IsActiveAndEnabled()) return onEnded();
    _animator->SetTrigger("Collect", std::move(onEnded));
  }
  void OnShortTap() {
    if (_onShortTap) _onShortTap();
  }
  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields(FIELDS(_dayTextSetter, _rewards, _state));
    fields.Optional(FIELDS(_animator));
    fields.Press("OnShortTap", &DailyRewardDisplay::OnShortTap);
  }

 private:
  Platform::Handle<TextSetter> _dayTextSetter;
  std::vector<Platform::Handle<RewardEntryBehaviour>> _rewards;
  Platform::Handle<MultiSwitch> _state;
  Platform::Handle<Platform::Animator> _animator;

  // Set at run time, not by layouts.
  Base::Callback<void()> _onShortTap;
};

// Shows seven days with their rewards. The player can claim one day's rewards each day. Every day
// also gives points, which lead to further rewards.
class DailyRewardsPopup : public PanelBehaviour {
 public:
  DailyRewardsPopup()
      : PanelBehaviour(Brannick::PanelType::DailyRewardsPopup, {.IsFullScreen = false}) {}

  // Claims today's reward. A tap on any of the days calls it.
  void Claim() {
    if (_isClaiming) return;
    if (Player().DailyBonusClaimedToday()) return Close();
    _isClaiming = true;
    auto* const flights = FindRewardsAnimationManager();
    if (flights) flights->HoldCounters();
    Send<Net::ClaimDailyBonus>()
        .Then([this, flights = Platform::Handle(flights)](const auto& answer) {
          if (auto* const notifications = Services().NotificationManager()) {
            notifications->Reschedule("daily_reward_claim");
          }
          if (flights) {
            const auto from = _today ? _today->Transform().Position() : Platform::Vector3();
            flights->CreateAnimation(IdleRewardsAnimationManager::GetRewards(answer), from, 1,
                                     [flights] {
                                       if (flights) flights->ReleaseCounters();
                                     });
          }
          if (!_today) return FillProgressBar();
          _today->OnClaim({this, &DailyRewardsPopup::FillProgressBar});
        })
        .Else([this, flights = Platform::Handle(flights)] {
          if (flights) flights->ReleaseCounters();
          _isClaiming = false;
          Setup();
        });
  }

  void Describe(Platform::Fields& fields) override {
    PanelBehaviour::Describe(fields);
    fields(FIELDS(_rewards, _heroSkeleton, _heroFullBodyAvatar, _featuredHero, _featuredHeroText,
                  _milestones, _points, _progress, _progressBarFillDuration));
  }

 protected:
  void Setup() override {
    _isClaiming = false;
    ShowPoints();
    std::vector<DailyRewardSlot> week;
    if (!ReadWeek(week)) return Close();
    _today = nullptr;
    uint16_t hero = 0;
    for (size_t i = 0; i < _rewards.size(); ++i) {
      _rewards[i]->Object().SetActive(i < week.size());
      if (i >= week.size()) continue;
      _rewards[i]->Setup(week[i], [this] { Claim(); });
      if (week[i].State == DailyRewardSlot::SlotState::ToClaimToday) _today = _rewards[i];
      for (const uint16_t each : week[i].Bonus->Data().RewardHeroes())
        if (each != 0) hero = each;
    }
    _featuredHero->SetActive(hero != 0);
    if (hero == 0) return;
    _heroSkeleton->LoadHero(hero, _heroFullBodyAvatar.Get());
    _featuredHeroText->SetText(
        Services().DataRoot()->HeroesTemplates().GetOrDefault(hero, true)->Name());
  }

 private:
  static const Tables::Player& Player() { return Services().DataRoot()->CurrentPlayer().Get(); }

  // Fills `week` with the seven days to show now. After the last daily bonus, the first one follows
  // again.
  bool ReadWeek(std::vector<DailyRewardSlot>& week) const {
    constexpr size_t DAILY_BONUSES_LENGTH = 7;
    const auto& bonuses = Services().DataRoot()->DailyBonusesCache().Data();
    const size_t count = bonuses.size();
    size_t last = Player().LastClaimedDailyBonus();
    if (count == 0) {
      GLog::Error("No daily bonuses defined, closing panel!", this);
      return false;
    }
    if (last > count) {
      GLog::Error(Base::Format("Wrong lastBonusNo: {0}, but only {1} present", last, count), this);
      return false;
    }
    if (last == count) last = 0;
    const size_t start = last / DAILY_BONUSES_LENGTH * DAILY_BONUSES_LENGTH;
    if (start + DAILY_BONUSES_LENGTH > count) {
      GLog::Error(Base::Format("Wrong daily bonus settings, requesting at index: {0}, but only {1} "
                               "present",
                               start, count),
                  this);
      return false;
    }
    size_t index = 0;
    for (const auto& [number, bonus] : bonuses) {
      const size_t position = index++;
      if (position < start || position >= start + DAILY_BONUSES_LENGTH) continue;
      const auto no = static_cast<size_t>(bonus->Data().BonusNo());
      const bool isToday = no == last + 1 && !Player().DailyBonusClaimedToday();
      week.push_back({bonus,
                      no <= last ? DailyRewardSlot::SlotState::Claimed
                      : isToday  ? DailyRewardSlot::SlotState::ToClaimToday
                                 : DailyRewardSlot::SlotState::Future,
                      static_cast<int32_t>(position % DAILY_BONUSES_LENGTH) + 1});
    }
    return true;
  }

  static uint32_t Points() {
    const auto points = Services().DataRoot()->CurrentPlayerItemsInventory().FindOfType(
        Tables::ItemType::DailyBonusPoints);
    return points ? points->Data().Amount() : 0;
  }
  static float Progress() {
    auto& milestones = Services().DataRoot()->QuestMilestones();
    const auto last = milestones.GetLastMilestone(Tables::MilestoneType::DailyBonus);
    return ProgressFraction(Points(), last ? last->Data().RequiredPoints() : 0);
  }
  void ShowPoints() const {
    _points->SetText(std::to_string(Points()));
    _progress->SetupValue(Progress(), {.IsAnimated = false});
    ShowMilestones();
  }
  void ShowMilestones() const {
    _milestones->Setup(
        Services().DataRoot()->QuestMilestones().GetMilestones(Tables::MilestoneType::DailyBonus),
        Points());
  }

  // Also claims the milestone that the new points reach.
  void FillProgressBar() {
    _points->SetText(std::to_string(Points()));
    _progress->SetupValue(Progress(), {.OnEnd = {this, [this] { ClaimMilestone(); }},
                                       .Duration = _progressBarFillDuration});
  }
  void ClaimMilestone() {
    ShowMilestones();
    const auto& milestones = _milestones->Milestones();
    const auto reached = std::ranges::find_if(
        milestones, [](const auto& each) { return each->IsReached() && !each->IsCollected(); });
    if (reached == milestones.end()) return Close();
    Claim(**reached);
  }
  void Claim(const Model::QuestMilestone& milestone) {
    Send<Net::CollectMilestonesRequest>(
        Net::CollectMilestonesRequest::Types{milestone.Data().Type()},
        Net::CollectMilestonesRequest::Numbers{milestone.Data().No()})
        .Then([this](const auto& answer) {
          if (!answer.template WasTypeUpdated<Tables::Rewards>()) return Close();
          Model::RewardsPopupConfig popup;
          popup.OnRewardsClaimed = {this, [this] { Close(); }};
          Model::ShowRewards(Services(), answer, std::move(popup));
        })
        .Else([this] { Close(); });
  }

  std::vector<Platform::Handle<DailyRewardDisplay>> _rewards;
  Platform::Handle<HeroSkeletonGraphicLoader> _heroSkeleton;
  Platform::Handle<Ostrel::Vantic::OstrelImage> _heroFullBodyAvatar;
  Platform::Handle<Platform::GameObject> _featuredHero;
  Platform::Handle<Platform::Label> _featuredHeroText;
  Platform::Handle<QuestMilestonesBehaviour> _milestones;
  Platform::Handle<Platform::Label> _points;
  Platform::Handle<DynamicProgressBar> _progress;
  float _progressBarFillDuration = 1;

  // Set at run time, not by layouts.
  bool _isClaiming = false;
  Platform::Handle<DailyRewardDisplay> _today;
};

// Offers the day's reward when the player comes to the home tab. If he doesn't claim it, it is
// offered again on a later visit, once the player's data has changed.
class DailyRewardPopupOpener : public HomePopupOpener {
 public:
  DailyRewardPopupOpener() : HomePopupOpener(HomePopupPriority::DailyRewards) {}

  void OnHomeTabOpened(const State& isOpened) override {
    if (!isOpened.Data() || IsClaimed() || IsTutorialActive(Services()) ||
        Services().DataRoot()->DailyBonusesCache().Data().size() == 0) {
      return;
    }
    if (!std::exchange(_opened, true)) RequestPopupOpening();
  }
  bool OpenPopup() override {
    return !IsTutorialActive(Services()) && OpenNow(PanelType::DailyRewardsPopup);
  }

 protected:
  void CustomAwake() override {
    HomePopupOpener::CustomAwake();
    Services().DataRoot()->CurrentPlayer().CurrentPlayerStateChangedEvent.SubscribeOnceAsWeak(
        {this, [this](const auto&) { _opened &= IsClaimed(); }});
  }

 private:
  static bool IsClaimed() {
    return Services().DataRoot()->CurrentPlayer().Get().DailyBonusClaimedToday();
  }

  bool _opened = false;
};

struct CyclicRewardsPopupConfig {
  static constexpr auto Screen = PanelType::CyclicRewardsPopup;
  std::vector<Model::RewardEntrySlot> Rewards;
};

// Shows rewards that the player was given while he was away. He already owns them.
class CyclicRewardsPopup : public PanelOf<CyclicRewardsPopupConfig> {
 public:
  CyclicRewardsPopup() : PanelOf({.IsFullScreen = false}) {}

  void Claim() {
    if (auto* const flights = FindRewardsAnimationManager()) {
      flights->CreateAnimation(OpenedWith().Rewards, _grid->Transform().Position(), 1);
    }
    Close();
  }
  void Describe(Platform::Fields& fields) override {
    PanelOf::Describe(fields);
    fields(FIELDS(_grid));
    fields.Press("Claim", &CyclicRewardsPopup::Claim);
  }

 protected:
  void Setup(CyclicRewardsPopupConfig& config) override {
    _grid->Setup(RewardItems(config.Rewards));
  }

 private:
  Platform::Handle<RewardEntryGridCollection> _grid;
};

// Opens CyclicRewardsPopup at most once in each run of the game, with the rewards that had arrived
// when the main screen was created. Later rewards are shown by the code that requested them.
class CyclicRewardsPopupOpener : public HomePopupOpener {
 public:
  CyclicRewardsPopupOpener() : HomePopupOpener(HomePopupPriority::CyclicRewards) {}

  void OnHomeTabOpened(const State&) override {
    bool& hadChance = Services().LocalData()->CyclicRewardsHadChance;
    if (std::exchange(hadChance, true) || IsTutorialActive(Services())) return;
    if (!_rewards.empty()) RequestPopupOpening();
  }
  bool OpenPopup() override {
    return !IsTutorialActive(Services()) && OpenNow(CyclicRewardsPopupConfig{.Rewards = _rewards});
  }

 protected:
  void CustomAwake() override {
    HomePopupOpener::CustomAwake();
    for (const auto& reward : IdleRewardsAnimationManager::GetRewards())
      if (reward.Amount != 0) _rewards.push_back(reward);
  }

 private:
  std::vector<Model::RewardEntrySlot> _rewards;
};

const Platform::Registered<DailyRewardDisplay, DailyRewardsPopup, DailyRewardPopupOpener,
                           CyclicRewardsPopup, CyclicRewardsPopupOpener>
    registered;
const PlacedOn<DailyRewardPopupOpener> placedDaily("HomePopups");
const PlacedOn<CyclicRewardsPopupOpener> placedCyclic("HomePopups");

}  // namespace
}  // namespace Brannick::Ui
