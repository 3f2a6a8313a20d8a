#include "screens/events/battle_event_ranking.h"

#include <algorithm>
#include <cmath>

#include "app/contract/service_locator.h"
#include "app/contract/sounds.h"
#include "data/root/data_root.h"
#include "model/events/events.h"
#include "model/events/events_progress.h"
#include "model/events/fight_events.h"
#include "model/events/milestones.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/label.h"
#include "platform/ui/rect_transform.h"
#include "screens/events/battle_event_track.h"
#include "ui/toolkit/lists/loop_grid.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

constexpr float kRowHeight = 91.14554F;
constexpr int32_t kRowCount = 4;
constexpr float kSecondsForAPlace = 0.5F;
constexpr float kLongestMove = 2.5F;
constexpr float kDelay = 0.5F;

struct BattleEventRankingPopupConfig {
  static constexpr auto Screen = PanelType::BattleEventRanking;
  EventPointer PlayerEvent;
};

// The whole ranking. Above it are the event's track and the number of claimed rewards.
class BattleEventRankingPopup : public PanelOf<BattleEventRankingPopupConfig> {
 public:
  BattleEventRankingPopup() : PanelOf({.IsFullScreen = false}) {}

  void OnApplicationFocus(bool hasFocus) override {
    if (hasFocus && SetupConfig()) UpdateRanking();
  }
  void Describe(Platform::Fields& fields) override {
    PanelOf::Describe(fields);
    fields(FIELDS(_ranking, _milestones, _rewardsCollected, _headerLoader));
  }

 protected:
  void Setup(BattleEventRankingPopupConfig& config) override {
    const auto data = Model::DataOf<Model::FightEventData>(config.PlayerEvent);
    _ranking->ShowLoading();
    UpdateRanking();
    _milestones->Setup(data);
    _headerLoader->LoadBundleAsync(config.PlayerEvent);
    const Milestones all = data ? data->MilestonesData->Milestones() : Milestones();
    const auto collected =
        std::ranges::count_if(all, [](const auto& milestone) { return milestone->IsCollected(); });
    _rewardsCollected->SetText(Base::Format("{0} / {1}", collected, all.size()));
  }

 private:
  void UpdateRanking() {
    FindRanking(OpenedWith().PlayerEvent,
                {this, [this](const auto& ranking) { _ranking->Show(ranking); }}, true);
  }

  Platform::Handle<EventRankingList> _ranking;
  Platform::Handle<BattleEventMilestones> _milestones;
  Platform::Handle<Platform::Label> _rewardsCollected;
  Platform::Handle<EventHeaderBundleLoader> _headerLoader;
};

const Platform::Registered<EventRankingList, BattleEventRankingPreviewAnimation,
                           BattleEventRankingPreview, BattleEventRankingPopup>
    registered;

}  // namespace

void FindRanking(const EventPointer& event, const Model::RankingsCache::OnFinish& onFinish,
                 bool sendRequest) {
  if (!event) return onFinish(nullptr);
  Model::RankingsCache::Key key{Tables::RankingType::Event, event->Id()};
  if (event->HaveReference()) key.League = event->Data()->Progress()->Data().LeagueIndex();
  auto& services = SceneObject::Services();
  services.DataRoot()->RankingsCache().GetRanking(key, services, onFinish, sendRequest);
}

void EventRankingList::ShowLoading() const {
  _loading->SetState(true);
  _emptyRanking->SetState(true);
}

void EventRankingList::Show(const std::shared_ptr<Model::Ranking>& ranking) const {
  const bool isFilled = ranking && ranking->PositionsCount() > 0;
  if (isFilled) _grid->Setup(RankingItems(*ranking));
  _playerSlot->Setup(ranking, *_grid->Grid());
  _emptyRanking->SetState(isFilled);
  _loading->SetState(false);
}

void EventRankingList::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_grid, _playerSlot, _loading, _emptyRanking));
}

// The player is usually in the third row. If fewer than two players are above him, he is in a
// higher row, and if nobody is below him, he is in the last row.
float BattleEventRankingPreviewAnimation::RowOfPlayer(float place, int32_t players) {
  const float towardsEnd = std::clamp(place - static_cast<float>(players - 2), 0.0F, 1.0F);
  return std::min(place, 2 + towardsEnd);
}

void BattleEventRankingPreviewAnimation::Show(const std::shared_ptr<Model::Ranking>& ranking) {
  _player = ranking ? ranking->GetPlayerPosition() : nullptr;
  _rivals = ranking ? ranking->AllPositions() : decltype(_rivals)();
  std::erase_if(_rivals, [](const auto& position) { return position->IsCurrentPlayer(); });
  if (_player) return SetPlace(static_cast<float>(_player->Index() - 1));
  // If the player isn't in the ranking, only the first place is shown.
  ShowRow(*_firstPlace, _rivals.empty() ? nullptr : _rivals.front(), 0, 0);
  _playerSlot->Setup(nullptr);
  for (const auto& slot : _others)
    slot->Setup(nullptr);
}

float BattleEventRankingPreviewAnimation::ShowBefore(const std::shared_ptr<Model::Ranking>& ranking,
                                                     int32_t lastPosition) {
  Show(ranking);
  const float place =
      std::min(static_cast<float>(lastPosition), static_cast<float>(_rivals.size()));
  SetPlace(place);
  return place;
}

void BattleEventRankingPreviewAnimation::UpdateRanking(
    const std::shared_ptr<Model::Ranking>& ranking, int32_t lastPosition,
    Base::Callback<void()> onFinish) {
  const float from = ShowBefore(ranking, lastPosition);
  const auto to = static_cast<float>(_player->Index() - 1);
  _move = Platform::Tween::Property(
              *this, [from](const auto&) { return from; },
              [](auto& animation, float place) { animation.SetPlace(place); }, to,
              std::min(std::abs(to - from) * kSecondsForAPlace + kSecondsForAPlace, kLongestMove))
              .SetDelay(kDelay)
              .SetEase(Platform::Ease::InOutCubic)
              .OnComplete({this, [this, hasClimbed = to < from, onFinish = std::move(onFinish)] {
                             if (hasClimbed) PlaySound(Sounds::LevelUp);
                             onFinish();
                           }});
}

// Moves all rows so that the player is at `place`. A rival above the player is at his index in
// `_rivals`. A rival below the player is one place further down, because `_rivals` doesn't contain
// the player. While the player passes a rival, the rival moves from one place to the other. The
// player's visible score never exceeds that of the rival above him.
void BattleEventRankingPreviewAnimation::SetPlace(float place) {
  _place = place;
  const float hidden = place - RowOfPlayer(place, static_cast<int32_t>(_rivals.size() + 1));
  ShowRow(*_playerSlot, _player, place, place - hidden);
  const auto above = static_cast<size_t>(std::lround(place));
  const uint64_t score = _player->Data().Score();
  _playerSlot->SetupScore(above == 0 ? score : std::min(score, _rivals[above - 1]->Data().Score()));
  const auto placeOf = [place](size_t rival) {
    const auto own = static_cast<float>(rival);
    return own + std::clamp(own + 1 - place, 0.0F, 1.0F);
  };
  ShowRow(*_firstPlace, _rivals.empty() ? nullptr : _rivals.front(), placeOf(0), placeOf(0));
  for (const auto& slot : _others)
    slot->Object().SetActive(false);
  const size_t first = std::max(static_cast<int32_t>(hidden), 1);
  const size_t end = std::min(first + _others.size(), _rivals.size());
  for (size_t i = first; i < end; ++i) {
    const float row = placeOf(i) - hidden;
    if (row > 0 && row < kRowCount)
      ShowRow(*_others[i % _others.size()], _rivals[i], placeOf(i), row);
  }
}

void BattleEventRankingPreviewAnimation::ShowRow(
    EventRankingSlotBehaviour& slot, const PlayerRankingSlotBehaviour::Position& position,
    float place, float row) const {
  slot.Object().SetActive(true);
  if (slot.PlayerRankingSlotData() != position) slot.Setup(position);
  if (!position) return;
  slot.SetupPosition(static_cast<int32_t>(std::lround(place)) + 1);
  Platform::RectTransform& rectangle = *slot.Transform().AsRectangle();
  rectangle.SetAnchoredPosition({rectangle.AnchoredPosition().X, -row * kRowHeight});
}

// An interrupted move counts as finished.
void BattleEventRankingPreviewAnimation::CustomOnDisable() {
  _move.Kill();
  SceneObject::CustomOnDisable();
}

void BattleEventRankingPreviewAnimation::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_firstPlace, _playerSlot, _others));
}

void BattleEventRankingPreview::CustomAwake() {
  SceneObject::CustomAwake();
  Services().DataRoot()->RankingsCache().DataUpdatedEvent.SubscribeOnceAsWeak(
      {this, [this](const Ostrel::Core::EventArgs&) { UpdateRanking(false); }});
}

void BattleEventRankingPreview::Setup(const EventPointer& event) {
  _playerEvent = event;
  _isAnswered = false;
  _waitingForResponse = false;
  _loading->SetState(true);
  UpdateRanking(true);
}

void BattleEventRankingPreview::SetHeld(bool isHeld) {
  _isHeld = isHeld;
  if (!isHeld) UpdateRankingPreview();
}

void BattleEventRankingPreview::OnApplicationFocus(bool hasFocus) {
  if (hasFocus) UpdateRanking(true);
}

void BattleEventRankingPreview::UpdateRanking(bool sendRequest) {
  if (!_playerEvent || !_playerEvent->HaveReference()) return;
  if (_waitingForResponse || _animation->IsAnimating()) return;
  _waitingForResponse = sendRequest;
  FindRanking(_playerEvent,
              {this,
               [this, sendRequest](const std::shared_ptr<Model::Ranking>& ranking) {
                 _waitingForResponse = false;
                 if (!ranking && !sendRequest) return;  // the server hasn't answered yet
                 _ranking = ranking;
                 _isAnswered = true;
                 UpdateRankingPreview();
               }},
              sendRequest);
}

void BattleEventRankingPreview::UpdateRankingPreview() {
  if (!_isAnswered || _animation->IsAnimating()) return;
  _loading->SetState(false);
  _emptyRanking->SetState(_ranking && _ranking->PositionsCount() > 0);
  const auto progress = _playerEvent->Data()->Progress();
  const int32_t last = progress ? progress->LastPlayerRankingPosition() : -1;
  const int32_t position = _ranking ? _ranking->CurrentPlayerPosition() - 1 : -1;
  if (!progress || !progress->ShowRankingAnimation || last < 0 || position < 0 ||
      position == last) {
    return _animation->Show(_ranking);
  }
  if (_isHeld) {
    _animation->ShowBefore(_ranking, last);
    return;
  }
  progress->ShowRankingAnimation = false;
  progress->SetLastPlayerRankingPosition(position);  // a later animation starts at this place
  _animation->UpdateRanking(_ranking, last, {this, [this] { UpdateRanking(false); }});
}

void BattleEventRankingPreview::ShowRanking() {
  Open(BattleEventRankingPopupConfig{_playerEvent});
}

void BattleEventRankingPreview::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_animation, _loading, _emptyRanking));
  fields.Press("ShowRanking", &BattleEventRankingPreview::ShowRanking);
}

}  // namespace Brannick::Ui
