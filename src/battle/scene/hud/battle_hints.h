#pragma once

#include <vector>

#include "app/contract/scene_object.h"
#include "battle/scene/screen/battle_part.h"
#include "platform/frame/routine.h"
#include "platform/scene/handle.h"

namespace Brannick::BattleScene {

// Points out a good move when the player waits for long: a bomb, or else one of the largest groups.
class VanticBattleHints : public SceneObject, public IBattlePart {
 public:
  void Init(BattleScene::VanticGameController& controller) override;
  void ReturnToPool() override;
  void OnPlayerAction() override { Stop(); }
  void OnPlayerTurn() override;
  void OnAutoBattleChanged(bool isOn) override;
  void Restart();
  void Stop();
  void Describe(Platform::Fields& fields) override;

 private:
  using Items = std::vector<VanticItemBase*>;

  Platform::Routine ShowHint();
  Items FindBomb() const;
  Items FindGroup() const;

  float _timeToWait = 5;

  // At run time.
  BattleScene::VanticGameController* _controller = nullptr;
  Platform::RoutineHandle _coroutine;
  std::vector<Platform::Handle<VanticItemBase>> _highlightedItems;
  bool _isAutoBattle = false;
  bool _isPlayerTurn = false;
};

}  // namespace Brannick::BattleScene
