#include "app/contract/main_screen.h"
#include "app/contract/screen_place.h"
#include "app/contract/service_locator.h"
#include "app/contract/tutorial_state.h"
#include "base/number_text.h"
#include "data/root/data_root.h"
#include "data/tables/player/rewards.h"
#include "framework/core/engine/ostrel_image.h"
#include "model/events/arena.h"
#include "model/events/events.h"
#include "model/events/rankings.h"
#include "model/player/current_player.h"
#include "model/player/player_records.h"
#include "model/texts/localization.h"
#include "net/requests/progress_requests.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/label.h"
#include "screens/events/event_layouts.h"
#include "ui/cards/flights/idle_rewards_animation_manager.h"
#include "ui/cards/home/home_popups.h"
#include "ui/cards/rewards/reward_entry.h"
#include "ui/cards/screens.h"
#include "ui/cards/upwards.h"
#include "ui/toolkit/assets/show_file.h"
#include "ui/toolkit/heroes/hero_cards.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

// The rewards for the player's final place in a ranking. The server keeps them until he claims
// them.
class AwaitingRewardsPopup : public PanelOf<AwaitingRewardsPopupConfig> {
 public:
  void Claim() {
    const AwaitingRewardsPopupConfig config = OpenedWith();
    if (!config.Reward || _isWaitingForResponse) return;
    _isWaitingForResponse = true;
    Send<Net::ClaimAwaitingRewardsRequest>(config.Reward->Data().Id(), true)
        .Then([this, config](const FlatBuffersNetworkResponse& answer) {
          PanelOf::Close([config, answer](PanelInstance*) {
            if (config.OnClaimedAction) config.OnClaimedAction(answer);
          });
        })
        .Else([this] { Close(); })
        .Finally([this] { _isWaitingForResponse = false; });
  }
  void Describe(Platform::Fields& fields) override {
    PanelOf::Describe(fields);
    fields(FIELDS(_rewardsGrid));
    fields.Press("Claim", &AwaitingRewardsPopup::Claim);
  }

 protected:
  explicit AwaitingRewardsPopup(Brannick::PanelType type)
      : PanelOf(type, {.IsFullScreen = false}) {}

  void Setup(AwaitingRewardsPopupConfig& config) override {
    if (!config.Reward) return;
    SetupRewards();
    Show(*config.Reward);
  }
  virtual void Show(const Model::PlayerAwaitingReward& reward) = 0;

 private:
  void SetupRewards() {
    const Tables::PlayerAwaitingRewardRef& reward = OpenedWith().Reward->Data();
    std::vector<Model::RewardEntrySlot> rewards;
    for (const uint32_t hero : reward.RewardHeroes())
      rewards.push_back({.HeroTemplateId = static_cast<uint16_t>(hero), .Amount = 1});
    for (const auto& item : reward.RewardItems()) {
      rewards.push_back(
          {.ItemTemplateId = static_cast<uint16_t>(item.ItemId()), .Amount = item.Amount()});
    }
    _rewardsGrid->Setup(RewardItems(rewards));
  }

  Platform::Handle<RewardEntryGridCollection> _rewardsGrid;

  // Set at run time, not by layouts.
  bool _isWaitingForResponse = false;
};

class BattleEventAwaitingRewardsPopup : public AwaitingRewardsPopup {
 public:
  BattleEventAwaitingRewardsPopup()
      : AwaitingRewardsPopup(Brannick::PanelType::BattleEventAwaitingRewardsPopup) {}

  void Describe(Platform::Fields& fields) override {
    AwaitingRewardsPopup::Describe(fields);
    fields(FIELDS(_name, _placeLabel, _headerLoader, _avatar, _place));
  }

 protected:
  void CustomAwake() override {
    AwaitingRewardsPopup::CustomAwake();
    _name->SetRichText(false);
  }
  // The event itself may be gone, so its header is filled from a temporary event that has already
  // ended.
  void Show(const Model::PlayerAwaitingReward& reward) override {
    const auto event = std::make_shared<Model::PlayerEvent>();
    event->HeaderId = reward.Data().HeaderId();
    event->CustomEndTs = 0;
    _headerLoader->LoadBundleAsync(event, [](EventHeader& header) { header.MoveToMiddle(); });
    SetupPlace(reward.Data().Place());
    const auto& player = Services().DataRoot()->CurrentPlayer().Get();
    _name->SetText(std::string(player.Name().value_or("")));
    _avatar->Setup(player.AvatarFile());
  }

 private:
  void SetupPlace(uint16_t place) const {
    _place->SetState(place <= 3 ? place : place <= 10 ? 4 : 5);
    _placeLabel->SetText(Base::ToText(place));
  }

  Platform::Handle<Platform::Label> _name;
  Platform::Handle<Platform::Label> _placeLabel;
  // 0 for unclaimed rewards without a place, 1 to 3 for places with a medal, 4 up to place 10, 5
  // for all others.
  Platform::Handle<MultiSwitch> _place;
  Platform::Handle<EventHeaderBundleLoader> _headerLoader;
  Platform::Handle<PlayerAvatarBehaviour> _avatar;
};

class ArenaAwaitingRewardsPopup : public AwaitingRewardsPopup {
 public:
  ArenaAwaitingRewardsPopup()
      : AwaitingRewardsPopup(Brannick::PanelType::ArenaAwaitingRewardsPopup) {}

  void Describe(Platform::Fields& fields) override {
    AwaitingRewardsPopup::Describe(fields);
    fields(FIELDS(_leagueImage, _infoText, _modifiedLeagueImage, _leagueModificationSwitch));
  }

 protected:
  void Show(const Model::PlayerAwaitingReward& reward) override {
    using enum Model::RewardsRankingSlotData::LeagueModifier;
    Data::DataRoot& data = *Services().DataRoot();
    const auto league = data.PvpLeagueTemplatesCache().GetOrDefault(reward.PvpLeague(), true);
    const uint16_t place = reward.Data().Place();
    ShowFile(*_leagueImage, league->ImageId());
    _infoText->SetText(
        {place, Services().Localization()->Translate(league->TranslatedTitle(), league->Title())});

    const auto range = Model::RewardsRankingSlotData::ForPlace(league, place);
    const auto image = range.ModifiedLeagueImageId();
    // Hides a promotion if the player's score is 0, because he isn't promoted then.
    const bool isShown = image && range.Modifier() != None &&
                         (reward.Data().Score() != 0 || range.Modifier() != Promote);
    _leagueModificationSwitch->SetState(static_cast<int32_t>(isShown ? range.Modifier() : None));
    if (isShown) ShowFile(*_modifiedLeagueImage, *image);
  }

 private:
  Platform::Handle<Ostrel::Vantic::OstrelImage> _leagueImage;
  Platform::Handle<TextSetter> _infoText;
  Platform::Handle<MultiSwitch> _leagueModificationSwitch;
  Platform::Handle<Ostrel::Vantic::OstrelImage> _modifiedLeagueImage;
};

// Shows the rewards from events that have ended, one event after the other.
class EventRewardsPopupOpener : public HomePopupOpener {
 public:
  EventRewardsPopupOpener() : HomePopupOpener(HomePopupPriority::EventRewards) {}

  void OnHomeTabOpened(const State& isOpened) override {
    _isOnHomeTab = isOpened.Data();
    HighlightAwaitingReward();
  }
  bool OpenPopup() override {
    if (!_awaitingReward || _awaitingReward->Data().IsDeleted() || IsTutorialActive(Services())) {
      return false;
    }
    return OpenNow(
        {PanelType::BattleEventAwaitingRewardsPopup,
         AwaitingRewardsPopupConfig{_awaitingReward, [](const FlatBuffersNetworkResponse& answer) {
                                      auto* const flights = FindRewardsAnimationManager();
                                      if (flights && answer.WasTypeUpdated<Tables::Rewards>())
                                        flights->CreateAnimation();
                                    }}});
  }

 protected:
  void CustomAwake() override {
    HomePopupOpener::CustomAwake();
    Services().DataRoot()->AwaitingRewardsCache().DataUpdatedEvent.SubscribeOnceAsWeak(
        {this, &EventRewardsPopupOpener::OnAwaitingRewardsUpdate});
  }

 private:
  void OnAwaitingRewardsUpdate(const Ostrel::Core::EventArgs&) { HighlightAwaitingReward(); }
  bool ShouldHighlightAwaitingReward() const {
    return _isOnHomeTab && !IsTutorialActive(Services()) && !IsFirstVisit();
  }
  void HighlightAwaitingReward() {
    _awaitingReward = nullptr;
    if (!ShouldHighlightAwaitingReward()) return;
    const auto rewards =
        Services().DataRoot()->AwaitingRewardsCache().GetAll(Model::AwaitingRewardsType::Event);
    if (rewards.empty()) return;
    _awaitingReward = rewards.front();
    RequestPopupOpening();
  }
  bool IsFirstVisit() const {
    const auto* const screen = Object().GetInParents<IMainScreen>();
    return screen && screen->SetupConfig() &&
           screen->SetupConfig()->Find<MainScreenFirstVisitConfig>();
  }

  // Set at run time, not by layouts.
  bool _isOnHomeTab = false;
  std::shared_ptr<Model::PlayerAwaitingReward> _awaitingReward;
};

const Platform::Registered<BattleEventAwaitingRewardsPopup, ArenaAwaitingRewardsPopup,
                           EventRewardsPopupOpener>
    registered;
const PlacedOn<EventRewardsPopupOpener> placed("HomePopups");

}  // namespace
}  // namespace Brannick::Ui
