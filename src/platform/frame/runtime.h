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

// The phases of a frame in which other parts of the platform run, after subscribing with
// Runtime::On. Together with the runtime's own steps and the functions of components, a frame has
// this order:
//
//   Loading, Input, OnFirstFrame, OnUpdate, Tweens, routines, Animators, Layout, OnLateUpdate,
//   removal of destroyed objects, Layout again, end-of-frame waits, Drawing
enum class FramePhase : uint8_t { Loading, Input, Tweens, Animators, Layout, Drawing, Count };

// A part of the platform that lives as long as the runtime, such as the tweens. It is created on
// first use, and its constructor may take the runtime.
class RuntimeSystem {
 public:
  virtual ~RuntimeSystem() = default;
};

// Owns everything in one run of the game: scenes with their objects, routines and clocks. At most
// one runtime exists at a time.
class Runtime {
 public:
  Runtime();
  Runtime(const Runtime&) = delete;
  Runtime& operator=(const Runtime&) = delete;
  ~Runtime();

  static Runtime& Current();
  static bool Exists() { return _current != nullptr; }

  // Runs one frame, `seconds` after the last one.
  void Step(double seconds);

  const FrameTime& Time() const { return _time; }
  void SetTimeScale(float scale) { _time.TimeScale = scale; }
  void SetTargetFrameRate(int framesPerSecond) { _time.TargetFrameRate = framesPerSecond; }

  Event<>& On(FramePhase phase) { return _phases[static_cast<size_t>(phase)]; }
  // Routines that belong to no component live as long as the runtime.
  RoutineScheduler& Routines() { return _routines; }

  template <class T>
  T& System();

  // The scenes in the order in which they were added. There is always an active scene, which gets
  // new roots.
  std::span<const std::unique_ptr<Scene>> Scenes() const { return _scenes; }
  // Adds a scene, whose objects stay inactive until Scene::Wake.
  Scene& AddScene(std::string name);
  // Removes a scene and all its objects at once, after calling OnDisabled and OnDestroyed on their
  // components. Must not be called while the runtime calls functions of components, such as
  // OnUpdate.
  void RemoveScene(Scene& scene);
  Scene& ActiveScene() const { return *_activeScene; }
  void SetActiveScene(Scene& scene) { _activeScene = &scene; }
  // Contains the objects that stay when other scenes are loaded.
  Scene& PersistentScene() const { return *_scenes.front(); }
  void KeepAcrossScenes(GameObject& object);

  // Return the first component of a class or interface in any scene, or all of them.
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
  std::vector<std::unique_ptr<RuntimeSystem>> _systems;  // in the order of their creation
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
