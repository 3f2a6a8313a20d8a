/*
 * Turns a prize wheel while the server decides what was won, then stops it at that sector and
 * shows the rewards. StartSpin starts the Turn routine and sends the request, and the two meet
 * through shared flags: the answer sets them and Turn reads them in each frame. The clean-up hangs
 * on Finally objects that Turn owns, so it also happens if the routine is cut short. The event
 * wheel replaces the last step with a jackpot sequence, and separately announces the wins of other
 * players.
 */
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
#include "ui/cards/flights/idle_rewards_animation_manager.h"
#include "ui/toolkit/banners/quest_progress_notification_manager.h"
#include "ui/toolkit/heroes/hero_cards.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<SpinSlotBehaviour, SpinBehaviour, SpinEventBehaviour> registered;

constexpr float kDegreesOfSector = 360.0F / SpinBehaviour::kSectorCount;
constexpr float kDegreesPerSecond = 600;
// The wheel turns for at least this many seconds before it slows down. A whole spin takes 3 to 5
// seconds.
constexpr double kShortestTurn = 1.2;
// The seconds until full speed, which are part of kShortestTurn.
constexpr double kSpeedingUp = 0.4;
constexpr double kJackpotSeconds = 2.5;
constexpr double kAnnouncementSeconds = 4;
// In seconds. Older jackpots of other players aren't announced.
constexpr int64_t kOldestWin = 5;

bool HasJackpotIn(const Tables::Vector<Tables::SpinSlot>& rewards) {
  return std::ranges::any_of(rewards, [](const auto& reward) { return reward.IsJackPot(); });
}

// Returns the angle at which the wheel stops at this sector, counted from 1. `kSectorCount + 1`
// also means the last sector. All other invalid numbers mean the first one.
float AngleOf(int32_t sector) {
  if (sector < 1 || sector > SpinBehaviour::kSectorCount + 1) return 0;
  // With 45 degrees for each sector, sector 3 gives 90 degrees, and both 8 and 9 give 315.
  return static_cast<float>(std::min(sector, SpinBehaviour::kSectorCount) - 1) * kDegreesOfSector;
}

const Platform::FrameTime& Now() {
  return Platform::Runtime::Current().Time();
}

}  // namespace

std::vector<int32_t> SpinBehaviour::SectorsOf(const Tables::Vector<Tables::SpinSlot>& rewards) {
  const bool hasJackpot = HasJackpotIn(rewards);
  std::vector<int32_t> sectors;
  int32_t number = 0;
  for (const auto& reward : rewards) {
    ++number;
    // The list A, B, C, jackpot gives the sectors 1, 3, 4, 2. The result keeps the order of the
    // rewards, so that StartSpin can look up a sector by the reward's position.
    sectors.push_back(reward.IsJackPot()                        ? JACKPOT_SLOT_NO
                      : hasJackpot && number >= JACKPOT_SLOT_NO ? number + 1
                                                                : number);
  }
  return sectors;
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
  const auto rewards = _spin ? _spin->Rewards() : Tables::Vector<Tables::SpinSlot>();
  _sectors = SectorsOf(rewards);
  _hasJackpot = HasJackpotIn(rewards);
  _jackpotSlot->SetState(_hasJackpot);
  size_t next = 0;
  for (const auto& reward : rewards) {
    if (reward.IsJackPot()) continue;
    // Leaves out the slot at index 1, where _jackpotSlot shows the jackpot. For A, B, C, jackpot,
    // the slots 0, 2 and 3 are filled, which matches the sectors 1, 3 and 4 from SectorsOf.
    if (_hasJackpot && next + 1 == JACKPOT_SLOT_NO) ++next;
    if (next == _slots.size()) break;
    RewardEntryBehaviour& slot = *_slots[next++];
    slot.Object().SetActive(true);
    // A reward is either a hero or an item. The item's id is passed as 0 if there is a hero.
    slot.Setup({.ItemTemplateId = static_cast<uint16_t>(reward.HeroId() == 0 ? reward.ItemId() : 0),
                .HeroTemplateId = static_cast<uint16_t>(reward.HeroId()),
                .Amount = reward.Amount()});
  }
}

void SpinBehaviour::StartSpin(Base::Callback<void()> onFinish) {
  // A call during a spin, or without one to play, is ignored together with its onFinish.
  if (!_spin || _isAnimating) return;
  _onFinish = std::move(onFinish);
  _isAnimating = true;
  // The results of the last spin must be cleared before Turn starts. An old _isAnswered would let
  // the wheel stop before the new answer arrives.
  _isAnswered = false;
  _isResultSet = false;
  _currentRewardNo = 0;
  _showsRewards = false;
  _blocker->SetState(true);
  SetQuestBannersActive(false);
  PlaySound(Sounds::WheelStart);
  // Both Finally objects move into the routine and act when it ends or is destroyed. The one for
  // the banners doesn't use this object.
  StartRoutine(
      Turn(Finally({this, &SpinBehaviour::End}), Finally([] { SetQuestBannersActive(true); })));
  Send<Net::SpinRequest>(_spin->Data().Id(), 1U)
      .Then([this](const FlatBuffersNetworkResponse& answer) {
        const auto& result = Services().DataRoot()->SpinResult();
        // If the answer brought no new result, the table may still hold the one of an earlier
        // spin. _isResultSet then stays false, and Turn ends without showing rewards.
        if (!answer.WasTypeUpdated<Tables::SpinResult>() || result.Slots().empty()) return;
        _isResultSet = true;
        const size_t reward = result.Slots()[0];
        // The server counts rewards from 1. For A, B, C, jackpot, a 4 reads _sectors[3], which is
        // sector 2. A number outside the list leaves 0, and the wheel stops at the first sector.
        if (reward > 0 && reward <= _sectors.size()) _currentRewardNo = _sectors[reward - 1];
        _showsRewards = answer.WasTypeUpdated<Tables::Rewards>();
        _rewards = IdleRewardsAnimationManager::GetRewards(answer);
      })
      .Finally([this] { _isAnswered = true; });
}

Platform::Routine SpinBehaviour::Turn(Finally, Finally) {
  const double start = Now().Time;
  while (!IsReadyToStopSpinning(start)) {
    // The speed grows evenly from 0 to full. After 0.2 of the 0.4 seconds it is half, or 300
    // degrees per second. DeltaTime makes it independent of the frame rate.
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
  // Without a result the wheel has still slowed down normally. The Finally objects then end the
  // spin as usual.
  if (!_isResultSet) co_return;
  Platform::Routine end = OnAnimationEnd();
  co_await end;
}

bool SpinBehaviour::IsReadyToStopSpinning(double start) const {
  // An answer after 0.3 seconds still waits until 1.2, while one after 3 seconds stops the wheel
  // at once.
  return _isAnswered && Now().Time >= start + kShortestTurn;
}

void SpinBehaviour::StopSpinning() {
  PlaySound(Sounds::WheelStop);
  const float from = _wholeCircle->LocalRotation();
  // The way that is left to the target, from 0 to below 360. fmod keeps the sign of its first
  // argument, so 360 is added and the remainder taken again. From -100 to sector 3 at 90 degrees,
  // -190 becomes 170. With the extra full turn the wheel moves 530 degrees and ends at -630, which
  // is the same angle as 90.
  const float over = std::fmod(std::fmod(from - AngleOf(_currentRewardNo), 360.0F) + 360, 360.0F);
  const float degrees = 360 + over;
  // An OutCubic animation begins at 3 times its average speed. With this factor, the wheel
  // therefore slows down from its current speed.
  constexpr float kFirstSpeed = 3;
  // The duration grows with the distance: 530 degrees take 3 * 530 / 600 = 2.65 seconds.
  _stopping = Platform::Tween::Property(*_wholeCircle, &Platform::Transform::LocalRotation,
                                        &Platform::Transform::SetLocalRotation, from - degrees,
                                        kFirstSpeed * degrees / kDegreesPerSecond)
                  .SetEase(Platform::Ease::OutCubic);
}

// Ticks each time a sector passes the pointer.
void SpinBehaviour::PlayLoopSound() {
  // Adding a half puts the borders midway between two stops, so 20 degrees still count as sector 0
  // and 25 as sector 1. The wheel turns towards negative angles, where floor keeps the steps even,
  // while a plain cast would merge the two steps around zero.
  const auto sector =
      static_cast<int32_t>(std::floor(_wholeCircle->LocalRotation() / kDegreesOfSector + 0.5F));
  if (std::exchange(_sectorOnTop, sector) != sector) PlaySound(Sounds::WheelTick);
}

Platform::Routine SpinBehaviour::OnAnimationEnd() {
  if (_showsRewards) ShowRewards();
  co_return;
}

void SpinBehaviour::ShowRewards(Base::Callback<void()> onClaimed) const {
  Open(Model::RewardsPopupConfig{
      .OnRewardsClaimed = std::move(onClaimed), .Rewards = _rewards, .UseServerRewards = false});
}

Platform::RectTransform& SpinBehaviour::WholeCircle() const {
  return *_wholeCircle;
}

void SpinBehaviour::End() {
  _isAnimating = false;
  _blocker->SetState(false);
  // The callback is taken out before it is called, and _isAnimating is already false. It may
  // therefore start the next spin, whose own callback isn't lost.
  if (const auto finish = std::exchange(_onFinish, {})) finish();
}

void SpinBehaviour::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_wholeCircle, _cost, _slots, _jackpotSlot, _blocker));
}

// Ignores markup in the winner's name, because players choose their own names.
void SpinEventBehaviour::CustomAwake() {
  SpinBehaviour::CustomAwake();
  _jackpotWinPlayerName->SetRichText(false);
  _jackpotAnimation->SetActive(false);
}

// After a jackpot, coins fly from the wheel to the player's gems.
Platform::Routine SpinEventBehaviour::OnAnimationEnd() {
  // Any other prize goes straight to the rewards. A jackpot plays its animation, waits until the
  // rewards are claimed, and then lets the coins fly.
  if (!HasJackpot() || CurrentRewardNo() != JACKPOT_SLOT_NO) {
    ShowRewards();
    co_return;
  }
  Platform::Routine jackpot = PlayJackpot();
  co_await jackpot;
  // Reset before the popup opens, so that a claim from an earlier jackpot doesn't end the wait
  // below.
  _isJackpotClaimed = false;
  ShowRewards({this, [this] { _isJackpotClaimed = true; }});
  co_await Platform::WaitUntil([this] { return _isJackpotClaimed; });
  _firstIconReached = false;
  _animationManager->CreateAnimation(&WholeCircle(),
                                     {.OnFirstIcon = {this, [this] { OnFirstIconReached(); }}});
  // The spin stays unfinished and the wheel blocked until the first coin arrives, because End runs
  // when Turn is over.
  co_await Platform::WaitUntil([this] { return _firstIconReached; });
}

Platform::Routine SpinEventBehaviour::PlayJackpot() {
  // Hides the animation when this routine ends, before the rewards open, and also if it is stopped
  // during the wait.
  const Finally end({this, &SpinEventBehaviour::JackpotAnimationEnd});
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
  // While an announcement is on the screen, a new win isn't marked as seen, so a later call can
  // still announce it.
  if (!result || result->Logs().empty() || _jackpotWin->State() == 1) return;
  const Tables::JackPotLog last = *result->Logs()[result->Logs().size() - 1];
  const auto& seen = result->LastSeenJackpotWon;
  if (seen && seen->PlayerId() == last.PlayerId() && seen->TimeTs() == last.TimeTs()) return;
  // Stored before the checks below, so that the player's own wins and old ones also count as
  // handled. The player and the time together identify a win.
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

// The routine does nothing but wait. Its parameter hides the announcement when the time is over or
// the routine is stopped.
Platform::Routine SpinEventBehaviour::Announce(Finally) {
  co_await Platform::WaitSeconds(kAnnouncementSeconds);
}

void SpinEventBehaviour::Describe(Platform::Fields& fields) {
  SpinBehaviour::Describe(fields);
  fields(FIELDS(_animationManager, _jackpotAnimation, _jackpotWin, _jackpotWinPlayerName,
                _jackpotWinReward, _jackpotWinAvatar));
}

}  // namespace Brannick::Ui
