#include "screens/events/spin_behaviour.h"

#include <algorithm>
#include <cmath>

#include "app/contract/service_locator.h"
#include "app/contract/sounds.h"
#include "base/number_text.h"
#include "data/root/data_root.h"
#include "data/root/projected_server_time.h"
#include "data/tables/player/player.h"
#include "model/events/spins.h"
#include "model/player/current_player.h"
#include "model/records/rewards_popup_config.h"
#include "model/texts/string_formatter.h"
#include "net/requests/event_requests.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/frame/runtime.h"
#include "platform/ui/label.h"
#include "platform/ui/rect_transform.h"
#include "ui/cards/flights/currency_animations.h"
#include "ui/toolkit/banners/quest_progress_notification_manager.h"
#include "ui/toolkit/heroes/hero_cards.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<SpinSlotBehaviour, SpinBehaviour, SpinEventBehaviour> registered;

constexpr float kDegreesOfSector = 360.0F / SpinBehaviour::kSectors;
constexpr float kDegreesPerSecond = 600;
constexpr double kShortestTurn = 1.2;  // a spin takes 3 to 5 seconds
constexpr double kSpeedingUp = 0.4;
constexpr double kJackpotSeconds = 2.5;
constexpr double kAnnouncementSeconds = 4;
constexpr int64_t kOldestWin = 5;

const Platform::FrameTime& Now() {
  return Platform::Runtime::Current().Time();
}

}  // namespace

std::vector<int32_t> SpinBehaviour::SectorsOf(const Tables::Vector<Tables::SpinSlot>& rewards) {
  const bool hasJackpot =
      std::ranges::any_of(rewards, [](const auto& reward) { return reward.IsJackPot(); });
  std::vector<int32_t> sectors;
  int32_t free = 1;
  for (const auto& reward : rewards) {
    if (reward.IsJackPot()) {
      sectors.push_back(JACKPOT_SLOT_NO);
      continue;
    }
    if (hasJackpot && free == JACKPOT_SLOT_NO) ++free;
    sectors.push_back(free <= kSectors ? free++ : 0);
  }
  return sectors;
}

// How much a jackpot brings isn't known before it is won.
Model::RewardEntrySlot SpinBehaviour::RewardOf(const Tables::SpinSlot& slot) {
  return {.ItemTemplateId = static_cast<uint16_t>(slot.HeroId() == 0 ? slot.ItemId() : 0),
          .HeroTemplateId = static_cast<uint16_t>(slot.HeroId()),
          .Amount = slot.IsJackPot() ? 0 : slot.Amount()};
}

void SpinBehaviour::Setup(std::shared_ptr<Model::Spin> spin) {
  _spin = std::move(spin);
  _blocker->SetState(false);
  _cost->SetText(_spin ? Base::ToText(_spin->Data().SpinCost()) : "");
  SetupSlots();
}

void SpinBehaviour::SetupSlots() {
  for (const auto& slot : _slots)
    slot->Object().SetActive(false);
  _sectors = _spin ? SectorsOf(_spin->Rewards()) : std::vector<int32_t>();
  _hasJackpot = false;
  for (size_t i = 0; i < _sectors.size(); ++i) {
    const Tables::SpinSlot reward = *_spin->Rewards()[i];
    _hasJackpot |= reward.IsJackPot();
    const auto sector = static_cast<size_t>(_sectors[i]);
    if (reward.IsJackPot() || sector == 0 || sector > _slots.size()) continue;
    RewardEntryBehaviour& slot = *_slots[sector - 1];
    slot.Object().SetActive(true);
    slot.Setup(RewardOf(reward));
  }
  _jackpotSlot->SetState(_hasJackpot);
}

void SpinBehaviour::StartSpin(Base::Callback<void()> onFinish) {
  if (!_spin || _isAnimating) return;
  _onFinish = std::move(onFinish);
  _isAnimating = true;
  _isAnswered = false;
  _currentRewardNo = 0;
  _showsRewards = false;
  _blocker->SetState(true);
  SetQuestBannersActive(false);
  StartRoutine(
      Turn(Finally({this, &SpinBehaviour::End}), Finally([] { SetQuestBannersActive(true); })));
  Send<Net::SpinRequest>(_spin->Data().Id(), 1U)
      .Then([this](const FlatBuffersNetworkResponse& answer) {
        const auto& result = Services().DataRoot()->SpinResult();
        if (!answer.WasTypeUpdated<Tables::SpinResult>() || result.Slots().empty()) return;
        const size_t reward = result.Slots()[0];
        if (reward > 0 && reward <= _sectors.size()) _currentRewardNo = _sectors[reward - 1];
        _showsRewards = answer.WasTypeUpdated<Tables::Rewards>();
      })
      .Finally([this] { _isAnswered = true; });
}

Platform::Routine SpinBehaviour::Turn(Finally, Finally) {
  const double start = Now().Time;
  while (!IsReadyToStopSpinning(start)) {
    const auto speed = static_cast<float>(std::min((Now().Time - start) / kSpeedingUp, 1.0));
    _wholeCircle->SetLocalRotation(_wholeCircle->LocalRotation() -
                                   speed * kDegreesPerSecond * Now().DeltaTime);
    PlayLoopSound();
    co_await Platform::NextFrame();
  }
  StopSpinning();
  while (_stopping.IsPlaying()) {
    PlayLoopSound();
    co_await Platform::NextFrame();
  }
  if (_currentRewardNo == 0) co_return;
  Platform::Routine end = OnAnimationEnd();
  co_await end;
}

bool SpinBehaviour::IsReadyToStopSpinning(double start) const {
  return _isAnswered && Now().Time >= start + kShortestTurn;
}

void SpinBehaviour::StopSpinning() {
  const float from = _wholeCircle->LocalRotation();
  const float rest = static_cast<float>(std::max(_currentRewardNo, 1) - 1) * kDegreesOfSector;
  const float over = std::fmod(std::fmod(from - rest, 360.0F) + 360, 360.0F);
  const float way = 360 + over;
  // It arrives slowly, and sets off as fast as it has turned.
  constexpr float kFirstSpeed = 3;
  _stopping = Platform::Tween::Property(*_wholeCircle, &Platform::Transform::LocalRotation,
                                        &Platform::Transform::SetLocalRotation, from - way,
                                        kFirstSpeed * way / kDegreesPerSecond)
                  .SetEase(Platform::Ease::OutCubic);
}

// It ticks with each sector that passes the hand.
void SpinBehaviour::PlayLoopSound() {
  const auto sector =
      static_cast<int32_t>(std::floor(_wholeCircle->LocalRotation() / kDegreesOfSector + 0.5F));
  if (std::exchange(_sectorOnTop, sector) != sector) PlaySound(Sounds::WheelTick);
}

Platform::Routine SpinBehaviour::OnAnimationEnd() {
  if (!_showsRewards) co_return;
  Platform::Routine rewards = ShowRewards();
  co_await rewards;
}

Platform::Routine SpinBehaviour::ShowRewards() {
  _isClaimed = false;
  Open(Model::RewardsPopupConfig{.OnRewardsClaimed = {this, [this] { _isClaimed = true; }},
                                 .UseServerRewards = _showsRewards});
  co_await Platform::WaitUntil([this] { return _isClaimed; });
}

Platform::RectTransform& SpinBehaviour::WholeCircle() const {
  return *_wholeCircle;
}

void SpinBehaviour::End() {
  _isAnimating = false;
  _blocker->SetState(false);
  if (const auto finish = std::exchange(_onFinish, {})) finish();
}

void SpinBehaviour::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_wholeCircle, _cost, _slots, _jackpotSlot, _blocker));
}

// Players name themselves: no name may change how the announcement looks.
void SpinEventBehaviour::CustomAwake() {
  SpinBehaviour::CustomAwake();
  _jackpotWinPlayerName->SetRichText(false);
  _jackpotAnimation->SetActive(false);
}

// The coins of the jackpot fly to the player's gems.
Platform::Routine SpinEventBehaviour::OnAnimationEnd() {
  const bool isJackpot = HasJackpot() && CurrentRewardNo() == JACKPOT_SLOT_NO;
  if (isJackpot) {
    Platform::Routine jackpot =
        PlayJackpot(Finally({this, &SpinEventBehaviour::JackpotAnimationEnd}));
    co_await jackpot;
  }
  Platform::Routine rewards = ShowRewards();
  co_await rewards;
  if (!isJackpot) co_return;
  _firstIconReached = false;
  _animationManager->CreateAnimation(&WholeCircle(),
                                     {.OnFirstIcon = {this, [this] { OnFirstIconReached(); }}});
  co_await Platform::WaitUntil([this] { return _firstIconReached; });
}

Platform::Routine SpinEventBehaviour::PlayJackpot(Finally) {
  _jackpotAnimation->SetActive(true);
  PlaySound(Sounds::Rare);
  co_await Platform::WaitSeconds(kJackpotSeconds);
}

void SpinEventBehaviour::JackpotAnimationEnd() {
  _jackpotAnimation->SetActive(false);
}

void SpinEventBehaviour::UpdateJackpotWon() {
  const auto result =
      Spin() ? Services().DataRoot()->SpinsResultCache().GetSpinResult(Spin()->Data().Id())
             : nullptr;
  if (!result || result->Logs().empty() || _jackpotWin->State() == 1) return;
  const Tables::JackPotLog last = *result->Logs()[result->Logs().size() - 1];
  const auto& seen = result->LastSeenJackpotWon;
  if (seen && seen->PlayerId() == last.PlayerId() && seen->TimeTs() == last.TimeTs()) return;
  result->LastSeenJackpotWon = last;
  if (last.PlayerId() == Services().DataRoot()->CurrentPlayer().Get().Id() ||
      Services().ProjectedServerTime()->GetTimeSeconds() - last.TimeTs() > kOldestWin) {
    return;
  }
  _jackpotWinPlayerName->SetText(std::string(last.Player().value_or("")));
  _jackpotWinReward->SetText(Model::StringFormatter::FormatLongNumber(last.Amount()));
  _jackpotWinAvatar->Setup(last.AvatarFile());
  _jackpotWin->SetState(true);
  PlaySound(Sounds::Message);
  _announcement.Stop();
  _announcement =
      StartRoutine(Announce(Finally({this, &SpinEventBehaviour::JackpotWonAnimationEnded})));
}

void SpinEventBehaviour::JackpotWonAnimationEnded() {
  _jackpotWin->SetState(false);
}

Platform::Routine SpinEventBehaviour::Announce(Finally) {
  co_await Platform::WaitSeconds(kAnnouncementSeconds);
}

void SpinEventBehaviour::Describe(Platform::Fields& fields) {
  SpinBehaviour::Describe(fields);
  fields(FIELDS(_animationManager, _jackpotAnimation, _jackpotWin, _jackpotWinPlayerName,
                _jackpotWinReward, _jackpotWinAvatar));
}

}  // namespace Brannick::Ui
