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
  // All fights of the arena have one level, and the levels of some events come by chance.
  using enum Tables::LevelType;
  const auto type = level.Type();
  if (type == PvP || type == Event || type == NewbieEventCollect) return name;
  return name + (name.empty() ? "" : " ") + std::to_string(level.GetLevelNoToDisplay());
}

}  // namespace Brannick::BattleScene
