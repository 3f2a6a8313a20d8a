#include "app/contract/main_screen.h"
#include "app/contract/panels_manager.h"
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
#include "model/items/item_template.h"
#include "model/player/current_player.h"
#include "model/player/player_records.h"
#include "model/records/rewards_popup_config.h"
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

using AwaitingReward = std::shared_ptr<Model::PlayerAwaitingReward>;
using Rewards = std::vector<Model::RewardEntrySlot>;

// What the player has left in events and elsewhere comes in one piece. Each place in a ranking has
// a popup of its own.
std::vector<AwaitingReward> TakenWith(const AwaitingReward& reward) {
  using enum Model::AwaitingRewardsType;
  std::vector<AwaitingReward> rewards{reward};
  if (reward->Type() != Event || reward->Data().Place() != 0) return rewards;
  auto& all = SceneObject::Services().DataRoot()->AwaitingRewardsCache();
  for (const AwaitingReward& other : all.GetAll(Event)) {
    if (other != reward && other->Data().Place() == 0) rewards.push_back(other);
  }
  return rewards;
}

Rewards EntriesOf(const std::vector<AwaitingReward>& rewards) {
  Rewards entries;
  for (const AwaitingReward& reward : rewards) {
    for (const uint32_t hero : reward->Data().RewardHeroes())
      entries.push_back({.HeroTemplateId = static_cast<uint16_t>(hero), .Amount = 1});
  }
  for (const AwaitingReward& reward : rewards) {
    for (const auto& item : reward->Data().RewardItems()) {
      Model::RewardEntrySlot{.ItemTemplateId = static_cast<uint16_t>(item.ItemId()),
                             .Amount = item.Amount()}
          .AddTo(entries);
    }
  }
  return entries;
}

bool IsChest(const Model::RewardEntrySlot& reward) {
  const auto item =
      SceneObject::Services().DataRoot()->ItemsTemplates().Find(reward.ItemTemplateId);
  return item && item->Data().AutoOpenLoot() != 0;
}

void Fly(const Rewards& rewards) {
  auto* const flights = FindRewardsAnimationManager();
  if (!flights) return;
  flights->CreateAnimation(rewards, {}, 1,
                           {flights, &IdleRewardsAnimationManager::ReleaseCounters});
}

// What was paid beyond what the player has seen already.
Rewards Surplus(const Rewards& promised, Rewards paid) {
  for (const Model::RewardEntrySlot& seen : promised) {
    const auto same = std::ranges::find_if(paid, [&](const Model::RewardEntrySlot& each) {
      return each.Amount != 0 && each.ItemTemplateId == seen.ItemTemplateId &&
             each.HeroTemplateId == seen.HeroTemplateId;
    });
    if (same != paid.end()) same->Amount -= std::min(same->Amount, seen.Amount);
  }
  std::erase_if(paid, [](const Model::RewardEntrySlot& each) { return each.Amount == 0; });
  return paid;
}

// The player has seen chests. They open by themselves, so he is shown what was in them.
void Present(const Rewards& promised, const Rewards& paid) {
  if (std::ranges::none_of(promised, IsChest)) return Fly(promised);
  Model::RewardsPopupConfig popup;
  popup.Rewards = Surplus(promised, paid);
  popup.UseServerRewards = false;
  popup.OnRewardsClaimed = [paid] { Fly(paid); };
  SceneObject::Services().PanelsManager()->Open(std::move(popup));
}

// What the player's place in the end has won. The server keeps it until he takes it.
class AwaitingRewardsPopup : public PanelOf<AwaitingRewardsPopupConfig> {
 public:
  void Claim() {
    if (!OpenedWith().Reward || std::exchange(_isClaiming, true)) return;
    ClaimNext(TakenWith(OpenedWith().Reward));
  }
  void Describe(Platform::Fields& fields) override {
    PanelOf::Describe(fields);
    fields(FIELDS(_rewardsGrid));
    fields.Press("Claim", &AwaitingRewardsPopup::Claim);
  }

 protected:
  explicit AwaitingRewardsPopup(Brannick::PanelType type)
      : PanelOf(type, {.IsFullScreen = false}) {}

  void CustomAwake() override {
    PanelOf::CustomAwake();
    Services().DataRoot()->AwaitingRewardsCache().DataUpdatedEvent.SubscribeOnceAsWeak(
        {this, [this](const Ostrel::Core::EventArgs&) { OnRewardsUpdated(); }});
  }
  void Setup(AwaitingRewardsPopupConfig& config) override {
    if (config.Reward) ShowRewards();
  }
  virtual void Show(const Model::PlayerAwaitingReward& reward) = 0;

 private:
  // What the player leaves on another day comes to what waits already.
  void OnRewardsUpdated() {
    if (OpenedWith().Reward && !_isClaiming) ShowRewards();
  }
  void ShowRewards() {
    _rewardsGrid->Setup(RewardItems(EntriesOf(TakenWith(OpenedWith().Reward))));
    Show(*OpenedWith().Reward);
  }
  // One by one, for the counters are held for one answer each time.
  void ClaimNext(std::vector<AwaitingReward> rewards) {
    if (rewards.empty()) return OnClaimed();
    const uint64_t id = rewards.front()->Data().Id();
    rewards.erase(rewards.begin());
    if (auto* const flights = FindRewardsAnimationManager()) flights->HoldCounters();
    Send<Net::ClaimAwaitingRewardsRequest>(id, true)
        .Then([this](const FlatBuffersNetworkResponse& answer) {
          if (!_paid) _paid.emplace();
          if (!answer.WasTypeUpdated<Tables::Rewards>()) return;
          for (const auto& reward : IdleRewardsAnimationManager::GetRewards())
            reward.AddTo(*_paid);
        })
        .Finally([this, rewards] { ClaimNext(rewards); });
  }
  void OnClaimed() {
    _isClaiming = false;
    if (const auto paid = std::exchange(_paid, {})) {
      return PanelOf::Close([config = OpenedWith(), paid](PanelInstance*) {
        if (config.OnClaimedAction) config.OnClaimedAction(*paid);
      });
    }
    if (auto* const flights = FindRewardsAnimationManager()) flights->ReleaseCounters();
  }

  Platform::Handle<RewardEntryGridCollection> _rewardsGrid;

  // At run time.
  bool _isClaiming = false;
  std::optional<Rewards> _paid;
};

class BattleEventAwaitingRewardsPopup : public AwaitingRewardsPopup {
 public:
  BattleEventAwaitingRewardsPopup()
      : AwaitingRewardsPopup(Brannick::PanelType::BattleEventAwaitingRewardsPopup) {}

  void Describe(Platform::Fields& fields) override {
    AwaitingRewardsPopup::Describe(fields);
    fields(FIELDS(_name, _placeLabel, _headerLoader, _commonHeader, _avatar));
    fields.SwitchOf(kPlaces, FIELDS(_place));
    fields.SwitchOf(2, FIELDS(_title));
  }

 protected:
  void CustomAwake() override {
    AwaitingRewardsPopup::CustomAwake();
    _name->SetRichText(false);
  }
  // The event itself may be gone, so its header gets one of its own that is over.
  void Show(const Model::PlayerAwaitingReward& reward) override {
    const uint64_t headerId = reward.Data().HeaderId();
    const bool hasOneSource = std::ranges::all_of(
        TakenWith(OpenedWith().Reward),
        [=](const AwaitingReward& each) { return each->Data().HeaderId() == headerId; });
    _commonHeader->SetActive(!hasOneSource);
    if (hasOneSource) {
      const auto event = std::make_shared<Model::PlayerEvent>();
      event->HeaderId = headerId;
      event->CustomEndTs = 0;
      _headerLoader->LoadBundleAsync(event, [](EventHeader& header) { header.MoveToMiddle(); });
    } else {
      _headerLoader->Object().SetActive(false);
    }
    SetupPlace(reward.Data().Place());
    const auto& player = Services().DataRoot()->CurrentPlayer().Get();
    _name->SetText(std::string(player.Name().value_or("")));
    _avatar->Setup(player.AvatarFile());
  }

 private:
  static constexpr int32_t kPlaces = 6;  // none, three with medals, up to the tenth, the others

  // Without a place it is what the player has left in the event.
  void SetupPlace(uint16_t place) const {
    _title->SetState(place != 0);
    _place->SetState(place <= 3 ? place : place <= 10 ? 4 : 5);
    _placeLabel->SetText(place != 0 ? Base::ToText(place) : "");
  }

  Platform::Handle<Platform::Label> _name;
  Platform::Handle<Platform::Label> _placeLabel;
  Platform::Handle<MultiSwitch> _place;
  Platform::Handle<MultiSwitch> _title;
  Platform::Handle<EventHeaderBundleLoader> _headerLoader;
  Platform::Handle<Platform::GameObject> _commonHeader;  // of what comes from several places
  Platform::Handle<PlayerAvatarBehaviour> _avatar;
};

class ArenaAwaitingRewardsPopup : public AwaitingRewardsPopup {
 public:
  ArenaAwaitingRewardsPopup()
      : AwaitingRewardsPopup(Brannick::PanelType::ArenaAwaitingRewardsPopup) {}

  void Describe(Platform::Fields& fields) override {
    AwaitingRewardsPopup::Describe(fields);
    fields(FIELDS(_leagueImage, _infoText, _modifiedLeagueImage));
    fields.SwitchOf(3, FIELDS(_leagueModificationSwitch));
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

    // Whoever hasn't fought isn't promoted.
    const auto range = Model::RewardsRankingSlotData::ForPlace(league, place);
    const auto image = range.ModifiedLeagueImageId();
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

// Gives the player what he has won in events that are over, one after the other, and all together
// that he has left there and elsewhere.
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
    const auto present = [promised = EntriesOf(TakenWith(_awaitingReward))](const auto& paid) {
      Present(promised, paid);
    };
    return OpenNow({PanelType::BattleEventAwaitingRewardsPopup,
                    AwaitingRewardsPopupConfig{_awaitingReward, present}});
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
    const auto* const screen = Object().GetAbove<IMainScreen>();
    return screen && screen->SetupConfig() &&
           screen->SetupConfig()->Find<MainScreenFirstVisitConfig>();
  }

  // At run time.
  bool _isOnHomeTab = false;
  AwaitingReward _awaitingReward;
};

const Platform::Registered<BattleEventAwaitingRewardsPopup, ArenaAwaitingRewardsPopup,
                           EventRewardsPopupOpener>
    registered;
const PlacedOn<EventRewardsPopupOpener> placed("HomePopups");

}  // namespace
}  // namespace Brannick::Ui
