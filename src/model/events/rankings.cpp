/*
 * Turns ranking tables and reward rows into objects that screens can show. A received ladder
 * reaches UpdateCache either through OnDataUpdated or through the answer to GetRanking's request,
 * and Ranking::Update then rebuilds the list of positions. RankingsCache keeps one Ranking per key
 * and changes it in place, while the positions in it are replaced by new objects each time. The
 * reward classes don't use this cache: they pick the reward for a place or a range and convert it
 * to slots.
 */
#include "model/events/rankings.h"

#include <algorithm>

#include "app/contract/send.h"
#include "base/ordered_map.h"
#include "data/tables/player/player.h"
#include "model/events/arena.h"
#include "model/player/current_player.h"
#include "net/requests/event_requests.h"

namespace Brannick::Model {
namespace {

const Data::RegisteredObject<RankingsCache> registered;

}  // namespace

int64_t PlayerRankingSlotData::PvPId() const {
  return _data.PlayerId() != 0 ? static_cast<int64_t>(_data.PlayerId()) : _data.AId();
}

// AId isn't compared, so two opponents without a player id count as the same if their place,
// score, name and avatar match.
bool PlayerRankingSlotData::IsSame(const PlayerRankingSlotData* other) const {
  return other && _index == other->_index && _data.PlayerId() == other->_data.PlayerId() &&
         _data.Score() == other->_data.Score() && _data.PlayerName() == other->_data.PlayerName() &&
         _data.AvatarFile() == other->_data.AvatarFile();
}

void Ranking::Update(const Data::DataRoot& dataRoot, const Tables::RankingLadder& ladder) {
  const uint64_t playerId = dataRoot.CurrentPlayer().Get().Id();
  _data = ladder;
  _positions.clear();
  for (const Tables::LadderPosition& position : ladder.Ladder()) {
    // PositionsCount() is read before the new position is added, so the first one gets index 1.
    // Positions that callers got before this update keep their old data.
    _positions.push_back(std::make_shared<PlayerRankingSlotData>(position, PositionsCount() + 1,
                                                                 position.PlayerId() == playerId));
  }
}

Ranking::Position Ranking::GetPosition(int64_t index) const {
  return index >= 1 && index <= std::ssize(_positions) ? _positions[index - 1] : nullptr;
}

Ranking::Position Ranking::GetPlayerPosition() const {
  const auto found = std::ranges::find_if(
      _positions, [](const Position& position) { return position->IsCurrentPlayer(); });
  return found == _positions.end() ? nullptr : *found;
}

int32_t Ranking::CurrentPlayerPosition() const {
  const Position player = GetPlayerPosition();
  return player ? player->Index() : -1;
}

bool Ranking::IsPlayerOnLastPosition() const {
  const Position player = GetPlayerPosition();
  return player && player->Index() == PositionsCount();
}

Ranking::Position Ranking::GetPositionAroundPlayer(int32_t offset) const {
  const Position player = GetPlayerPosition();
  // Adds in 64 bits so that a large offset can't overflow. With 10 positions and the player at 10,
  // an offset of 1 asks for 11 and gives null.
  return player ? GetPosition(int64_t{player->Index()} + offset) : nullptr;
}

Tables::PvpLeague Ranking::PvpLeague() const {
  // A missing league and an unknown name both end up as None.
  return Base::ParseEnum<Tables::PvpLeague>(_data.MainLeague().value_or(""))
      .value_or(Tables::PvpLeague::None);
}

RankingsCache::RankingsCache(Data::DataRoot& dataRoot) : _dataRoot(dataRoot) {
  dataRoot.DataUpdatedEvent.SubscribeOnceAsWeak({this, &RankingsCache::OnDataUpdated});
}

void RankingsCache::OnDataUpdated(const Data::DataUpdatedEventArgs& args) {
  // The cache is updated first, so whoever handles the event already finds the new ranking.
  if (args.WasTypeUpdated<Tables::RankingLadder>()) UpdateCache(_dataRoot.RankingLadder());
  DataUpdatedEvent.Invoke({});
}

// Rankings from the server only contain the lower 32 bits of the event's id.
RankingsCache::Key RankingsCache::Normalized(Key key) {
  // For example, 4294967301 (2^32 + 5) becomes 5. Ids that differ only in the upper bits share one
  // entry.
  if (key.EventId) key.EventId = static_cast<uint32_t>(*key.EventId);
  return key;
}

RankingsCache::RankingPointer RankingsCache::GetRanking(const Key& key) const {
  const auto found = _rankings.find(Normalized(key));
  return found == _rankings.end() ? nullptr : found->second;
}

void RankingsCache::GetRanking(const Key& key, ServiceLocator& services, const OnFinish& onFinish,
                               bool sendRequest) {
  if (const RankingPointer known = GetRanking(key)) onFinish(known);
  if (!sendRequest) return;
  Send<Net::GetRankingRequest>(services, this, key.Type, key.EventId, key.League)
      .Finally([this, key, onFinish](const FlatBuffersNetworkResponse& answer) {
        // A received ladder is passed on whatever its key is. UpdateCache stores it under its own
        // event and league, so GetRanking(key) might not find it if the request left them out.
        const bool hasLadder = answer.WasTypeUpdated<Tables::RankingLadder>();
        onFinish(hasLadder ? UpdateCache(_dataRoot.RankingLadder()) : GetRanking(key));
      });
}

void RankingsCache::ClearRanking(const Key& key) {
  _rankings.erase(Normalized(key));
}

RankingsCache::RankingPointer RankingsCache::UpdateCache(const Tables::RankingLadder& ladder) {
  const Key key{.Type = ladder.Type(), .EventId = ladder.EventId(), .League = ladder.League()};
  RankingPointer& ranking = _rankings[key];
  if (!ranking) ranking = std::make_shared<Ranking>();
  ranking->Update(_dataRoot, ladder);
  return ranking;
}

EventRankingData::EventRankingData(EventSource event) : EventDataComponent(std::move(event)) {
  for (const Tables::RankingReward& reward : _event.Row.Rewards())
    _rewards.emplace_back(reward);
}

const RankingRewardData* EventRankingData::GetRankingReward(int32_t position) const {
  const auto found = std::ranges::find_if(_rewards, [&](const RankingRewardData& reward) {
    // Both ends belong to the range: one from 4 to 10 covers place 10 but not 11. If ranges
    // overlap, the first one wins.
    return reward.Data().PlaceMin() <= position && position <= reward.Data().PlaceMax();
  });
  return found == _rewards.end() ? nullptr : &*found;
}

RewardsRankingSlotData RewardsRankingSlotData::ForRange(League currentLeague,
                                                        int32_t rewardsRangeIndex) {
  const auto& ranges = currentLeague->RankingRewardRanges();
  std::optional<Tables::RankingReward> reward;
  if (rewardsRangeIndex >= 0 && rewardsRangeIndex < std::ssize(ranges)) {
    reward = ranges[rewardsRangeIndex];
  }
  return {std::move(currentLeague), std::move(reward)};
}

RewardsRankingSlotData RewardsRankingSlotData::ForPlace(League currentLeague,
                                                        uint16_t positionInRanking) {
  // Needs a statement of its own. Braces are evaluated from left to right, so the league would be
  // moved away before it's asked for the reward.
  auto reward = currentLeague->GetRewardsForPlace(positionInRanking);
  return {std::move(currentLeague), std::move(reward)};
}

RewardsRankingSlotData::LeagueModifier RewardsRankingSlotData::Modifier() const {
  // If both flags are set, they cancel each other out, just as if neither were.
  if (!_reward || _reward->Promotion() == _reward->Degradation()) return LeagueModifier::None;
  return _reward->Promotion() ? LeagueModifier::Promote : LeagueModifier::Degrade;
}

std::optional<uint64_t> RewardsRankingSlotData::ModifiedLeagueImageId() const {
  const LeagueModifier modifier = Modifier();
  if (modifier == LeagueModifier::None) return std::nullopt;
  const League league = modifier == LeagueModifier::Promote ? _currentLeague->NextLeague()
                                                            : _currentLeague->PreviousLeague();
  return league ? std::optional(league->ImageId()) : std::nullopt;
}

std::vector<RewardEntrySlot> RewardsRankingSlotData::Rewards() const {
  std::vector<RewardEntrySlot> rewards;
  if (!_reward) return rewards;
  for (const Tables::ItemPair& item : _reward->RewardItems())
    rewards.push_back(RewardEntrySlot::From(item));
  Base::OrderedMap<uint16_t, uint32_t> heroes;
  // The row lists a hero once per copy: 7, 7, 9 becomes two of hero 7 and one of hero 9.
  for (const uint32_t hero : _reward->RewardHeroes())
    ++heroes[static_cast<uint16_t>(hero)];
  for (const auto& [hero, amount] : heroes)
    rewards.push_back({.HeroTemplateId = hero, .Amount = amount});
  return rewards;
}

std::pair<uint32_t, uint32_t> RewardsRankingSlotData::PlacesRange() const {
  // Places start at 1, so this also makes IsTopInLeague false when there is no reward.
  if (!_reward) return {0, 0};
  return {_reward->PlaceMin(), _reward->PlaceMax()};
}

}  // namespace Brannick::Model
