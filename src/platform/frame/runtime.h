#pragma once

#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/frame/event.h"
#include "platform/frame/frame_time.h"
#include "platform/frame/routine.h"
#include "platform/scene/scene.h"

namespace Platform {

class LifeCycle;

// The steps of a frame that other parts of the platform take, each with Runtime::On. Between them
// the runtime takes its own:
//
//   Loading, Input, first-frame hooks, updates, Tweens, routines, Animators, Layout, late updates,
//   what was destroyed leaves, Layout again, end-of-frame waits, Drawing
enum class FramePhase : uint8_t { Loading, Input, Tweens, Animators, Layout, Drawing, Count };

// A part of the platform that lives as long as the runtime, such as the tweens. It is made when it
// is first asked for, and takes the runtime in its constructor if it wants to.
class RuntimeSystem {
 public:
  virtual ~RuntimeSystem() = default;
};

// Everything that lives in one run of the game: scenes with their objects, routines, clocks. There
// is at most one at a time; when it goes, all of that goes with it.
class Runtime {
 public:
  Runtime();
  Runtime(const Runtime&) = delete;
  Runtime& operator=(const Runtime&) = delete;
  ~Runtime();

  static Runtime& Current();
  static bool Exists() { return _current != nullptr; }

  // One frame, `seconds` after the last one.
  void Step(double seconds);

  const FrameTime& Time() const { return _time; }
  void SetTimeScale(float scale) { _time.TimeScale = scale; }
  void SetTargetFrameRate(int framesPerSecond) { _time.TargetFrameRate = framesPerSecond; }

  Event<>& On(FramePhase phase) { return _phases[static_cast<size_t>(phase)]; }
  // Routines that belong to no component live as long as the runtime.
  RoutineScheduler& Routines() { return _routines; }

  template <class T>
  T& System();

  // Scenes in the order in which they came. There is always an active one, to which new roots go.
  std::span<const std::unique_ptr<Scene>> Scenes() const { return _scenes; }
  // Asleep until it is woken.
  Scene& AddScene(std::string name);
  // Its objects leave at once, with their last hooks. Not to be called from inside of a hook.
  void RemoveScene(Scene& scene);
  Scene& ActiveScene() const { return *_activeScene; }
  void SetActiveScene(Scene& scene) { _activeScene = &scene; }
  // Has what outlives the loading of other scenes.
  Scene& PersistentScene() const { return *_scenes.front(); }
  void KeepAcrossScenes(GameObject& object);

  // By name, in any scene; null when there is none.
  GameObject* FindObject(std::string_view name) const;
  // The first component of a class or interface in any scene, or all of them.
  template <class T>
  T* Find(bool includesInactive = false) const;
  template <class T>
  std::vector<T*> FindAll(bool includesInactive = false) const;

 private:
  friend class GameObject;
  friend class Component;
  friend class Scene;
  friend void Destroy(EngineObject* object);

  using MakeSystem = std::unique_ptr<RuntimeSystem> (*)(Runtime&);
  static size_t NextSystemIndex();
  void CheckNoHooksRun() const;
  void Empty(Scene& scene);
  RuntimeSystem& SystemAt(size_t index, MakeSystem make);

  static Runtime* _current;

  FrameTime _time;
  Event<> _phases[static_cast<size_t>(FramePhase::Count)];
  std::vector<std::unique_ptr<RuntimeSystem>> _systems;  // in the order of their making
  std::vector<RuntimeSystem*> _systemsByIndex;
  RoutineScheduler _routines{_time};
  std::unique_ptr<LifeCycle> _lifeCycle;
  std::vector<std::unique_ptr<Scene>> _scenes;
  Scene* _activeScene = nullptr;
  bool _runsHooks = false;
};

template <class T>
T& Runtime::System() {
  static const size_t index = NextSystemIndex();
  return static_cast<T&>(SystemAt(index, [](Runtime& runtime) -> std::unique_ptr<RuntimeSystem> {
    if constexpr (std::is_constructible_v<T, Runtime&>) {
      return std::make_unique<T>(runtime);
    } else {
      return std::make_unique<T>();
    }
  }));
}

template <class T>
T* Runtime::Find(bool includesInactive) const {
  for (const auto& scene : _scenes) {
    for (const auto& root : scene->Roots()) {
      if (T* const found = root->template GetInChildren<T>(includesInactive)) return found;
    }
  }
  return nullptr;
}

template <class T>
std::vector<T*> Runtime::FindAll(bool includesInactive) const {
  std::vector<T*> found;
  for (const auto& scene : _scenes) {
    for (const auto& root : scene->Roots()) {
      for (T* const each : root->template GetAllInChildren<T>(includesInactive))
        found.push_back(each);
    }
  }
  return found;
}

}  // namespace Platform
