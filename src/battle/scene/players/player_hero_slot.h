#pragma once

#include <memory>

#include "app/contract/scene_object.h"
#include "framework/core/events/event_args.h"
#include "platform/scene/game_object.h"
#include "platform/scene/handle.h"

namespace Brannick::Model {
class IHeroInstance;
class PlayerHeroesTeamHeroSlot;
}  // namespace Brannick::Model
namespace Brannick::Ui {
class BumpBehaviour;
class MultiSwitch;
class TutorialTag;
}  // namespace Brannick::Ui

namespace Brannick::BattleScene {

class VanticBattlePlayerHero;
class VanticPlayerHeroes;

// A slot of the team row, which may hold a card. Before the fight, it shows a slot of the player's
// team, and its card can be dragged.
class VanticBattlePlayerHeroSlot : public SceneObject {
 public:
  using HeroPointer = std::shared_ptr<Model::IHeroInstance>;

  void AttachToHeroesTeams(VanticPlayerHeroes& row, Model::PlayerHeroesTeamHeroSlot& place);
  void DetachFromHeroesTeams();
  void Setup(VanticBattlePlayerHero* card, bool isInPreBattle);
  // Returns the card to its pool.
  void Clear();
  void SetSelectionState(bool isSelected) const;
  void Bump() const;

  // The hero in this slot of the team. Null if the slot is empty, and during the fight.
  HeroPointer HeroInstance() const;
  Platform::GameObject& HeroSocket() const { return *_heroSocket; }

  void OnSlotClicked();
  void OnStartHold();
  void OnEndHold(bool isDropped);
  void OnUpdate() override;
  void Describe(Platform::Fields& fields) override;

 private:
  void HandleHeroInstanceChangedEvent(const Ostrel::Core::EventArgs& args);

  Platform::Handle<Ui::MultiSwitch> _slotNotEmptyBroadcast;
  Platform::Handle<Ui::MultiSwitch> _slotSelectedSwitch;
  Platform::Handle<Ui::MultiSwitch> _isInPreBattleBroadcast;
  Platform::Handle<Platform::GameObject> _heroSocket;
  Platform::Handle<Ui::BumpBehaviour> _emptySlotBumpBehaviour;
  Platform::Handle<Ui::TutorialTag> _tutorialTag;

  // Set at run time, not by layouts.
  Platform::Handle<VanticPlayerHeroes> _row;
  Model::PlayerHeroesTeamHeroSlot* _preBattleModel = nullptr;
  Platform::Handle<VanticBattlePlayerHero> _battleHero;
  bool _dragging = false;
  size_t _siblingIndex = 0;
};

}  // namespace Brannick::BattleScene
