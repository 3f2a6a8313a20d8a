#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "app/contract/forward.h"
#include "data/root/data_cache.h"
#include "data/tables/player/progress.h"
#include "data/tables/static/missions.h"
#include "model/records/mission_requirements.h"
#include "model/records/row_wrapper.h"

namespace Brannick::Model {

// A task on which the player sends some of his heroes for a while.
class MissionTemplate final : public RowWrapper<MissionTemplate, Tables::StaticMissionEntity> {
 public:
  std::string Name() const;
  std::string Description() const;
};

class MissionTemplatesCache final
    : public Data::ArrayDataCache<Tables::StaticMissions, MissionTemplate,
                                  &Tables::StaticMissionEntity::Id> {
 public:
  explicit MissionTemplatesCache(Data::DataRoot& dataRoot) : ArrayDataCache(dataRoot) {}

  // Never null: an unknown mission has an empty template, which all of them share.
  std::shared_ptr<MissionTemplate> GetOrDefault(uint32_t templateId, bool logWhenNotFound);
};

// What a level of the missions' building gives.
class MissionsBuildingSettings final
    : public RowWrapper<MissionsBuildingSettings, Tables::StaticMissionSettingEntity> {};

class MissionsBuildingSettingsCache final
    : public Data::ArrayDataCache<Tables::StaticMissionSettings, MissionsBuildingSettings,
                                  &Tables::StaticMissionSettingEntity::Level> {
 public:
  explicit MissionsBuildingSettingsCache(Data::DataRoot& dataRoot) : ArrayDataCache(dataRoot) {}

  // Never null: an unknown level has empty settings, which all of them share.
  std::shared_ptr<MissionsBuildingSettings> GetOrDefault(uint8_t level, bool logWhenNotFound);
};

// A mission that the player has. It goes from new to started, finished and claimed.
class MissionInstance final : public RowWrapper<MissionInstance, Tables::PlayerMissionRef> {
 public:
  // Never null: an unknown mission has an empty one.
  std::shared_ptr<MissionTemplate> Template() const;
  // What the heroes must be, each for so many of them.
  std::vector<std::shared_ptr<MissionRequirement>> Requirements() const;
};

class PlayerMissionsCache final
    : public Data::DictionaryDataCache<Tables::PlayerMissionRef, MissionInstance> {
 public:
  explicit PlayerMissionsCache(Data::DataRoot& dataRoot) : DictionaryDataCache(dataRoot) {}

  bool IsAnyMissionDone();
  // How many wait for the player: to be started, or to be claimed.
  int32_t MissionsCounter();

 private:
  bool ShouldSkipDataObject(const Tables::PlayerMissionRef& mission) const override {
    return mission.IsDeleted();
  }
};

// Costs, chances and times of the missions.
class MissionsDataHelper final {
 public:
  explicit MissionsDataHelper(ServiceLocator& services) : _services(services) {}

  // In gems, for others in place of all that are neither started nor locked.
  int32_t GetRefreshCost() const;
  // How likely a new mission has how many stars.
  std::vector<MissionRaritySlot> GetProbabilities(uint8_t level) const;
  // In seconds; below 0 when the server has yet to finish it.
  int64_t GetTimeLeft(const MissionInstance& mission) const;
  uint16_t GetMissionsCount(uint8_t floorLevel) const;

 private:
  ServiceLocator& _services;
};

}  // namespace Brannick::Model
