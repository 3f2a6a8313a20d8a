#include "battle/scene/skills/display_hero_skill_effect.h"

#include "app/contract/service_locator.h"
#include "base/format.h"
#include "platform/effects/skeleton_graphic.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "services/log/glog.h"
#include "ui/toolkit/assets/skeleton_data_asset_cache.h"

namespace Brannick::BattleScene {
namespace {

const Platform::Registered<DisplayHeroSkillEffect> registered;

}  // namespace

void DisplayHeroSkillEffect::CustomAwake() {
  SceneObject::CustomAwake();
  ResetValues();
}

void DisplayHeroSkillEffect::Init(int32_t heroId) {
  ResetValues();
  auto* const figures = Services().SkeletonDataAssetCache();
  if (!figures) return;
  _heroId = heroId;
  figures->LoadAndGetHeroSkeletonAnimation(
      static_cast<uint16_t>(heroId),
      {this, [this, heroId](const auto& figure) {
         if (_heroId != heroId) return;
         if (!figure) {
           GLog::Warning(Base::Format(
               "Can't play DisplayHeroSkillEffect, no animation for hero: {0}", heroId));
           return;
         }
         _skeletonAnimation->Object().SetActive(true);
         _skeletonAnimation->SetData(figure);
       }});
}

void DisplayHeroSkillEffect::ResetValues() {
  _heroId = 0;
  _skeletonAnimation->Object().SetActive(false);
}

void DisplayHeroSkillEffect::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_skeletonAnimation));
  fields.Call("Init", &DisplayHeroSkillEffect::Init);
  fields.Call("ResetValues", &DisplayHeroSkillEffect::ResetValues);
}

}  // namespace Brannick::BattleScene
