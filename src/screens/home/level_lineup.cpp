// The ten campaign levels that include the player's current one.

#include <algorithm>
#include <cstdint>
#include <memory>
#include <vector>

#include "app/contract/service_locator.h"
#include "base/callback.h"
#include "base/number_text.h"
#include "data/root/data_root.h"
#include "framework/core/engine/ostrel_image.h"
#include "model/items/item_template.h"
#include "model/levels/level.h"
#include "model/levels/levels.h"
#include "model/player/current_player.h"
#include "model/records/reward_entry_slot.h"
#include "model/texts/string_formatter.h"
#include "platform/animation/tween.h"
#include "platform/animation/tweens.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/scene/handle.h"
#include "platform/ui/label.h"
#include "platform/ui/rect_transform.h"
#include "screens/home/campaign.h"
#include "screens/home/campaign_preview.h"
#include "ui/cards/flights/currency_animations.h"
#include "ui/cards/flights/idle_rewards_animation_manager.h"
#include "ui/cards/home/home_popups.h"
#include "ui/cards/rewards/reward_entry.h"
#include "ui/cards/tooltips/tooltip_openers.h"
#include "ui/cards/upwards.h"
#include "ui/toolkit/assets/show_file.h"
#include "ui/toolkit/screen/follow_tables.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

struct ProvinceLevelsLineupSlot {
  std::shared_ptr<Model::Level> Level;
  Model::CampaignProvinceLevelState State{};  // the visible state, which may lag behind
};

// The badge for an extra reward of the first victory.
class LevelBadge : public SceneObject {
 public:
  // Hides the badge if there is no reward.
  void Setup(const Model::RewardEntrySlot& reward) const;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<MultiSwitch> _activeSwitch;
  Platform::Handle<Ostrel::Vantic::OstrelImage> _picture;
  Platform::Handle<Platform::Label> _amount;
  Platform::Handle<RewardsTooltipOpener> _tooltip;
};

// A level in the line, with badges for the extra rewards of the first victory.
class LevelSpotBehaviour : public SceneObject {
 public:
  using Slot = ProvinceLevelsLineupSlot;

  void Setup(const Slot& slot);
  // Changes to the level's current state. If the level was won, its extra rewards fly to their
  // counters. Always calls `onEnd`.
  void Animate(Base::Callback<void()> onEnd);

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomOnDisable() override;

 private:
  Platform::Routine Turn();
  void FlyRewards(const std::shared_ptr<int32_t>& flying) const;
  void ShowState(Model::CampaignProvinceLevelState state);
  void ShowRewards() const;
  void End();

  Platform::Handle<MultiSwitch> _stateSwitch;  // has the states of `CampaignProvinceLevelState`
  std::vector<Platform::Handle<Platform::Label>> _levelNo;
  Platform::Handle<LevelBadge> _badgeReward;
  Platform::Handle<LevelBadge> _heroReward;
  float _turnSeconds = 0.35F;

  // Set at run time, not by layouts.
  Slot _shown;
  Base::Callback<void()> _onEnd;
  Platform::Tween _turn;
};

class ProvinceLevelsLineupGridCollection : public SceneObject {
 public:
  void Setup(const std::vector<ProvinceLevelsLineupSlot>& levels);
  // Calls `onEnd` once; immediately if nothing changes.
  void Animate(const Base::Callback<void()>& onEnd);

  void Describe(Platform::Fields& fields) override;

 private:
  std::vector<Platform::Handle<LevelSpotBehaviour>> _spots;
};

// Shows the player's position in the campaign. A level that he has won changes as soon as he is
// back on the home tab.
class HomeScreenLocation : public HomePopupOpener {
 public:
  HomeScreenLocation() : HomePopupOpener(HomePopupPriority::LevelLineup) {}

  void OnHomeTabOpened(const State&) override;
  bool OpenPopup() override;

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomOnEnable() override;

 private:
  void UpdateLocation();
  void RequestLevelAnimation(uint16_t levelNo);
  // Shows the ten levels that include `locationNo`, with the states that they have if
  // `activeLevelNo` is the next one to win.
  void RefreshProvinceLevelsLineup(uint16_t locationNo, uint16_t activeLevelNo);
  void OnAnimated(uint16_t animatedLevelNo);

  Platform::Handle<ProvinceLevelsLineupGridCollection> _grid;
  Platform::Handle<NextProvinceTransitionVoiceOvers> _voiceOvers;

  // Set at run time, not by layouts.
  uint16_t _previousLevelNo = 0;  // 0 before the first update
  bool _waitingForAnimation = false;
};

const Platform::Registered<LevelBadge, LevelSpotBehaviour, ProvinceLevelsLineupGridCollection,
                           HomeScreenLocation>
    registered;

using State = Model::CampaignProvinceLevelState;
constexpr uint16_t kBlock = 10;    // levels in the line
constexpr uint32_t kMaxIcons = 4;  // how many icons of a reward fly

// Returns the number of the next level to win. Once the player has won all levels, this is one more
// than the last level, while CampaignNo stays at the last level.
uint16_t NextLevelToWin() {
  const uint16_t level = CampaignNo();
  const auto& player = SceneObject::Services().DataRoot()->CurrentPlayer().Get();
  return static_cast<uint16_t>(level + (level != 0 && player.NoCampaignReward() >= level));
}

State StateOf(uint16_t levelNo, uint16_t activeLevelNo) {
  if (levelNo == activeLevelNo) return State::Current;
  return levelNo < activeLevelNo ? State::Completed : State::Next;
}

}  // namespace

void LevelBadge::Setup(const Model::RewardEntrySlot& reward) const {
  _activeSwitch->SetState(reward.HasReward());
  if (!reward.HasReward()) return;
  _amount->SetText("x" + Services().StringFormatter()->FormatCurrencyAmount(reward.Amount));
  const uint64_t picture = PictureOf(reward);
  _picture->Object().SetActive(picture != 0);  // otherwise an old picture would stay
  ShowFile(*_picture, picture);
  _tooltip->SetRewards({reward});
}

void LevelBadge::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_activeSwitch, _picture, _amount, _tooltip));
}

void LevelSpotBehaviour::Setup(const Slot& slot) {
  _shown = slot;
  _turn.Kill();
  Transform().SetLocalScale({1, 1, 1});
  for (const auto& label : _levelNo)
    label->SetText(Base::ToText(slot.Level->LevelNo()));
  ShowState(slot.State);
  ShowRewards();
}

void LevelSpotBehaviour::ShowState(Model::CampaignProvinceLevelState state) {
  _shown.State = state;
  _stateSwitch->SetState(static_cast<int>(state));
}

void LevelSpotBehaviour::ShowRewards() const {
  const Model::Level& level = *_shown.Level;
  const bool isToCome =
      level.CurrentState() != State::Completed &&
      Services().DataRoot()->CurrentPlayer().Get().NoCampaignReward() < level.LevelNo();
  Model::RewardEntrySlot other;
  Model::RewardEntrySlot hero;
  if (isToCome) {
    for (const Model::RewardEntrySlot& reward : ExtraRewardsOf(level))
      (reward.HeroTemplateId != 0 ? hero : other) = reward;
  }
  _badgeReward->Setup(other);
  _heroReward->Setup(hero);
}

void LevelSpotBehaviour::Animate(Base::Callback<void()> onEnd) {
  End();
  const State now = _shown.Level->CurrentState();
  const bool turns = now != _shown.State && (now == State::Completed || now == State::Current);
  if (!turns || !IsActiveAndEnabled()) {
    if (onEnd) onEnd();
    return;
  }
  _onEnd = std::move(onEnd);
  StartRoutine(Turn());
}

Platform::Routine LevelSpotBehaviour::Turn() {
  const State now = _shown.Level->CurrentState();
  _turn = Platform::Tweens::Scale(Transform(), 1.4F, _turnSeconds);
  co_await Platform::WaitSeconds(_turnSeconds);
  ShowState(now);
  const auto flying = std::make_shared<int32_t>(0);
  if (now == State::Completed) FlyRewards(flying);
  _turn = Platform::Tweens::Scale(Transform(), 1, _turnSeconds);
  co_await Platform::WaitSeconds(_turnSeconds);
  Platform::WaitWhile flies([flying] { return *flying > 0; });
  co_await flies;
  End();
}

// Doesn't wait for the rewards to arrive, so that the player can continue in the meantime.
void LevelSpotBehaviour::FlyRewards(const std::shared_ptr<int32_t>& flying) const {
  const auto* const places = FindRewardsAnimationManager();
  if (!places) return;
  for (const Model::RewardEntrySlot& reward : ExtraRewardsOf(*_shown.Level)) {
    auto* const place = places->ManagerOf(reward);
    const uint64_t picture = PictureOf(reward);
    if (!place || picture == 0) continue;
    ++*flying;
    const std::vector pictures(std::clamp(reward.Amount, 1U, kMaxIcons), picture);
    place->CreateAnimation(Transform().AsRectangle(), {.Pictures = pictures},
                           [flying] { --*flying; });
  }
}

void LevelSpotBehaviour::End() {
  if (const auto onEnd = std::exchange(_onEnd, {})) onEnd();
}

void LevelSpotBehaviour::CustomOnDisable() {
  End();
  SceneObject::CustomOnDisable();
}

void LevelSpotBehaviour::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_stateSwitch, _levelNo, _badgeReward, _heroReward, _turnSeconds));
}

void ProvinceLevelsLineupGridCollection::Setup(
    const std::vector<ProvinceLevelsLineupSlot>& levels) {
  for (size_t i = 0; i < _spots.size(); ++i) {
    _spots[i]->Object().SetActive(i < levels.size());
    if (i < levels.size()) _spots[i]->Setup(levels[i]);
  }
}

void ProvinceLevelsLineupGridCollection::Animate(const Base::Callback<void()>& onEnd) {
  std::vector<LevelSpotBehaviour*> spots;
  for (const auto& spot : _spots)
    if (spot && spot->IsActiveAndEnabled()) spots.push_back(spot.Get());
  const auto remaining = std::make_shared<size_t>(spots.size() + 1);
  const auto onSpotEnded = [remaining, onEnd] {
    if (--*remaining == 0 && onEnd) onEnd();
  };
  for (LevelSpotBehaviour* const spot : spots)
    spot->Animate(onSpotEnded);
  onSpotEnded();  // calls `onEnd` even if there are no spots
}

void ProvinceLevelsLineupGridCollection::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_spots));
}

void HomeScreenLocation::CustomAwake() {
  HomePopupOpener::CustomAwake();
  FollowTables<Tables::Player>(*this, &HomeScreenLocation::UpdateLocation, true);
}

void HomeScreenLocation::CustomOnEnable() {
  HomePopupOpener::CustomOnEnable();
  UpdateLocation();
}

void HomeScreenLocation::UpdateLocation() {
  if (_waitingForAnimation) return;
  const uint16_t level = CampaignNo();
  const uint16_t ahead = NextLevelToWin();
  const uint16_t previous = std::exchange(_previousLevelNo, ahead);
  if (ahead == previous) return;
  if (previous != 0 && level == previous + 1) return RequestLevelAnimation(level);
  RefreshProvinceLevelsLineup(level, ahead);
}

void HomeScreenLocation::RequestLevelAnimation(uint16_t levelNo) {
  const auto won = static_cast<uint16_t>(levelNo - 1);
  RefreshProvinceLevelsLineup(won, won);
  _waitingForAnimation = true;
  RequestPopupOpening();
}

void HomeScreenLocation::OnHomeTabOpened(const State&) {
  UpdateLocation();
}

bool HomeScreenLocation::OpenPopup() {
  _grid->Animate({this, [this, level = _previousLevelNo] { OnAnimated(level); }});
  return false;
}

// Called after the animation. The player may have won more levels since it was requested.
void HomeScreenLocation::OnAnimated(uint16_t animatedLevelNo) {
  _waitingForAnimation = false;
  const uint16_t level = CampaignNo();
  _previousLevelNo = NextLevelToWin();
  if (_previousLevelNo != animatedLevelNo) {
    return RefreshProvinceLevelsLineup(level, _previousLevelNo);
  }
  if (level % kBlock != 1) return;
  // Shows the next ten levels. The animation below then turns the first one into the current level.
  RefreshProvinceLevelsLineup(level, static_cast<uint16_t>(level - 1));
  _grid->Animate({});
  if (const std::string sound = _voiceOvers->GetVoiceOver(level); !sound.empty()) PlaySound(sound);
}

void HomeScreenLocation::RefreshProvinceLevelsLineup(uint16_t locationNo, uint16_t activeLevelNo) {
  const auto levels = Services().DataRoot()->Levels().GetLevelsByType(Tables::LevelType::Campaign);
  if (!levels || levels->Data().empty()) return;
  const size_t start = locationNo == 0 ? 0 : size_t{(locationNo - 1U) / kBlock} * kBlock;
  std::vector<ProvinceLevelsLineupSlot> slots;
  for (size_t i = start; i < std::min(levels->Data().size(), start + kBlock); ++i) {
    const auto& level = levels->Data()[i];
    slots.push_back({level, StateOf(level->LevelNo(), activeLevelNo)});
  }
  _grid->Setup(slots);
}

void HomeScreenLocation::Describe(Platform::Fields& fields) {
  HomePopupOpener::Describe(fields);
  fields(FIELDS(_grid));
  fields.SameObject(FIELDS(_voiceOvers));
}

}  // namespace Brannick::Ui
