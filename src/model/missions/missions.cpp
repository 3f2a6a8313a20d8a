#include "model/missions/missions.h"

#include <algorithm>
#include <array>

#include "app/contract/service_locator.h"
#include "base/format.h"
#include "data/root/projected_server_time.h"
#include "data/tables/static/game_settings.h"
#include "model/records/missing_rows.h"
#include "model/texts/localization.h"
#include "services/log/glog.h"

namespace Brannick::Model {
namespace {

const Data::RegisteredObject<MissionTemplatesCache> registeredTemplates;
const Data::RegisteredObject<MissionsBuildingSettingsCache> registeredSettings;
const Data::RegisteredObject<PlayerMissionsCache> registeredMissions;

}  // namespace

std::string MissionTemplate::Name() const {
  return TranslatedText(Root(), Data().TranslatedName(), Data().Name());
}

std::string MissionTemplate::Description() const {
  return TranslatedText(Root(), Data().TranslatedDescription(), Data().Description());
}

std::shared_ptr<MissionTemplate> MissionTemplatesCache::GetOrDefault(uint32_t templateId,
                                                                     bool logWhenNotFound) {
  if (auto found = Find(templateId)) return found;
  if (logWhenNotFound && MissingRows::Of(_dataRoot).IsFirstMiss<MissionTemplate>(templateId)) {
    GLog::Warning("Could not find mission template",
                  {Base::Format("Mission template ID: {0}", templateId)});
  }
  return MissingRows::Of(_dataRoot).Get<MissionTemplate>();
}

std::shared_ptr<MissionsBuildingSettings> MissionsBuildingSettingsCache::GetOrDefault(
    uint8_t level, bool logWhenNotFound) {
  if (auto found = Find(level)) return found;
  if (logWhenNotFound && MissingRows::Of(_dataRoot).IsFirstMiss<MissionsBuildingSettings>(level)) {
    GLog::Warning("Could not find missions building settings", {Base::Format("Level: {0}", level)});
  }
  return MissingRows::Of(_dataRoot).Get<MissionsBuildingSettings>();
}

std::shared_ptr<MissionTemplate> MissionInstance::Template() const {
  return Root().MissionTemplatesCache().GetOrDefault(Data().MissionId(), true);
}

std::vector<std::shared_ptr<MissionRequirement>> MissionInstance::Requirements() const {
  const auto mission = Template();
  const Tables::StaticMissionEntity& row = mission->Data();
  std::vector<std::shared_ptr<MissionRequirement>> requirements;
  if (row.ReqColor() != Tables::HeroColor::None && row.ReqColorCount() != 0) {
    requirements.push_back(
        std::make_shared<ColorMissionRequirement>(row.ReqColor(), row.ReqColorCount()));
  }
  if (row.ReqMinStars() != 0 && row.ReqMinStarsCount() != 0) {
    requirements.push_back(
        std::make_shared<StarsMissionRequirement>(row.ReqMinStars(), row.ReqMinStarsCount()));
  }
  if (row.ReqClass() != Tables::HeroClass::None && row.ReqClassCount() != 0) {
    requirements.push_back(
        std::make_shared<ClassMissionRequirement>(row.ReqClass(), row.ReqClassCount()));
  }
  return requirements;
}

bool PlayerMissionsCache::IsAnyMissionDone() {
  return std::ranges::any_of(Data(), [](const auto& entry) {
    return entry.second->Data().Status() == Tables::MissionStatus::Finished;
  });
}

int32_t PlayerMissionsCache::MissionsCounter() {
  return static_cast<int32_t>(std::ranges::count_if(Data(), [](const auto& entry) {
    const Tables::MissionStatus status = entry.second->Data().Status();
    return status == Tables::MissionStatus::New || status == Tables::MissionStatus::Finished;
  }));
}

int32_t MissionsDataHelper::GetRefreshCost() const {
  Data::DataRoot& dataRoot = *_services.DataRoot();
  const auto count =
      std::ranges::count_if(dataRoot.PlayerMissionsCache().Data(), [](const auto& entry) {
        const Tables::PlayerMissionRef& mission = entry.second->Data();
        return mission.Status() == Tables::MissionStatus::New && !mission.IsLocked();
      });
  return static_cast<int32_t>(count) * dataRoot.GameSettings().GemMissionRefresh();
}

std::vector<MissionRaritySlot> MissionsDataHelper::GetProbabilities(uint8_t level) const {
  const auto settings =
      _services.DataRoot()->MissionsBuildingSettingsCache().GetOrDefault(level, true);
  const Tables::StaticMissionSettingEntity& row = settings->Data();
  const std::array percentages = {row.Star1Chance(), row.Star2Chance(), row.Star3Chance(),
                                  row.Star4Chance(), row.Star5Chance(), row.Star6Chance(),
                                  row.Star7Chance()};
  std::vector<MissionRaritySlot> probabilities;
  for (size_t i = 0; i < percentages.size(); ++i) {
    const auto percentage = Base::Decimal::From(percentages[i]);
    if (!percentage || *percentage <= 0) continue;
    probabilities.push_back(
        {.Rarity = static_cast<uint16_t>(i + 1), .Probability = percentage->ShiftPoint(-2)});
  }
  return probabilities;
}

int64_t MissionsDataHelper::GetTimeLeft(const MissionInstance& mission) const {
  switch (mission.Data().Status()) {
    case Tables::MissionStatus::New:
      return mission.Template()->Data().Duration();
    case Tables::MissionStatus::Started:
      return mission.Data().MissionEndTs() - _services.ProjectedServerTime()->GetTimeSeconds();
    default:
      return 0;
  }
}

uint16_t MissionsDataHelper::GetMissionsCount(uint8_t floorLevel) const {
  return _services.DataRoot()
      ->MissionsBuildingSettingsCache()
      .GetOrDefault(floorLevel, true)
      ->Data()
      .MissionCount();
}

}  // namespace Brannick::Model
