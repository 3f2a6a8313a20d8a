#include "battle/scene/screen/level_name.h"

#include "app/contract/scene_object.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "model/levels/level.h"
#include "model/levels/level_types.h"
#include "model/texts/localization.h"

namespace Brannick::BattleScene {

std::string NameOf(const Model::Level& level) {
  const Data::DataRoot& data = *SceneObject::Services().DataRoot();
  const auto kind = data.LevelTypesCache().Find(level.Type());
  const std::string name =
      kind ? Model::TranslatedText(data, kind->Data().TranslatedName(), kind->Data().Name()) : "";
  // These levels have no meaningful number: all arena fights share one level, and some events
  // choose their levels at random.
  using enum Tables::LevelType;
  const auto type = level.Type();
  if (type == PvP || type == Event || type == NewbieEventCollect) return name;
  return name + (name.empty() ? "" : " ") + std::to_string(level.GetLevelNoToDisplay());
}

}  // namespace Brannick::BattleScene
