#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "app/contract/scene_object.h"
#include "battle/scene/screen/battle_part.h"
#include "platform/scene/handle.h"

namespace Platform {
class Template;
}

namespace Brannick::BattleScene {

// A group of parts of the battle screen, which have an object tree of their own. The group forwards
// all calls to its parts, in the order of `_parts`.
class BattleHud : public SceneObject, public IBattlePart {
 public:
  void PreBattleInit(BattleScene::VanticGameController& controller) override;
  void Init(BattleScene::VanticGameController& controller) override;
  void ReturnToPool() override;
  bool IsLoadingAssets() const override;
  void OnBattleStart() override;
  void ResumePreBattle() override;
  void OnHide() override;
  void OnPlayerAction() override;
  void OnPlayerTurn() override;
  void OnAutoBattleChanged(bool isOn) override;
  void OnSkillUsed(VanticBattleHero& hero) override;
  Platform::Transform* FindCaster(const Battle::ISkillCaster& caster) const override;

  const std::vector<Platform::Handle<IBattlePart>>* Parts() const override { return &_parts; }
  // Returns the template with this name from the content folder "Parts", to make copies of it. The
  // template lives as long as this component.
  Platform::GameObject& TemplateOf(std::string_view part);
  void Describe(Platform::Fields& fields) override;

 private:
  std::vector<Platform::Handle<IBattlePart>> _parts;

  // Set at run time, not by layouts.
  std::map<std::string, std::shared_ptr<Platform::Template>, std::less<>> _templates;
};

}  // namespace Brannick::BattleScene
