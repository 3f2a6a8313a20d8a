#include "screens/home/idle_chest.h"

#include <algorithm>

#include "app/contract/service_locator.h"
#include "app/contract/tutorial_state.h"
#include "base/format.h"
#include "data/root/data_root.h"
#include "data/root/local_data_manager.h"
#include "data/root/projected_server_time.h"
#include "data/tables/static/game_settings.h"
#include "model/actions/offer_actions.h"
#include "model/items/currencies.h"
#include "model/levels/level_tiers.h"
#include "model/player/current_player.h"
#include "model/player/current_player_services.h"
#include "model/texts/string_formatter.h"
#include "platform/animation/tweens.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/label.h"
#include "platform/ui/rect_transform.h"
#include "screens/home/campaign.h"
#include "screens/home/idle_income.h"
#include "services/log/glog.h"
#include "ui/toolkit/bars/progress_bar.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/screen/follow_tables.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<IdleButtonBehaviour, IdleNewLevelGridItemBehaviour,
                           IdleRewardsNewLevelPresenter, IdleRewardsNewLevelPresenterPopupOpener>
    registered;

// How full the chest is: 1 after kIdleHours, and more if the player stays away for longer.
double PartOfFilling() {
  const auto& services = SceneObject::Services();
  const double since = services.ProjectedServerTime()->Now() -
                       static_cast<double>(services.DataRoot()->IdleRewards().LastCollectTs());
  return since / (kIdleHours * 3600.0);
}

}  // namespace

void IdleButtonBehaviour::CustomAwake() {
  HomePopupOpener::CustomAwake();
  FollowTables<Tables::IdleRewards>(*this, &IdleButtonBehaviour::SetupState, true);
  Services().DataRoot()->CurrentPlayer().CurrentPlayerStateChangedEvent.SubscribeOnceAsWeak(
      {this, [this](const auto&) { SetupLevel(); }}, true);
}

void IdleButtonBehaviour::CustomOnEnable() {
  HomePopupOpener::CustomOnEnable();
  SetupLevel();
  StartRoutine(Fill());
}

void IdleButtonBehaviour::SetupLevel() {
  _currentLevel->SetText({CampaignNo()});
}

Platform::Routine IdleButtonBehaviour::Fill() {
  while (true) {
    SetupState();
    co_await Platform::WaitRealSeconds(Services().ProjectedServerTime()->SecondsToNextTick());
  }
}

void IdleButtonBehaviour::SetupState() {
  const auto& services = Services();
  const Tables::IdleRewards& idle = services.DataRoot()->IdleRewards();
  const double seconds = SecondsOfIdle(idle, services.ProjectedServerTime()->Now());
  const auto part = static_cast<float>(PartOfFilling());
  const bool isFull = part >= _filledFullThreshold;
  const int stage = isFull                           ? 3
                    : part >= _filledStage2Threshold ? 2
                    : part >= _filledStage1Threshold ? 1
                                                     : 0;
  _isFilledEnoughSwitch->SetState(isFull);
  _stageSwitch->SetState(stage);
  _fill->SetValue(part);
  _time->SetText(services.StringFormatter()->FormatToHumanReadable(
      std::chrono::seconds(static_cast<int64_t>(seconds)), 2));
  const auto income = IncomeOf(idle, false);
  const uint16_t gold = services.DataRoot()->GameSettings().ItemGoldId();
  const auto* const perHour = income.Find(gold);
  _income->SetText({perHour ? *perHour : 0});
}

// Lets a full chest open by itself, at most once per run of the game. If another tab is open first,
// the chest waits until the player comes to the home tab.
void IdleButtonBehaviour::OnHomeTabOpened(const State&) {
  const auto& services = Services();
  if (IsTutorialActive(services)) return;
  if (services.DataRoot()->GameSettings().OpenIdleChestOnStartup() == 0) return;
  const bool hadChance = std::exchange(services.LocalData()->IdleChestHadChance, true);
  if (!hadChance && PartOfFilling() >= 1) RequestPopupOpening();
}

bool IdleButtonBehaviour::OpenPopup() {
  if (IsTutorialActive(Services())) return false;
  Services().CurrentPlayer()->PlayerIdle().PreviewIdleRewards().For(this).Then(
      [this] { OpenNow(PanelType::IdleRewardsPopup); });
  return true;
}

void IdleButtonBehaviour::OnIdleRewardsButtonPressed() {
  if (std::exchange(_waitingForResponse, true)) return;
  Services()
      .CurrentPlayer()
      ->PlayerIdle()
      .PreviewIdleRewards()
      .For(this)
      .Then([this] { Open(PanelType::IdleRewardsPopup); })
      .Finally([this] { _waitingForResponse = false; });
}

void IdleButtonBehaviour::Describe(Platform::Fields& fields) {
  HomePopupOpener::Describe(fields);
  fields(FIELDS(_filledStage1Threshold, _filledStage2Threshold, _filledFullThreshold,
                _isFilledEnoughSwitch, _stageSwitch, _fill, _time, _income, _currentLevel));
  fields.Press("OnIdleRewardsButtonPressed", &IdleButtonBehaviour::OnIdleRewardsButtonPressed);
}

void IdleNewLevelGridItemBehaviour::Setup(const IdleNewLevel& news, int32_t index) {
  _kindSwitch->SetState(news.TierNo != 0 ? 2 : news.IsHero ? 1 : 0);
  if (news.TierNo != 0) {
    _tierText->SetText({news.TierNo});
  } else if (news.IsHero) {
    _heroes->SetText({news.AmountBefore, news.AmountAfter});
  } else {
    _before->Setup(news.CurrencyType, news.AmountBefore);
    _after->Setup(news.CurrencyType, news.AmountAfter);
  }
  const float delay = static_cast<float>(index) * _delayBetweenElements;
  _movement.Kill();
  _canvasGroup->SetAlpha(index == 0 ? 1 : 0);
  if (!_place) _place = _rect->AnchoredPosition();
  _rect->SetAnchoredPosition(*_place);
  _movement = Platform::TweenSequence();
  _movement.InsertCall(delay, {this, [this] { _canvasGroup->SetAlpha(1); }});
  const float end = _place->Y + _velocityY * _moveDuration;
  _movement.Insert(delay, Platform::Tweens::AnchoredY(*_rect, end, _moveDuration));
  _movement.Insert(delay + _fadeDelay, Platform::Tweens::Alpha(*_canvasGroup, 0, _fadeDuration));
}

void IdleNewLevelGridItemBehaviour::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_kindSwitch, _before, _after, _heroes, _tierText, _fadeDuration, _fadeDelay,
                _delayBetweenElements, _velocityY, _moveDuration));
  fields.SameObject(FIELDS(_canvasGroup, _rect));
}

IdleRewardsNewLevelPresenter::Snapshot IdleRewardsNewLevelPresenter::TakeSnapshot() const {
  const Tables::IdleRewards& idle = Services().DataRoot()->IdleRewards();
  return {PrepareRewardsDifferences(idle), HeroChance(idle.MinutesPerHero())};
}

Base::OrderedMap<uint16_t, int32_t> IdleRewardsNewLevelPresenter::PrepareRewardsDifferences(
    const Tables::IdleRewards& idle) const {
  const auto items = idle.ResourceItemsId();
  const auto rates = idle.ResourceItemsPerMin();
  if (idle.ResourceItemsAmount().size() == items.size() && rates.size() == items.size()) {
    auto income = IncomeOf(idle, false);
    // Leaves out income that the player doesn't get yet, because it can't have improved.
    for (size_t i = 0; i < items.size(); ++i)
      if (rates[i] <= 0) income.Remove(items[i]);
    return income;
  }
  GLog::Error(Base::Format(
                  "Rewards new level presenter - wrong idle rewards setup, for previous level: {0}",
                  _lastLevelShown),
              this);
  return {};
}

int32_t IdleRewardsNewLevelPresenter::TierNo() {
  const auto tier = Services().DataRoot()->LevelTiersCache().GetCurrentTier();
  return tier ? tier->Data().No() : 0;
}

void IdleRewardsNewLevelPresenter::CustomStart() {
  SceneObject::CustomStart();
  _currentRewards = TakeSnapshot();
  _previousHeroChance = _currentRewards.HeroChance;
  _previousTier = TierNo();
  _campaignNo = _lastLevelShown = CampaignNo();
  FollowTables<Tables::Player>(*this, &IdleRewardsNewLevelPresenter::OnPlayerChanged);
}

void IdleRewardsNewLevelPresenter::OnPlayerChanged() {
  const uint16_t campaignNo = CampaignNo();
  if (std::exchange(_campaignNo, campaignNo) == campaignNo) return;
  Services().CurrentPlayer()->PlayerIdle().PreviewIdleRewards().For(this).Then(
      [this] { SetupIdle(); });
}

void IdleRewardsNewLevelPresenter::SetupIdle() {
  _oldRewards = std::exchange(_currentRewards, TakeSnapshot());
}

std::vector<IdleNewLevel> IdleRewardsNewLevelPresenter::FindNews() {
  std::vector<IdleNewLevel> news;
  for (const auto& [item, after] : _currentRewards.Income) {
    const int32_t* const before = _oldRewards.Income.Find(item);
    const Model::CurrencyType currency = Services().Currencies()->GetCurrencyType(item);
    if (!before || after <= *before || currency == Model::CurrencyType::Unknown) continue;
    news.push_back({.AmountBefore = *before, .AmountAfter = after, .CurrencyType = currency});
  }
  const int32_t heroes = _currentRewards.HeroChance;
  if (_previousHeroChance < heroes) {
    news.push_back({.AmountBefore = std::exchange(_previousHeroChance, heroes),
                    .AmountAfter = heroes,
                    .IsHero = true});
  }
  if (const int32_t tier = TierNo(); _previousTier < tier) {
    _previousTier = tier;
    news.push_back({.TierNo = tier});
  }
  return news;
}

void IdleRewardsNewLevelPresenter::StartAnimation() {
  if (_oldRewards.Income.empty() || _currentRewards.Income.empty()) return;
  if (_lastLevelShown == _campaignNo) return;
  const std::vector<IdleNewLevel> news = FindNews();
  if (news.empty()) return;
  _lastLevelShown = _campaignNo;
  for (size_t i = 0; i < _rows.size(); ++i) {
    _rows[i]->Object().SetActive(i < news.size());
    if (i < news.size()) _rows[i]->Setup(news[i], static_cast<int32_t>(i));
  }
}

void IdleRewardsNewLevelPresenter::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_rows));
}

void IdleRewardsNewLevelPresenterPopupOpener::OnHomeTabOpened(const State& isOpened) {
  if (isOpened.Data() && !IsTutorialActive(Services())) RequestPopupOpening();
}

bool IdleRewardsNewLevelPresenterPopupOpener::OpenPopup() {
  _presenter->StartAnimation();
  return false;
}

void IdleRewardsNewLevelPresenterPopupOpener::Describe(Platform::Fields& fields) {
  HomePopupOpener::Describe(fields);
  fields.SameObject(FIELDS(_presenter));
}

}  // namespace Brannick::Ui
