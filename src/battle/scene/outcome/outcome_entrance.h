#pragma once

#include <string>
#include <vector>

#include "app/contract/scene_object.h"
#include "platform/frame/routine.h"
#include "platform/scene/handle.h"

namespace Platform {
class GameObject;
class RectTransform;
}  // namespace Platform

namespace Brannick::BattleScene {

class BattleFigures;

// Shows the outcome of a battle step by step: first the fighters in their landscape, as soon as
// they are loaded, then the title, and finally the rest of the screen.
class OutcomeEntrance : public SceneObject {
 public:
  // The routine ends when the whole screen is shown. Before that, no button can be pressed.
  Platform::Routine Play(Platform::Handle<BattleFigures> figures, std::string sound);
  void Describe(Platform::Fields& fields) override;

 private:
  void Hide(Platform::GameObject& object) const;
  void Show(Platform::GameObject& object, float seconds) const;

  Platform::Handle<Platform::RectTransform> _title;
  std::vector<Platform::Handle<Platform::GameObject>> _boards;
  float _longestWait = 5;  // in seconds; after that, the title appears without the fighters
  float _secondsUntilBoards = 0.35F;
};

}  // namespace Brannick::BattleScene
