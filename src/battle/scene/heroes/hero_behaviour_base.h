#pragma once

#include "battle/engine/core/hero_commands.h"
#include "battle/scene/heroes/vantic_battle_hero.h"
#include "battle/scene/playback/command_receiver.h"
#include "battle/scene/playback/newest_record.h"
#include "battle/scene/screen/vantic_game_controller.h"
#include "platform/scene/game_object.h"

namespace Brannick::BattleScene {

// Base class of components that each show one kind of event on a combatant's view. Most of them
// override Show, which changes the view at once. Those that take some time override DoCommand
// instead.
template <class Command, class TVanticHeroType = VanticBattleHero>
class VanticHeroBehaviourBase : public VanticCommandReceiverBase<Command>,
                                public IVanticHeroBehaviour {
 public:
  // Throws std::bad_cast if the view isn't a TVanticHeroType.
  void Init(VanticBattleHero& view) override {
    _vanticBattleHero = &dynamic_cast<TVanticHeroType&>(view);
    VanticCommandReceiverBase<Command>::Init(view.VanticGameController().VanticCommandsManager());
  }
  void UnSubscribeToCommandsManager() override {
    VanticCommandReceiverBase<Command>::UnSubscribeToCommandsManager();
  }

 protected:
  bool IsInterestedInCommand(const Command& command) const override {
    return command.IsHeroInList(&View().BattleHero());
  }
  Platform::Routine DoCommand(Battle::Ref<const Command> command) override {
    Show(*command);
    co_return;
  }
  virtual void Show(const Command& /*command*/) {}

  TVanticHeroType& View() const { return *_vanticBattleHero; }

 private:
  // Set at run time, not by layouts.
  Platform::Handle<TVanticHeroType> _vanticBattleHero;
};

}  // namespace Brannick::BattleScene
