#include "battle/scene/outcome/outcome_entrance.h"

#include "battle/scene/outcome/outcome_panels.h"
#include "platform/animation/tweens.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/frame/runtime.h"
#include "platform/scene/game_object.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/rect_transform.h"

namespace Brannick::BattleScene {
namespace {

const Platform::Registered<OutcomeEntrance> registered;

double Now() {
  return Platform::Runtime::Current().Time().Time;
}

}  // namespace

Platform::Routine OutcomeEntrance::Play(Platform::Handle<BattleFigures> figures,
                                        std::string sound) {
  figures->StayBelow(_title);
  Hide(_title->Object());
  for (const auto& board : _boards)
    Hide(*board);
  const double latest = Now() + _longestWait;
  co_await Platform::WaitUntil(
      [scene = figures.Get(), latest] { return scene->AreThere() || Now() > latest; });
  PlaySound(sound);
  Show(_title->Object(), 0);
  Platform::Tween::KillAllOf(*_title);
  _title->SetLocalScale({2.2F, 2.2F, 1});
  Platform::Tweens::Scale(*_title, 1, 0.35F).SetEase(Platform::Ease::OutBack);
  co_await Platform::WaitSeconds(_secondsUntilBoards);
  for (const auto& board : _boards)
    Show(*board, 0.2F);
}

void OutcomeEntrance::Hide(Platform::GameObject& object) const {
  auto& group = object.GetOrAdd<Platform::CanvasGroup>();
  Platform::Tween::KillAllOf(group);
  group.SetAlpha(0);
  group.SetBlocksRayCasts(false);
}

void OutcomeEntrance::Show(Platform::GameObject& object, float seconds) const {
  auto& group = object.GetOrAdd<Platform::CanvasGroup>();
  group.SetBlocksRayCasts(true);
  if (seconds <= 0) return group.SetAlpha(1);
  Platform::Tweens::Alpha(group, 1, seconds);
}

void OutcomeEntrance::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_title, _boards, _longestWait, _secondsUntilBoards));
}

}  // namespace Brannick::BattleScene
