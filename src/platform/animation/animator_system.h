#pragma once

#include <string>
#include <unordered_set>
#include <vector>

#include "platform/frame/runtime.h"

namespace Platform {

class Animator;

// Steps the animators that have something to do, in the order in which they began to.
class AnimatorSystem : public RuntimeSystem {
 public:
  explicit AnimatorSystem(Runtime& runtime);

  void Add(Animator& animator) { _busy.push_back(&animator); }
  void Remove(Animator& animator);

  // Content is copied many times over, its faults need saying only once.
  static void ReportOnce(std::string message, const EngineObject& object, bool isError = true);

 private:
  void Step();

  Runtime& _runtime;
  std::vector<Animator*> _busy;  // null: has left
  std::unordered_set<std::string> _reported;
  Subscription _frames;
};

}  // namespace Platform
