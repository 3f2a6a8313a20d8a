#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string_view>
#include <vector>

#include "data/root/data_cache.h"
#include "data/tables/player/level_progress.h"
#include "data/tables/player/progress.h"
#include "data/tables/player/social_and_shop.h"
#include "data/tables/static/arena_and_spins.h"
#include "data/tables/static/texts.h"
#include "model/records/row_wrapper.h"

// Records of the player that need little more than their type.
namespace Brannick::Model {

class PlayerFriend final : public RowWrapper<PlayerFriend, Tables::PlayerFriendRef> {};
struct PlayerFriendsCache final : Data::DictionaryDataCache<Tables::PlayerFriendRef, PlayerFriend> {
  explicit PlayerFriendsCache(Data::DataRoot& dataRoot) : DictionaryDataCache(dataRoot) {}
};

class PlayerLevel final : public RowWrapper<PlayerLevel, Tables::PlayerLevelRef> {};
struct PlayerLevelsCache final : Data::DictionaryDataCache<Tables::PlayerLevelRef, PlayerLevel> {
  explicit PlayerLevelsCache(Data::DataRoot& dataRoot) : DictionaryDataCache(dataRoot) {}
};

// A letter.
class PlayerMessage final : public RowWrapper<PlayerMessage, Tables::PlayerMessageRef> {
 public:
  void UpdateData(Data::DataRoot& dataRoot, const Tables::PlayerMessageRef& row);

  // These two hold at once, until the server says otherwise.
  bool IsRead() const { return _isRead; }
  void SetIsRead(bool isRead) { _isRead = isRead; }
  bool IsTaken() const { return _isTaken; }
  void SetIsTaken(bool isTaken) { _isTaken = isTaken; }

  bool HaveRewards() const;
  bool CanBeTaken() const { return !_isTaken && HaveRewards(); }

 private:
  bool _isRead = false;
  bool _isTaken = false;
};

// Where a reward comes from that waits to be claimed.
enum class AwaitingRewardsType : int32_t { Unknown, Event, PvP };

struct AwaitingRewardsTypeExtensions {
  // As the server writes it; nothing for an unknown type.
  static std::optional<std::string_view> ToFlatbufferString(AwaitingRewardsType type);
  static AwaitingRewardsType FromString(std::string_view text);
};

class PlayerAwaitingReward final
    : public RowWrapper<PlayerAwaitingReward, Tables::PlayerAwaitingRewardRef> {
 public:
  AwaitingRewardsType Type() const {
    return AwaitingRewardsTypeExtensions::FromString(Data().Type().value_or(""));
  }
  // Where and when it was won in the arena; no league, and 0, for other rewards.
  Tables::PvpLeague PvpLeague() const;
  uint32_t PvpDay() const { return Type() == AwaitingRewardsType::PvP ? Data().SourceId() : 0; }
};

class AwaitingRewardsCache final
    : public Data::DictionaryDataCache<Tables::PlayerAwaitingRewardRef, PlayerAwaitingReward> {
 public:
  explicit AwaitingRewardsCache(Data::DataRoot& dataRoot) : DictionaryDataCache(dataRoot) {}

  // None of the unknown type.
  std::vector<std::shared_ptr<PlayerAwaitingReward>> GetAll(AwaitingRewardsType type);
  bool HasAwaitingRewards(AwaitingRewardsType type) { return !GetAll(type).empty(); }

 private:
  bool ShouldSkipDataObject(const Tables::PlayerAwaitingRewardRef& reward) const override {
    return reward.IsDeleted();
  }
};

// What a hero says on the home screen.
class HomeComicCloud final : public RowWrapper<HomeComicCloud, Tables::StaticHomeComicCloudEntity> {
};
struct HomeComicCloudsCache final
    : Data::ArrayDataCache<Tables::StaticHomeComicClouds, HomeComicCloud,
                           &Tables::StaticHomeComicCloudEntity::Id> {
  explicit HomeComicCloudsCache(Data::DataRoot& dataRoot) : ArrayDataCache(dataRoot) {}
};

}  // namespace Brannick::Model
