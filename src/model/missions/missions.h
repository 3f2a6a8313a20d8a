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

  // Never null. All unknown missions share one empty template.
  std::shared_ptr<MissionTemplate> GetOrDefault(uint32_t templateId, bool logWhenNotFound);
};

// The settings for one level of the missions building.
class MissionsBuildingSettings final
    : public RowWrapper<MissionsBuildingSettings, Tables::StaticMissionSettingEntity> {};

class MissionsBuildingSettingsCache final
    : public Data::ArrayDataCache<Tables::StaticMissionSettings, MissionsBuildingSettings,
                                  &Tables::StaticMissionSettingEntity::Level> {
 public:
  explicit MissionsBuildingSettingsCache(Data::DataRoot& dataRoot) : ArrayDataCache(dataRoot) {}

  // Never null. All unknown levels share the same empty settings.
  std::shared_ptr<MissionsBuildingSettings> GetOrDefault(uint8_t level, bool logWhenNotFound);
};

// A mission of the player. Its status goes from new to started, finished and claimed.
class MissionInstance final : public RowWrapper<MissionInstance, Tables::PlayerMissionRef> {
 public:
  // Never null. Unknown missions have an empty template.
  std::shared_ptr<MissionTemplate> Template() const;
  // The requirements for the heroes. Each must be met by a certain number of them.
  std::vector<std::shared_ptr<MissionRequirement>> Requirements() const;
};

class PlayerMissionsCache final
    : public Data::DictionaryDataCache<Tables::PlayerMissionRef, MissionInstance> {
 public:
  explicit PlayerMissionsCache(Data::DataRoot& dataRoot) : DictionaryDataCache(dataRoot) {}

  bool IsAnyMissionDone();
  // The number of missions that the player can start or claim.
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

  // The price in gems for replacing all missions that are neither started nor locked.
  int32_t GetRefreshCost() const;
  // How likely a new mission is to have each number of stars.
  std::vector<MissionRaritySlot> GetProbabilities(uint8_t level) const;
  // In seconds. Negative if the time is over but the server hasn't finished the mission yet.
  int64_t GetTimeLeft(const MissionInstance& mission) const;
  uint16_t GetMissionsCount(uint8_t floorLevel) const;

 private:
  ServiceLocator& _services;
};

}  // namespace Brannick::Model
