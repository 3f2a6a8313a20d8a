#pragma once

#include <string>
#include <unordered_set>
#include <vector>

#include "platform/frame/runtime.h"

namespace Platform {

class Animator;

// Steps the animators that have something to do, in the order in which they became busy.
class AnimatorSystem : public RuntimeSystem {
 public:
  explicit AnimatorSystem(Runtime& runtime);

  void Add(Animator& animator) { _busy.push_back(&animator); }
  void Remove(Animator& animator);

  // Logs each message only once, since all copies of faulty content have the same faults.
  static void ReportOnce(std::string message, const EngineObject& object, bool isError = true);

 private:
  void Step();

  Runtime& _runtime;
  std::vector<Animator*> _busy;  // null for animators that were removed
  std::unordered_set<std::string> _reported;
  Subscription _frames;
};

}  // namespace Platform
