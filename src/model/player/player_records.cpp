/*
 * Registers four caches of player records and holds the logic for messages and awaiting rewards.
 * Messages copy two flags out of their row so that the client can change them, while a reward's
 * type is parsed from the row's text whenever it is asked for.
 */
#include "model/player/player_records.h"

#include "services/log/glog.h"

namespace Brannick::Model {
namespace {

const Data::RegisteredObject<PlayerFriendsCache> registeredFriends;
const Data::RegisteredObject<PlayerLevelsCache> registeredLevels;
const Data::RegisteredObject<AwaitingRewardsCache> registeredRewards;
const Data::RegisteredObject<HomeComicCloudsCache> registeredClouds;

}  // namespace

void PlayerMessage::UpdateData(Data::DataRoot& dataRoot, const Tables::PlayerMessageRef& row) {
  // If the base class returns false, the flags keep the values set on the client.
  if (!RowWrapper::UpdateData(dataRoot, row)) return;
  _isRead = row.IsRead();
  _isTaken = row.IsTaken();
}

bool PlayerMessage::HaveRewards() const {
  const Tables::PlayerMessageRef& row = Data();
  // A slot counts only with both an item and an amount: item 7 with amount 0 is no reward.
  return (row.Item1() != 0 && row.Amount1() != 0) || (row.Item2() != 0 && row.Amount2() != 0) ||
         (row.Item3() != 0 && row.Amount3() != 0) || (row.Item4() != 0 && row.Amount4() != 0);
}

std::optional<std::string_view> AwaitingRewardsTypeExtensions::ToFlatbufferString(
    AwaitingRewardsType type) {
  switch (type) {
    case AwaitingRewardsType::Event:
      return "Event";
    case AwaitingRewardsType::PvP:
      return "PvP";
    default:
      return std::nullopt;
  }
}

AwaitingRewardsType AwaitingRewardsTypeExtensions::FromString(std::string_view text) {
  // Compares against ToFlatbufferString, so a new type needs a case there and an entry in this
  // list.
  for (const AwaitingRewardsType type : {AwaitingRewardsType::Event, AwaitingRewardsType::PvP}) {
    if (ToFlatbufferString(type) == text) return type;
  }
  GLog::Warning("Was unable to parse Awaiting Reward Type string, value: " + std::string(text));
  return AwaitingRewardsType::Unknown;
}

Tables::PvpLeague PlayerAwaitingReward::PvpLeague() const {
  const auto league = Base::ParseEnum<Tables::PvpLeague>(Data().League().value_or(""));
  return Type() == AwaitingRewardsType::PvP && league ? *league : Tables::PvpLeague::None;
}

std::vector<std::shared_ptr<PlayerAwaitingReward>> AwaitingRewardsCache::GetAll(
    AwaitingRewardsType type) {
  std::vector<std::shared_ptr<PlayerAwaitingReward>> rewards;
  // Rewards whose text can't be parsed have this type too, and the early return keeps them out of
  // the result.
  if (type == AwaitingRewardsType::Unknown) return rewards;
  for (const auto& [id, reward] : Data()) {
    if (reward->Type() == type) rewards.push_back(reward);
  }
  return rewards;
}

}  // namespace Brannick::Model
