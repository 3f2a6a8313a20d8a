#include "ui/cards/rankings/ranking_rows.h"

#include "app/contract/service_locator.h"
#include "base/number_text.h"
#include "data/root/data_root.h"
#include "model/events/events.h"
#include "model/player/current_player_services.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/label.h"
#include "platform/ui/rect_transform.h"
#include "ui/cards/rewards/reward_cards.h"
#include "ui/toolkit/heroes/hero_cards.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/lists/loop_grid.h"
#include "ui/toolkit/scrolling/scroll_rect_ex.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<PlayerRankingSlotBehaviour, EventRankingSlotBehaviour,
                           BattleEventRankingGridCollectionSlot>
    registered;
const Platform::Registered<RankingGridCollection> rankings("RankingGridCollection");
const Platform::Registered<CurrentPlayerRankingSlotBehaviour> ownRow(
    "CurrentPlayerRankingSlotBehaviour");

constexpr int32_t kMedalCount = 3;
// How much of a row's height can be cut off while the row still counts as visible, in units of the
// layout.
constexpr float kSmallestCut = 1;

std::vector<Model::RewardEntrySlot> RewardsOf(int32_t position) {
  const auto& services = SceneObject::Services();
  const auto event = services.DataRoot()->EventsCache().GetEvent(
      services.CurrentPlayer()->CurrentBattleEventId().value_or(0));
  const auto ranking = event ? event->GetComponent<Model::EventRankingData>() : nullptr;
  const auto* const row = ranking ? ranking->GetRankingReward(position) : nullptr;
  std::vector<Model::RewardEntrySlot> rewards;
  if (!row) return rewards;
  for (const uint32_t hero : row->Heroes())
    rewards.push_back({.HeroTemplateId = static_cast<uint16_t>(hero), .Amount = 1});
  for (const auto& item : row->Items())
    rewards.push_back(Model::RewardEntrySlot::From(item));
  return rewards;
}

}  // namespace

// Turns off markup in the name, because players choose their own names.
void PlayerRankingSlotBehaviour::CustomAwake() {
  RankingSlotBehaviour::CustomAwake();
  _name->SetRichText(false);
}

void PlayerRankingSlotBehaviour::Setup(const Position& position) {
  _shown = position;
  _isActiveSwitch->SetState(position != nullptr);
  if (!position) return;
  _isCurrentPlayerSwitch->SetState(position->IsCurrentPlayer());
  SetupPosition(position->Index());
  SetupScore(position->Data().Score());
  _name->SetText(std::string(position->Data().PlayerName().value_or("")));
  _avatar->Setup(position->Data().AvatarFile());
}

void PlayerRankingSlotBehaviour::SetupPosition(int32_t position) const {
  _positionSwitch->SetState(position <= kMedalCount ? position : 0);
  if (_position) _position->SetText(Base::ToText(position));
  if (_formattedPosition) _formattedPosition->SetText({position});
}

void PlayerRankingSlotBehaviour::SetupScore(uint64_t score) const {
  _score->SetText(Base::ToText(score));
}

void PlayerRankingSlotBehaviour::Describe(Platform::Fields& fields) {
  RankingSlotBehaviour::Describe(fields);
  fields(FIELDS(_isActiveSwitch, _isCurrentPlayerSwitch, _position, _name, _score, _avatar,
                _positionSwitch));
  fields.Optional(FIELDS(_formattedPosition));
}

void EventRankingSlotBehaviour::Setup(const Position& position) {
  PlayerRankingSlotBehaviour::Setup(position);
  std::vector<Model::RewardEntrySlot> rewards;
  if (position) rewards = RewardsOf(position->Index());
  ShowOnCards(rewards, _rewards);
}

void EventRankingSlotBehaviour::Describe(Platform::Fields& fields) {
  PlayerRankingSlotBehaviour::Describe(fields);
  fields(FIELDS(_rewards));
}

void BattleEventRankingGridCollectionSlot::SetupItem(const ConfigPointer&,
                                                     const ItemPointer& item) {
  const auto player = std::dynamic_pointer_cast<Model::PlayerRankingSlotData>(item);
  if (player || !item) _slot->Setup(player);
}

void BattleEventRankingGridCollectionSlot::Describe(Platform::Fields& fields) {
  BasicGridCollectionSlot::Describe(fields);
  fields(FIELDS(_slot));
}

RankingGridCollection::Items RankingItems(const Model::Ranking& ranking) {
  return {ranking.AllPositions().begin(), ranking.AllPositions().end()};
}

void CurrentPlayerRankingSlotBase::CustomAwake() {
  SceneObject::CustomAwake();
  _playerSlotSwitch->SetState(false);
}

void CurrentPlayerRankingSlotBase::Setup(const std::shared_ptr<Model::Ranking>& ranking,
                                         LoopGrid& list) {
  PlayerSlot().Setup(ranking ? ranking->GetPlayerPosition() : nullptr);
  _list = &list;
  for (auto* const changes :
       {&list.ItemsAnchoredPositionsChangedEvent, &list.ItemsActiveChangedEvent}) {
    changes->SubscribeOnceAsWeak({this, &CurrentPlayerRankingSlotBase::OnListChanged});
  }
  _rows.clear();
  _isListKnown = false;
}

void CurrentPlayerRankingSlotBase::OnUpdate() {
  if (!_isListKnown) UpdatePlayerSlot();
  _playerSlotSwitch->SetState(IsPlayerBelowView());
}

void CurrentPlayerRankingSlotBase::UpdatePlayerSlot() {
  _isListKnown = true;
  _rows.clear();
  if (!_list) return;
  for (const auto* const element : _list->Elements()) {
    if (auto* const row = element->GetInChildren<PlayerRankingSlotBehaviour>())
      _rows.push_back(row);
  }
}

bool CurrentPlayerRankingSlotBase::IsPlayerBelowView() const {
  const auto& player = PlayerSlot().PlayerRankingSlotData();
  bool isAnyShown = false;
  bool isPlayerInView = false;
  for (const auto& row : _rows) {
    const auto position = row ? row->PlayerRankingSlotData() : nullptr;
    if (!position) continue;
    isAnyShown = true;
    if (player && position->Index() > player->Index()) return false;
    if (!position->IsCurrentPlayer()) continue;
    const Platform::RectTransform& view = _list->Scroll().Viewport();
    const Platform::Rect place = row->Transform().AsRectangle()->BoundsIn(view);
    isPlayerInView =
        place.Y > view.Rect().Y - kSmallestCut && place.Top() < view.Rect().Top() + kSmallestCut;
  }
  return isAnyShown && !isPlayerInView;
}

void CurrentPlayerRankingSlotBase::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_playerSlotSwitch));
}

}  // namespace Brannick::Ui
