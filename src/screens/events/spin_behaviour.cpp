#include "screens/events/spin_behaviour.h"

#include <algorithm>
#include <cmath>

#include "app/contract/service_locator.h"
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
#include "ui/toolkit/audio/play_audio.h"
#include "ui/toolkit/banners/quest_progress_notification_manager.h"
#include "ui/toolkit/heroes/hero_cards.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<SpinSlotBehaviour, SpinBehaviour> registered;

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

void Play(const Platform::Handle<PlayAudio>& sound) {
  if (sound) sound->Play();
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

// Players name themselves: no name may change how the announcement looks.
void SpinBehaviour::CustomAwake() {
  SceneObject::CustomAwake();
  _jackpotWinPlayerName->SetRichText(false);
  _jackpotAnimation->SetActive(false);
}

void SpinBehaviour::Setup(std::shared_ptr<Model::Spin> spin) {
  _spin = std::move(spin);
  _blocker->SetState(false);
  _cost->SetText(_spin ? Base::ToText(_spin->Data().SpinCost()) : "");
  for (const auto& slot : _slots)
    slot->Object().SetActive(false);
  _sectors = _spin ? SectorsOf(_spin->Rewards()) : std::vector<int32_t>();
  bool hasJackpot = false;
  for (size_t i = 0; i < _sectors.size(); ++i) {
    const Tables::SpinSlot reward = *_spin->Rewards()[i];
    hasJackpot |= reward.IsJackPot();
    const auto sector = static_cast<size_t>(_sectors[i]);
    if (reward.IsJackPot() || sector == 0 || sector > _slots.size()) continue;
    RewardEntryBehaviour& slot = *_slots[sector - 1];
    slot.Object().SetActive(true);
    slot.Setup({.ItemTemplateId = static_cast<uint16_t>(reward.HeroId() == 0 ? reward.ItemId() : 0),
                .HeroTemplateId = static_cast<uint16_t>(reward.HeroId()),
                .Amount = reward.Amount()});
  }
  _jackpotSlot->SetState(hasJackpot);
}

void SpinBehaviour::StartSpin(std::function<void()> onFinish) {
  if (!_spin || _isAnimating) return;
  _onFinish = std::move(onFinish);
  _isAnimating = true;
  _isAnswered = false;
  _wonSector = 0;
  _showsRewards = false;
  _blocker->SetState(true);
  Play(_startSpinSound);
  auto* const banners = Services().PanelsManager()->QuestProgressNotificationManager();
  if (banners) banners->SetActive(false);
  StartRoutine(
      Turn(Finally({this, &SpinBehaviour::End}),
           Finally(banners ? Finally::Action(banners, [banners] { banners->SetActive(true); })
                           : Finally::Action())));
  Send<Net::SpinRequest>(_spin->Data().Id(), 1U)
      .Then([this](const FlatBuffersNetworkResponse& answer) {
        const auto& result = Services().DataRoot()->SpinResult();
        if (!answer.WasTypeUpdated<Tables::SpinResult>() || result.Slots().empty()) return;
        const size_t reward = result.Slots()[0];
        if (reward > 0 && reward <= _sectors.size()) _wonSector = _sectors[reward - 1];
        _showsRewards = answer.WasTypeUpdated<Tables::Rewards>();
      })
      .Finally([this] { _isAnswered = true; });
}

Platform::Routine SpinBehaviour::Turn(Finally, Finally) {
  const double start = Now().Time;
  Play(_loopSpinSound);
  while (!_isAnswered || Now().Time < start + kShortestTurn) {
    const auto speed = static_cast<float>(std::min((Now().Time - start) / kSpeedingUp, 1.0));
    _wholeCircle->SetLocalRotation(_wholeCircle->LocalRotation() -
                                   speed * kDegreesPerSecond * Now().DeltaTime);
    co_await Platform::NextFrame();
  }
  if (_loopSpinSound) _loopSpinSound->Stop();
  Play(_endSpinSound);
  Stop(_wonSector);
  co_await Platform::WaitUntil([this] { return !_stopping.IsPlaying(); });
  if (_wonSector == 0) co_return;
  Platform::Routine rewards = ShowRewards();
  co_await rewards;
}

void SpinBehaviour::Stop(int32_t sector) {
  const float from = _wholeCircle->LocalRotation();
  const float rest = static_cast<float>(std::max(sector, 1) - 1) * kDegreesOfSector;
  const float over = std::fmod(std::fmod(from - rest, 360.0F) + 360, 360.0F);
  const float way = 360 + over;
  // It arrives slowly, and sets off as fast as it has turned.
  constexpr float kFirstSpeed = 3;
  _stopping = Platform::Tween::Property(*_wholeCircle, &Platform::Transform::LocalRotation,
                                        &Platform::Transform::SetLocalRotation, from - way,
                                        kFirstSpeed * way / kDegreesPerSecond)
                  .SetEase(Platform::Ease::OutCubic);
}

Platform::Routine SpinBehaviour::ShowRewards() {
  const bool isJackpot = _wonSector == JACKPOT_SLOT_NO && _jackpotSlot->State() == 1;
  if (isJackpot) {
    _jackpotAnimation->SetActive(true);
    Play(_jackpotSpinSound);
    co_await Platform::WaitSeconds(kJackpotSeconds);
    _jackpotAnimation->SetActive(false);
  }
  _isClaimed = false;
  const auto claim = [self = Platform::Handle(this)] {
    if (self) self->_isClaimed = true;
  };
  Open(Model::RewardsPopupConfig{.OnRewardsClaimed = claim, .UseServerRewards = _showsRewards});
  co_await Platform::WaitUntil([this] { return _isClaimed; });
  if (!isJackpot) co_return;
  _isClaimed = false;
  _animationManager->CreateAnimation(_wholeCircle.Get(), {}, claim);
  co_await Platform::WaitUntil([this] { return _isClaimed; });
}

void SpinBehaviour::End() {
  _isAnimating = false;
  _blocker->SetState(false);
  _jackpotAnimation->SetActive(false);
  if (const auto finish = std::exchange(_onFinish, {})) finish();
}

void SpinBehaviour::UpdateJackpotWon() {
  const auto result =
      _spin ? Services().DataRoot()->SpinsResultCache().GetSpinResult(_spin->Data().Id()) : nullptr;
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
  _announcement.Stop();
  _announcement = StartRoutine(Announce(Finally({this, [this] { _jackpotWin->SetState(false); }})));
}

Platform::Routine SpinBehaviour::Announce(Finally) {
  co_await Platform::WaitSeconds(kAnnouncementSeconds);
}

void SpinBehaviour::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_wholeCircle, _cost, _slots, _jackpotSlot, _blocker, _animationManager,
                _jackpotAnimation, _jackpotWin, _jackpotWinPlayerName, _jackpotWinReward,
                _jackpotWinAvatar));
  fields.Optional(FIELDS(_startSpinSound, _loopSpinSound, _endSpinSound, _jackpotSpinSound));
}

}  // namespace Brannick::Ui
