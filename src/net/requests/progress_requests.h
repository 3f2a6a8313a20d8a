#pragma once

#include "data/tables/player/progress.h"
#include "data/tables/player/rewards.h"
#include "data/tables/player/social_and_shop.h"
#include "data/tables/static/quests.h"
#include "net/requests/api_request.h"

// Requests about missions, quests, milestones and rewards.
namespace Brannick::Net {

struct StartMissionRequest : ApiGetRequest {
  StartMissionRequest(const ILogin& login, uint64_t missionId, const std::vector<uint64_t>& heroIds,
                      bool isAutoFilled)
      : ApiGetRequest(
            login, "api/missions/start/",
            {{"mission_id", missionId}, {"heroes", heroIds}, {"is_autofilled", isAutoFilled}},
            Blocking::Yes) {}
};

struct ClaimMissionRequest : ApiGetRequest {
  ClaimMissionRequest(const ILogin& login, uint64_t missionId)
      : ApiGetRequest(login, "api/missions/claim/", {{"mission_id", missionId}}, Blocking::Yes) {}
};

struct SkipMissionRequest : ApiGetRequest {
  SkipMissionRequest(const ILogin& login, uint64_t missionId)
      : ApiGetRequest(login, "api/missions/skip/", {{"mission_id", missionId}}, Blocking::Yes) {}
};

struct CancelMissionRequest : ApiGetRequest {
  CancelMissionRequest(const ILogin& login, uint64_t missionId)
      : ApiGetRequest(login, "api/missions/cancel/", {{"mission_id", missionId}}, Blocking::Yes) {}
};

struct LockMissionRequest : ApiGetRequest {
  LockMissionRequest(const ILogin& login, uint64_t missionId, bool isLocked)
      : ApiGetRequest(login, "api/missions/lock/",
                      {{"mission_id", missionId}, {"set", isLocked ? 1 : -1}}, Blocking::Yes) {}
};

struct RefreshMissionsRequest : ApiGetRequest {
  explicit RefreshMissionsRequest(const ILogin& login)
      : ApiGetRequest(login, "api/missions/refresh/", {}, Blocking::Yes) {}
};

struct GetMissionsRequest : ApiGetRequest {
  explicit GetMissionsRequest(const ILogin& login)
      : ApiGetRequest(login, "api/missions/get/", {}, Blocking::Yes) {}
};

struct ClaimQuestRewardRequest : ApiGetRequestFor<Tables::PlayerQuestRef> {
  ClaimQuestRewardRequest(const ILogin& login, uint16_t questId)
      : ApiGetRequestFor(login, "api/quests/collect", {{"quest_id", questId}}, Blocking::Yes) {}
};

// Names each milestone by a type and a number, which have the same index in `types` and `numbers`.
struct CollectMilestonesRequest : ApiGetRequestFor<Tables::Rewards> {
  using Types = std::vector<Tables::MilestoneType>;
  using Numbers = std::vector<int32_t>;

  CollectMilestonesRequest(const ILogin& login, const Types& types, const Numbers& numbers,
                           std::optional<uint64_t> eventId = std::nullopt)
      : ApiGetRequestFor(login, "api/items/collectmilestone/",
                         {{"type", types}, {"nos", numbers}, {"event_id", eventId}},
                         Blocking::Yes) {}
};

struct ResetMilestonesRequest : ApiGetRequestFor<Tables::PlayerEventRef> {
  ResetMilestonesRequest(const ILogin& login, uint64_t eventId)
      : ApiGetRequestFor(login, "api/events/resetmilestones/", {{"event_id", eventId}},
                         Blocking::Yes) {}
};

struct ClaimAwaitingRewardsRequest : ApiGetRequestFor<Tables::PlayerAwaitingRewardRef> {
  ClaimAwaitingRewardsRequest(const ILogin& login, uint64_t rewardId, bool isBlocking)
      : ApiGetRequestFor(login, "api/rewards/claimawaiting/", {{"reward_id", rewardId}},
                         BlockingIf(isBlocking)) {}
};

struct IdleRewardsPreviewRequest : ApiGetRequestFor<Tables::IdleRewards> {
  explicit IdleRewardsPreviewRequest(const ILogin& login)
      : ApiGetRequestFor(login, "api/idle/preview", {}, Blocking::Yes) {}
};

struct IdleRewardsClaimRequest : ApiGetRequestFor<Tables::Rewards> {
  explicit IdleRewardsClaimRequest(const ILogin& login)
      : ApiGetRequestFor(login, "api/idle/collect", {}, Blocking::Yes) {}
};

struct ClaimDailyBonus : ApiGetRequestFor<Tables::Rewards> {
  explicit ClaimDailyBonus(const ILogin& login)
      : ApiGetRequestFor(login, "api/dailybonus/claim/", {}, Blocking::Yes) {}
};

}  // namespace Brannick::Net
