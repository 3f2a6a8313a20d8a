#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>

#include "app/contract/scene_object.h"
#include "battle/engine/core/battle_commands.h"
#include "battle/scene/playback/battle_routines.h"
#include "battle/scene/screen/battle_part.h"
#include "battle/scene/skills/skill_animation_effect.h"
#include "battle/setup/records/skill_data.h"

namespace Ostrel::Vantic::Assets {
class AssetHandle;
}

namespace Brannick::BattleScene {

class SkillAnimationsTracker;
class VanticSkillAnimationBase;

// Shows the use of skills. Loads the effects and sounds of all skills before a battle. A
// VanticSkillAnimationBase then plays each use, and what the skill does to its targets.
class VanticSkillsManager : public SceneObject, public IBattlePart {
 public:
  using Pool = SkillAnimationEffect::Pool;

  VanticSkillsManager();
  ~VanticSkillsManager() override;

  void Init(BattleScene::VanticGameController& controller) override;
  void ReturnToPool() override;
  bool IsLoadingAssets() const override { return !_assetsToLoad.empty(); }

  // Lets the playback of the battle continue, so that the next skill needn't wait until the
  // animation of the last one has ended.
  void ConfirmLastSkillUse();
  // Whether any skill is still being played, even if the queue no longer waits for it.
  bool IsPlayingSkills() const;

  // This function and the next ones are called by skill effects and by the classes that play them.
  BattleRoutines& Routines() { return _routines; }
  BattleScene::VanticGameController& VanticGameController() const { return *_controller; }
  // Called when an effect has arrived at its targets. Plays what it does to them, such as damage.
  void PlayChainedCommands(const Battle::CommandList& commands) const;
  // `defaultSound` is played if `fileId` is 0.
  void PlaySkillSound(uint64_t fileId, const std::string& defaultSound) const;
  // Returns null if the effect has no animations or sounds.
  const Setup::VanticSkillEffectData* GetSkillEffectData(
      const Battle::ISkill* skill, const Battle::CommandUseSkill::SkillData& effect) const;
  // Returns null and logs a warning if the effect's file couldn't be loaded.
  Pool FindPool(uint64_t effectId) const;

  void Describe(Platform::Fields& fields) override;

 private:
  using Handle = std::shared_ptr<Ostrel::Vantic::Assets::AssetHandle>;

  bool UseSkill(const Battle::CommandUseSkill& command);
  Platform::Routine PlaySkill(Battle::Ref<const Battle::CommandUseSkill> command);
  bool NeedUseSkillAnimationPlayer(Battle::ISkillCaster* caster) const;
  void LoadAssets();
  void LoadSound(uint64_t fileId);
  void CreatePool(uint64_t fileId);
  void DeletePools();
  void OnEffectLoaded(uint64_t fileId, Ostrel::Vantic::Assets::AssetHandle& handle);

  uint32_t _poolWarmUp = 5;

  // Set at run time, not by layouts.
  BattleRoutines _routines;
  BattleScene::VanticGameController* _controller = nullptr;
  bool _showHeroSkillEffectEnabled = false;
  std::map<uint64_t, Pool> _pools;
  std::set<uint64_t> _assetsToLoad;
  std::unique_ptr<SkillAnimationsTracker> _skillAnimationsTracker;
  std::unique_ptr<VanticSkillAnimationBase> _vanticSkillAnimationDefault;
  std::unique_ptr<VanticSkillAnimationBase> _vanticSkillAnimationPlayer;
  const Battle::CommandUseSkill* _awaited = nullptr;  // the skill for whose end the queue waits
  bool _isInternalQueueWaiting = false;
  int _playing = 0;
};

}  // namespace Brannick::BattleScene
