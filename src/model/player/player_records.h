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

// Small classes for records of the player, such as his friends and messages.
namespace Brannick::Model {

class PlayerFriend final : public RowWrapper<PlayerFriend, Tables::PlayerFriendRef> {};
struct PlayerFriendsCache final : Data::DictionaryDataCache<Tables::PlayerFriendRef, PlayerFriend> {
  explicit PlayerFriendsCache(Data::DataRoot& dataRoot) : DictionaryDataCache(dataRoot) {}
};

class PlayerLevel final : public RowWrapper<PlayerLevel, Tables::PlayerLevelRef> {};
struct PlayerLevelsCache final : Data::DictionaryDataCache<Tables::PlayerLevelRef, PlayerLevel> {
  explicit PlayerLevelsCache(Data::DataRoot& dataRoot) : DictionaryDataCache(dataRoot) {}
};

// A message in the player's mailbox.
class PlayerMessage final : public RowWrapper<PlayerMessage, Tables::PlayerMessageRef> {
 public:
  void UpdateData(Data::DataRoot& dataRoot, const Tables::PlayerMessageRef& row);

  // SetIsRead and SetIsTaken take effect at once. The next record from the server overwrites their
  // values.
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

// The source of a reward that the player can still claim.
enum class AwaitingRewardsType : int32_t { Unknown, Event, PvP };

struct AwaitingRewardsTypeExtensions {
  // The server's name for the type, or nullopt for an unknown type.
  static std::optional<std::string_view> ToFlatbufferString(AwaitingRewardsType type);
  static AwaitingRewardsType FromString(std::string_view text);
};

class PlayerAwaitingReward final
    : public RowWrapper<PlayerAwaitingReward, Tables::PlayerAwaitingRewardRef> {
 public:
  AwaitingRewardsType Type() const {
    return AwaitingRewardsTypeExtensions::FromString(Data().Type().value_or(""));
  }
  // The league and the day of a reward from the arena. For other rewards, None and 0.
  Tables::PvpLeague PvpLeague() const;
  uint32_t PvpDay() const { return Type() == AwaitingRewardsType::PvP ? Data().SourceId() : 0; }
};

class AwaitingRewardsCache final
    : public Data::DictionaryDataCache<Tables::PlayerAwaitingRewardRef, PlayerAwaitingReward> {
 public:
  explicit AwaitingRewardsCache(Data::DataRoot& dataRoot) : DictionaryDataCache(dataRoot) {}

  // Returns nothing for the unknown type.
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
