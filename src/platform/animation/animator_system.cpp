/*
 * Steps the listed animators once in the Animators phase of a frame. A removed animator leaves a
 * null in the list, so indexes stay valid while Step runs, and Step erases the nulls at its end.
 */
#include "platform/animation/animator_system.h"

#include <algorithm>

#include "platform/animation/animator.h"
#include "platform/device/log.h"

namespace Platform {

AnimatorSystem::AnimatorSystem(Runtime& runtime)
    : _runtime(runtime), _frames(runtime.On(FramePhase::Animators).Subscribe([this] { Step(); })) {}

void AnimatorSystem::Remove(Animator& animator) {
  std::ranges::replace(_busy, &animator, nullptr);
}

void AnimatorSystem::ReportOnce(std::string message, const EngineObject& object, bool isError) {
  const auto [place, isNew] =
      Runtime::Current().System<AnimatorSystem>()._reported.insert(std::move(message));
  if (isNew) Log::Write(isError ? LogType::Error : LogType::Warning, *place, &object);
}

void AnimatorSystem::Step() {
  // Animators added during the loop wait for the next frame.
  const size_t count = _busy.size();
  for (size_t i = 0; i < count; ++i) {
    Animator* const animator = _busy[i];
    if (!animator) continue;
    Log::Guard([&] { animator->Step(_runtime.Time()); }, animator);
    // The step may have removed the animator, so its slot is read again before the animator is
    // touched.
    if (_busy[i] && !animator->IsBusy()) {
      animator->_isListed = false;
      _busy[i] = nullptr;
    }
  }
  std::erase(_busy, nullptr);
}

}  // namespace Platform
