#pragma once

#include <memory>
#include <vector>

#include "app/contract/scene_object.h"
#include "battle/scene/heroes/vantic_battle_hero.h"
#include "battle/scene/screen/battle_part.h"
#include "platform/math/vector.h"

namespace Brannick::Model {
class HeroesTeams;
class IHeroInstance;
class PlayerHeroesTeam;
}  // namespace Brannick::Model

namespace Brannick::BattleScene {

class VanticBattlePlayerHero;
class VanticBattlePlayerHeroSlot;

// The row with the player's team. Before the fight, it shows the team that will fight, which the
// player can edit here. In the fight, it shows the heroes of the battle.
class VanticPlayerHeroes : public SceneObject, public IBattlePart {
 public:
  using HeroPointer = std::shared_ptr<Model::IHeroInstance>;
  using Action = Base::Callback<void()>;

  void PreBattleInit(BattleScene::VanticGameController& controller) override;
  void Init(BattleScene::VanticGameController& controller) override;
  void ReturnToPool() override;
  void ResumePreBattle() override;
  void OnHide() override;

  // The cards of the fight, in the order of their slots.
  const std::vector<Platform::Handle<VanticBattlePlayerHero>>& VanticBattlePlayerHeroes() const {
    return _vanticBattlePlayerHeroes;
  }
  VanticBattlePlayerHero* GetVanticBattleHero(const Battle::IBattleHero* hero) const;
  bool IsAnyHeroPlayingDeathAnimation() const;
  // Lifts the cards above everything that a tutorial blocks.
  void HighlightHeroes(bool isHighlighted) const;

  // Sends the team to the server if the player has changed it. Then calls `then`, even if the
  // server refuses the team.
  void SendSelectedTeamToServer(bool blockInput, const Action& then);
  // Sends the team to the server before a fight if it differs from the saved one, even if only
  // because the battle doesn't allow some heroes. If the server refuses the team, calls `refused`
  // instead of `then`.
  void SendFightersToServer(bool blockInput, const Action& then, const Action& refused);

  // This function and the next ones are for editing the team before the fight.
  Model::PlayerHeroesTeam& Team() const;
  int32_t TeamNumber() const { return _teamNo; }
  bool CanInsertHeroInstance(const HeroPointer& hero) const;
  // Puts the hero into the selected slot.
  void InsertHeroInstance(const HeroPointer& hero);
  void RemoveHeroInstance(const HeroPointer& hero);
  void ChangeSelectedSlot(VanticBattlePlayerHeroSlot* slot);
  void SetFirstEmptySlotAsSelected();

  // Called by the slots of the row.
  void NotifyOnSlotHeroInstanceChanged(VanticBattlePlayerHeroSlot& slot);
  void OnSlotClicked(VanticBattlePlayerHeroSlot& slot);
  void DropSlot(VanticBattlePlayerHeroSlot& slot, const Platform::Vector3& place);

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomOnDisable() override;

 private:
  static Model::HeroesTeams& Teams();
  VanticBattlePlayerHero* SpawnCard(VanticBattlePlayerHeroSlot& slot) const;
  void RefreshTeam();
  void RestoreTeam();
  void RemoveForbiddenHeroes() const;
  bool HasPlayerChangedTeam() const;
  int32_t IndexOf(const VanticBattlePlayerHeroSlot* slot) const;
  // Moves a hero to another slot of the team. The heroes in between make room.
  void InsertDroppedIntoTeam(int32_t from, int32_t to) const;
  void RemoveDroppedFromTeam(const VanticBattlePlayerHeroSlot& slot) const;
  Platform::Routine BumpEmptySlots();

  std::vector<Platform::Handle<VanticBattlePlayerHeroSlot>> _slots;

  // Set at run time, not by layouts.
  BattleScene::VanticGameController* _controller = nullptr;
  VanticBattleHero::Pool _playerHeroPool;
  std::vector<Platform::Handle<VanticBattlePlayerHero>> _vanticBattlePlayerHeroes;
  Platform::Handle<VanticBattlePlayerHeroSlot> _selectedSlot;
  int32_t _teamNo = 1;
  bool _isTeamKept = false;  // if true, answers of the server don't change the team
  Platform::RoutineHandle _bumpingCoroutine;
};

}  // namespace Brannick::BattleScene
