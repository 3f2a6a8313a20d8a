#include "screens/events/best_score_containers.h"

#include <algorithm>

#include "app/contract/service_locator.h"
#include "base/number_text.h"
#include "data/root/data_root.h"
#include "model/events/events.h"
#include "model/events/events_progress.h"
#include "model/events/fight_events.h"
#include "model/levels/levels.h"
#include "model/player/player_records.h"
#include "model/texts/string_formatter.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/grid_cells.h"
#include "platform/ui/label.h"
#include "screens/events/battle_event_ranking.h"
#include "ui/toolkit/lists/loop_grid.h"
#include "ui/toolkit/lists/virtual_grid_layout_group.h"
#include "ui/toolkit/scrolling/scroll_rect_ex.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<BestScoreEventTabButton, BestScoreEventContainer,
                           BestScoreEventStagesContainer, BestScoreEventRankingContainer,
                           BestScoreStagesGridCollectionSlot>
    registered;
const Platform::Registered<BestScoreStagesGridCollection> stages("BestScoreStagesGridCollection");
const Platform::DefaultClass<BestScoreEventContainer, BestScoreEventStagesContainer> firstPage;

}  // namespace

void BestScoreEventContainer::CustomAwake() {
  TabInstanceGeneric::CustomAwake();
  if (!_eventPanel) return;
  _eventPanel->RankingUpdatedEvent.SubscribeOnceAsWeak(
      {this, &BestScoreEventContainer::OnRankingsUpdated});
}

void BestScoreEventContainer::Setup(const EventPointer& event) {
  _playerEvent = event;
  _eventData = Model::DataOf<Model::BestScoreEventData>(event);
}

void BestScoreEventContainer::Describe(Platform::Fields& fields) {
  TabInstanceGeneric::Describe(fields);
  fields.Above(FIELDS(_eventPanel));
}

void BestScoreStagesGridCollectionSlot::SetupItem(const ConfigPointer&, const ItemPointer& level) {
  _switch->SetState(_panel->GetLevelState(*level));
  _label->SetText(Base::ToText(level->GetLevelNoToDisplay()));
  _cost->SetText(Base::ToText(level->EnergyCost()));
  const auto record = level->GetPlayerLevel();
  _score->SetText(
      Model::StringFormatter::FormatLongNumber(record ? record->Data().BestScore() : 0));
}

void BestScoreStagesGridCollectionSlot::Describe(Platform::Fields& fields) {
  BasicGridCollectionSlot::Describe(fields);
  fields.Above(FIELDS(_panel));
  fields(FIELDS(_switch, _label, _score, _cost));
  fields.Press("OnClickFight", &BestScoreStagesGridCollectionSlot::OnClickFight);
}

void BestScoreEventStagesContainer::Setup(const EventPointer& event) {
  BestScoreEventContainer::Setup(event);
  if (!EventData()) return;
  const auto stages = GetLevels(*EventData());
  _grid->Setup(stages);
  ScrollToCurrent(stages);
  ShowScore();
  RefreshRankingPosition(nullptr);
}

// Counts up from the score that was shown last.
void BestScoreEventStagesContainer::ShowScore() {
  const auto progress = EventData()->Progress();
  const auto show = [this](int64_t score) {
    _score->SetText(Model::StringFormatter::FormatLongNumber(score));
  };
  if (!progress) return show(0);
  const uint64_t score = progress->CurrentScore();
  _counterAnimation.SetCurrentAmount(static_cast<int64_t>(progress->PreviousScore()));
  show(_counterAnimation.CurrentAmount());
  _counterAnimation.Update(static_cast<int64_t>(score), 1, {.OnUpdate = show});
  progress->SetPreviousScore(score);
}

// Puts the last finished stage at the top, as far as the list can scroll.
void BestScoreEventStagesContainer::ScrollToCurrent(const Stages& stages) const {
  const auto done = std::ranges::count_if(
      stages, [&](const auto& stage) { return stage->LevelNo() < EventData()->MaxLevelNo(); });
  auto& grid = *_grid->Grid();
  const Platform::GridShape shape = grid.VirtualGrid().Shape();
  const float hidden = grid.Scroll().ContentBounds().Height - grid.Scroll().ViewBounds().Height;
  const float above = static_cast<float>(done - 1) * (shape.CellSize.Y + shape.Spacing.Y);
  const float part = hidden > 0 ? std::clamp(above / hidden, 0.0F, 1.0F) : 0;
  grid.Scroll().SetNormalizedPosition(1 - part, Platform::Axis::Vertical);
}

BestScoreEventStagesContainer::Stages BestScoreEventStagesContainer::GetLevels(
    const Model::BestScoreEventData& event) {
  const auto levels = Services().DataRoot()->Levels().GetLevelsByType(event.LevelType());
  if (!levels) return {};
  Stages stages(levels->Data().begin(), levels->Data().end());
  // An event for new players only has the stages in its own block of level numbers, such as 100 to
  // 199.
  std::erase_if(stages, [&](const auto& level) {
    return event.IsNewbie() && level->LevelNo() / 100U != event.NewbieFixedOrder();
  });
  return stages;
}

void BestScoreEventStagesContainer::RefreshRankingPosition(const Model::Ranking* ranking) const {
  const int32_t position = ranking ? std::max(ranking->CurrentPlayerPosition(), 0) : 0;
  _position->SetText(position > 0 ? Base::ToText(position) : "");
  _positionSwitch->SetState(std::min(position, kPositionStateCount - 1));
}

void BestScoreEventStagesContainer::Describe(Platform::Fields& fields) {
  BestScoreEventContainer::Describe(fields);
  fields(FIELDS(_grid, _score, _position, _positionSwitch));
}

void BestScoreEventRankingContainer::Setup(const EventPointer& event) {
  BestScoreEventContainer::Setup(event);
  _ranking->ShowLoading();
}

void BestScoreEventRankingContainer::OnRankingsUpdated(const RankingUpdatedArgs& args) {
  _ranking->Show(args.Ranking);
}

void BestScoreEventRankingContainer::Describe(Platform::Fields& fields) {
  BestScoreEventContainer::Describe(fields);
  fields(FIELDS(_ranking));
}

}  // namespace Brannick::Ui
