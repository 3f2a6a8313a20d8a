/*
 * Shows what the idle chest holds, keeps it current while the popup is open and claims it. Setup
 * fills the panel from the tables and starts a routine that requests a preview whenever one is
 * due, after which the rewards are drawn again. A claim raises _isClaiming, which blocks further
 * claims and redraws. Success launches the flights and closes the popup, while a refusal releases
 * the counters and starts the routine again. The tooltip reads the same tables, but for the level
 * after the one that Setup stored.
 */
#include <algorithm>
#include <cstdint>
#include <memory>
#include <vector>

#include "app/contract/overlay.h"
#include "app/contract/panel_behaviour.h"
#include "app/contract/panel_instance.h"
#include "app/contract/panel_type.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/root/projected_server_time.h"
#include "framework/core/engine/ostrel_image.h"
#include "model/actions/offer_actions.h"
#include "model/items/currencies.h"
#include "model/levels/level_tiers.h"
#include "model/levels/levels.h"
#include "model/player/current_player_services.h"
#include "model/texts/string_formatter.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/frame/routine.h"
#include "platform/scene/game_object.h"
#include "platform/ui/label.h"
#include "screens/home/idle_income.h"
#include "ui/cards/flights/idle_rewards_animation_manager.h"
#include "ui/cards/rewards/new_hero_rewards.h"
#include "ui/cards/rewards/reward_entry.h"
#include "ui/cards/upwards.h"
#include "ui/toolkit/assets/show_file.h"
#include "ui/toolkit/banners/quest_progress_notification_manager.h"
#include "ui/toolkit/currencies/currency_bar.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

// Which currencies are shown, and in which order.
using CurrencyOrder = std::vector<Model::CurrencyType>;

// A tier: a part of the campaign with its own income.
class IdleRewardsTier : public SceneObject {
 public:
  // If `tier` is null, nothing is shown.
  void Setup(const std::shared_ptr<Model::LevelTier>& tier) const;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<MultiSwitch> _switch;
  Platform::Handle<Ostrel::Vantic::OstrelImage> _icon;
  Platform::Handle<TextSetter> _name;
  Platform::Handle<TextSetter> _level;
  Platform::Handle<Platform::Label> _description;
};

// Shows the income at the next level, and the current, the next and the last tier.
class IdleRewardsTooltip : public SceneObject, public IOverlay {
 public:
  // Opens the tooltip; `level` is only the number to display, because the income itself comes from
  // the table's values for the next level.
  void Show(int32_t level);
  void Close() { SetVisible(false); }
  // Returns whether the tooltip was open, so a call on a closed one changes nothing and gives
  // false.
  bool CloseOverlay() override;
  void Describe(Platform::Fields& fields) override;

 private:
  void SetVisible(bool isVisible);

  std::vector<Platform::Handle<ResourceIncomeBar>> _resources;
  // Matched with _resources by position: the first currency belongs to the first bar.
  CurrencyOrder _currencyOrder;
  Platform::Handle<TextSetter> _heroChanceText;
  Platform::Handle<TextSetter> _nextLevel;
  Platform::Handle<MultiSwitch> _switch;
  Platform::Handle<IdleRewardsTier> _currentTier;
  Platform::Handle<IdleRewardsTier> _nextTier;
  Platform::Handle<IdleRewardsTier> _lastTier;

  // Set at run time, not by layouts.
  bool _isVisible = false;
};

// The popup with the contents of the idle chest. The player closes it by claiming them. Once the
// server has answered, the rewards fly to their counters.
class IdleRewardsPopup : public PanelBehaviour {
 public:
  IdleRewardsPopup() : PanelBehaviour(PanelType::IdleRewardsPopup, {.IsFullScreen = false}) {}

  void OnClaimButtonPressed();
  void OnClickHint();
  void OnSystemBackButtonPressed() override;
  const CurrencyOrder& GetCurrencyOrder() const { return _currencyOrder; }

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomOnDisable() override;
  void Setup() override;

 private:
  void UpdateRewards();
  Platform::Routine Refresh();
  void OnClaimed(const FlatBuffersNetworkResponse& answer);
  void OnRefused();

  Platform::Handle<RewardEntryGridCollection> _grid;
  // These bars show the hourly income, while _grid shows what has already collected in the chest.
  std::vector<Platform::Handle<ResourceIncomeBar>> _resources;
  CurrencyOrder _currencyOrder;
  Platform::Handle<TextSetter> _heroChanceText;
  Platform::Handle<TextSetter> _campaignLevel;
  Platform::Handle<TextSetter> _tier;
  Platform::Handle<Platform::Label> _timer;
  Platform::Handle<Platform::GameObject> _emptyChestInfo;
  Platform::Handle<TextSetter> _nextTierInfo;
  Platform::Handle<IdleRewardsTooltip> _tooltip;
  Platform::Handle<Platform::Transform> _claimAnimationSpawnPoint;

  // Set at run time, not by layouts.
  bool _isClaiming = false;
  bool _wasRefused = false;  // if true, the player may leave without claiming
  // Set by UpdateRewards. While it is true, the claim button closes the popup without a request.
  bool _isEmpty = true;
  double _timePassed = 0;  // in seconds, from the last claim to the opening
  int32_t _currentLevel = 0;
  // The running Refresh routine. It is stopped before a new one starts, so that two never send
  // requests side by side.
  Platform::RoutineHandle _refresh;
};

const Platform::Registered<IdleRewardsTier, IdleRewardsTooltip, IdleRewardsPopup> registered;

constexpr double kSecondsBetweenRefreshes = 10;

const Tables::IdleRewards& Idle() {
  return SceneObject::Services().DataRoot()->IdleRewards();
}

// Fills a bar for each currency.
void ShowIncome(const std::vector<Platform::Handle<ResourceIncomeBar>>& bars,
                const CurrencyOrder& currencies, bool isNextLevel) {
  // The pointers from Find below point into this map, so it has to outlive the loop.
  const auto income = IncomeOf(Idle(), isNextLevel);
  for (size_t i = 0; i < bars.size(); ++i) {
    const int32_t* perHour = nullptr;
    // Bars beyond the end of the currency list are hidden, and currencies beyond the last bar are
    // not shown.
    if (i < currencies.size()) {
      const auto& currency = SceneObject::Services().Currencies()->GetCurrency(currencies[i]);
      perHour = income.Find(currency.ItemTemplateId());
    }
    // The test is for an entry, not for an amount: a currency with a rate of 0 keeps its bar, and
    // one that is missing from the table loses it.
    bars[i]->Object().SetActive(perHour != nullptr);
    if (perHour) bars[i]->Setup(currencies[i], *perHour);
  }
}

// Lets the main screen show the new heroes one after the other, because this popup is closed by
// then.
void PresentNewHeroes(const std::vector<Model::RewardEntrySlot>& rewards) {
  // Each step of this lookup may find nothing, for example when the main screen is not visible.
  // The heroes are then not presented here.
  const auto main =
      SceneObject::Services().PanelsManager()->GetVisiblePanelByType(PanelType::MainScreen);
  auto* const screen = main ? main->PanelBehaviour() : nullptr;
  auto* const heroes =
      screen ? screen->Object().GetInChildren<NewHeroRewardsPopupOpener>(true) : nullptr;
  if (heroes) heroes->PresentAll(rewards);
}

}  // namespace

void IdleRewardsTier::Setup(const std::shared_ptr<Model::LevelTier>& tier) const {
  // The switch comes first because it is the only thing that a null tier changes. The labels and
  // the icon keep their previous values behind it.
  _switch->SetState(tier != nullptr);
  if (!tier) return;
  _name->SetText({tier->Data().No()});
  _level->SetText(tier->GetFormattedLevel());
  _description->SetText(tier->Description());
  ShowFile(*_icon, tier->Data().Icon());
}

void IdleRewardsTier::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_switch, _icon, _name, _level, _description));
}

void IdleRewardsTooltip::Show(int32_t level) {
  SetVisible(true);
  _nextLevel->SetText({level});
  ShowIncome(_resources, _currencyOrder, true);
  _heroChanceText->SetText({HeroChance(Idle().MinutesPerHero2()), kIdleHours});
  Model::LevelTiersCache& tiers = Services().DataRoot()->LevelTiersCache();
  const auto current = tiers.GetCurrentTier();
  const auto next = tiers.GetNextTier();
  const auto last = tiers.GetLastTier();
  // Compares tiers by id. Two null tiers count as the same, and a null tier differs from a real
  // one.
  const auto isSame = [](const auto& a, const auto& b) {
    return (!a && !b) || (a && b && a->Data().Id() == b->Data().Id());
  };
  _currentTier->Setup(current);
  // Each tier appears once. If the player is in tier 2 of 3, the next and the last tier are both
  // 3, so only the last is shown. In tier 3, the last equals the current one and is hidden too.
  _nextTier->Setup(isSame(next, last) ? nullptr : next);
  _lastTier->Setup(isSame(last, current) ? nullptr : last);
}

void IdleRewardsTooltip::SetVisible(bool isVisible) {
  _isVisible = isVisible;
  _switch->SetState(isVisible);
}

bool IdleRewardsTooltip::CloseOverlay() {
  // Read before Close, which resets _isVisible.
  const bool wasVisible = _isVisible;
  Close();
  return wasVisible;
}

void IdleRewardsTooltip::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_resources, _currencyOrder, _heroChanceText, _nextLevel, _switch, _currentTier,
                _nextTier, _lastTier));
  fields.Press("Close", &IdleRewardsTooltip::Close);
}

void IdleRewardsPopup::CustomAwake() {
  PanelBehaviour::CustomAwake();
  // The grid gets the same list by which UpdateRewards selects the resources, so the two agree on
  // the currencies.
  _grid->Get<RewardEntryFilterGridCollectionExtension>().SetCurrencyOrder(GetCurrencyOrder());
}

void IdleRewardsPopup::Setup() {
  PanelBehaviour::Setup();
  // A successful claim leaves _isClaiming set, so without this reset a popup that is shown again
  // would ignore its claim button.
  _isClaiming = _wasRefused = false;
  _tooltip->Close();
  Data::DataRoot& data = *Services().DataRoot();
  if (const auto level = data.Levels().TryGetCurrentLevel(Tables::LevelType::Campaign)) {
    _currentLevel = level->LevelNo();
    _campaignLevel->SetText({_currentLevel});
    const auto tier = level->Tier();
    // A level outside any tier hides the label, which would otherwise show the tier from an
    // earlier opening.
    _tier->Object().SetActive(tier != nullptr);
    if (tier) _tier->SetText({tier->Data().No()});
  }
  const auto next = data.LevelTiersCache().GetNextTier();
  _nextTierInfo->Object().SetActive(next != nullptr);
  if (next) {
    _nextTierInfo->SetText({next->GetFormattedLevel(), next->Description(), next->Data().No()});
  }
  // Measured once for each opening, so the timer does not run on while the popup is visible. After
  // 15 hours away it holds 43200 seconds, the 12 hours at which the chest is full.
  _timePassed = SecondsOfIdle(Idle(), Services().ProjectedServerTime()->Now());
  _timer->SetText(Services().StringFormatter()->FormatToHumanReadable(
      std::chrono::seconds(static_cast<int64_t>(_timePassed)), 2));
  UpdateRewards();
  _refresh.Stop();
  _refresh = StartRoutine(Refresh());
}

// Runs on opening and again after each preview, and rebuilds the whole list, so nothing from the
// previous contents remains.
void IdleRewardsPopup::UpdateRewards() {
  const Tables::IdleRewards& idle = Idle();
  ShowIncome(_resources, _currencyOrder, false);
  // This is the yield of a full chest, not the heroes waiting in it. With 240 minutes per hero,
  // the text gets 3 and 12.
  _heroChanceText->SetText({HeroChance(idle.MinutesPerHero()), kIdleHours});

  std::vector<Model::RewardEntrySlot> rewards;
  // Pairs items with amounts by position up to the end of the shorter list, and skips amounts of 0
  // so that they don't make an empty chest look filled.
  const auto add = [&](const auto& items, const auto& amounts, const auto& isShown) {
    for (size_t i = 0; i < std::min<size_t>(items.size(), amounts.size()); ++i) {
      if (amounts[i] == 0 || !isShown(items[i])) continue;
      rewards.push_back({.ItemTemplateId = items[i], .Amount = amounts[i]});
    }
  };
  // A resource whose currency is not in _currencyOrder is left out, and so it does not count for
  // _isEmpty either. The extra items below have no such condition.
  add(idle.ResourceItemsId(), idle.ResourceItemsAmount(), [this](uint16_t item) {
    const Model::CurrencyType currency = Services().Currencies()->GetCurrencyType(item);
    return std::ranges::count(_currencyOrder, currency) != 0;
  });
  add(idle.ExtraItemsId(), idle.ExtraItemsAmount(), [](uint16_t) { return true; });
  // Heroes have no amounts in the table; each entry becomes a reward of its own, even if the same
  // hero occurs twice.
  for (const uint16_t hero : idle.Heroes())
    rewards.push_back({.HeroTemplateId = hero, .Amount = 1});
  _isEmpty = rewards.empty();
  _emptyChestInfo->SetActive(_isEmpty);
  _grid->Setup(RewardItems(rewards));
}

// Updates the contents when the server expects a change. There is a pause between two requests,
// because the server's clock may be behind.
Platform::Routine IdleRewardsPopup::Refresh() {
  while (true) {
    // The condition reads the table at every check instead of keeping a copy, so a NextRefreshTs
    // that changes during the wait takes effect.
    Platform::WaitUntil isDue([] {
      return Services().ProjectedServerTime()->Now() >= static_cast<double>(Idle().NextRefreshTs());
    });
    co_await isDue;
    // A claim may have started during the wait or the pause. The routine ends here, and OnRefused
    // starts a new one if the chest keeps its contents.
    if (_isClaiming) co_return;
    Services().CurrentPlayer()->PlayerIdle().PreviewIdleRewards().For(this).Then([this] {
      // Checked again because the player may have pressed the claim button between the request and
      // its answer; a redraw would then change the rewards in the middle of the claim.
      if (!_isClaiming) UpdateRewards();
    });
    co_await Platform::WaitRealSeconds(kSecondsBetweenRefreshes);
  }
}

void IdleRewardsPopup::OnClaimButtonPressed() {
  // Ignores a second press while the first claim is pending or the popup is closing, so one
  // opening cannot send two claims at once.
  if (_isClaiming || IsClosing()) return;
  if (_isEmpty) return Close();
  _isClaiming = true;
  // The counters are held before the request goes out, so that they don't jump ahead of the flying
  // rewards. The flight's callback or OnRefused releases them.
  if (auto* const flights = FindRewardsAnimationManager()) {
    flights->HoldCounters();
    SetQuestBannersActive(false);
  }
  Services()
      .CurrentPlayer()
      ->PlayerIdle()
      .ClaimIdleRewards()
      .For(this)
      .Then([this](const auto& answer) { OnClaimed(answer); })
      .Else([this] { OnRefused(); });
}

void IdleRewardsPopup::OnClaimed(const FlatBuffersNetworkResponse& answer) {
  const auto rewards = IdleRewardsAnimationManager::GetRewards(answer);
  if (auto* const flights = FindRewardsAnimationManager()) {
    // The share of a full chest: 6 hours are 21600 of 43200 seconds, which gives 0.5.
    // SecondsOfIdle keeps it between 0 and 1.
    const auto ratio = static_cast<float>(_timePassed / (kIdleHours * 3600.0));
    // Started before Close, while the spawn point still has its place on the screen. The callback
    // uses nothing of the popup, because the flight can end after the popup has closed, and it
    // checks the handle before it releases the counters.
    flights->CreateAnimation(rewards, _claimAnimationSpawnPoint->Position(), ratio,
                             [flights = Platform::Handle(flights)] {
                               SetQuestBannersActive(true);
                               if (flights) flights->ReleaseCounters();
                             });
  }
  // The rewards are copied into the callback because this function has returned by the time the
  // popup is closed. _isClaiming stays true until the next Setup, so a late preview can't redraw
  // the grid.
  Close([rewards](const PanelInstance*) { PresentNewHeroes(rewards); });
}

// An alert has already told the player why. The chest keeps its contents.
void IdleRewardsPopup::OnRefused() {
  _isClaiming = false;
  _wasRefused = true;
  SetQuestBannersActive(true);
  if (auto* const flights = FindRewardsAnimationManager()) flights->ReleaseCounters();
  // The old routine may have ended at its _isClaiming check or may still be in its pause. Stopping
  // it first covers both cases and leaves exactly one running.
  _refresh.Stop();
  _refresh = StartRoutine(Refresh());
}

void IdleRewardsPopup::OnClickHint() {
  // At level 41, the tooltip shows 42.
  _tooltip->Show(_currentLevel + 1);
}

void IdleRewardsPopup::OnSystemBackButtonPressed() {
  // Before a refusal the back button does nothing here, so the claim button is the way out. A new
  // attempt blocks it again until the server answers.
  if (AcceptsSystemBackButton() && _wasRefused && !_isClaiming) Close();
}

void IdleRewardsPopup::CustomOnDisable() {
  // Closes the tooltip along with the popup, so that _isVisible does not stay true for an overlay
  // that is gone.
  _tooltip->Close();
  PanelBehaviour::CustomOnDisable();
}

// Adds this panel's fields and button handlers to those of the base class. Run-time state such as
// _isClaiming is left out, because Setup resets it.
void IdleRewardsPopup::Describe(Platform::Fields& fields) {
  PanelBehaviour::Describe(fields);
  fields(FIELDS(_grid, _resources, _currencyOrder, _heroChanceText, _campaignLevel, _tier, _timer,
                _emptyChestInfo, _nextTierInfo, _tooltip, _claimAnimationSpawnPoint));
  fields.Press("OnClaimButtonPressed", &IdleRewardsPopup::OnClaimButtonPressed);
  fields.Press("OnClickHint", &IdleRewardsPopup::OnClickHint);
}

}  // namespace Brannick::Ui
