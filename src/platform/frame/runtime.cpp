#include "platform/frame/runtime.h"

#include <algorithm>
#include <stdexcept>

#include "platform/scene/life_cycle.h"

namespace Platform {

Runtime* Runtime::_current = nullptr;

Runtime::Runtime() : _lifeCycle(std::make_unique<LifeCycle>()) {
  if (_current) throw std::logic_error("A runtime already exists");
  _current = this;
  AddScene("Persistent").Wake();
  SetActiveScene(AddScene(""));
  ActiveScene().Wake();
}

// Empties the persistent scene last, since the other scenes use its objects. It is the first scene
// in the list. OnDisabled and OnDestroyed may still move objects to scenes that were already empty,
// so these scenes are searched again.
Runtime::~Runtime() {
  const auto hasRoots = [](const auto& scene) { return !scene->Roots().empty(); };
  for (auto scene = std::ranges::find_if(_scenes.rbegin(), _scenes.rend(), hasRoots);
       scene != _scenes.rend();
       scene = std::ranges::find_if(_scenes.rbegin(), _scenes.rend(), hasRoots)) {
    Empty(**scene);
  }
  _routines.Close();
  _scenes.clear();
  while (!_systems.empty()) {
    const auto last = std::move(_systems.back());
    _systems.pop_back();
    std::ranges::replace(_systemsByIndex, last.get(), nullptr);
  }
  // Frees the objects that belonged to systems. Their destructors may still use the runtime.
  _lifeCycle->Bury();
  _current = nullptr;
}

Runtime& Runtime::Current() {
  if (!_current) throw std::logic_error("There is no runtime");
  return *_current;
}

void Runtime::CheckNoHooksRun() const {
  if (_runsHooks || _lifeCycle->MayRunHooks()) {
    throw std::logic_error("Must not be called from inside a hook");
  }
}

void Runtime::Step(double seconds) {
  CheckNoHooksRun();
  _time.Advance(seconds);
  On(FramePhase::Loading).Raise();
  _runsHooks = true;
  On(FramePhase::Input).Raise();
  _lifeCycle->CallFirstFrames();
  _lifeCycle->CallUpdates();
  On(FramePhase::Tweens).Raise();
  _routines.Step();
  On(FramePhase::Animators).Raise();
  On(FramePhase::Layout).Raise();
  _lifeCycle->CallLateUpdates();
  _lifeCycle->Bury();
  On(FramePhase::Layout).Raise();
  _routines.StepEndOfFrame();
  On(FramePhase::Drawing).Raise();
  _runsHooks = false;
}

size_t Runtime::NextSystemIndex() {
  static size_t count = 0;
  return count++;
}

RuntimeSystem& Runtime::SystemAt(size_t index, MakeSystem make) {
  if (index >= _systemsByIndex.size()) _systemsByIndex.resize(index + 1);
  if (!_systemsByIndex[index]) {
    auto system = make(*this);
    _systemsByIndex[index] = system.get();
    _systems.push_back(std::move(system));
  }
  return *_systemsByIndex[index];
}

Scene& Runtime::AddScene(std::string name) {
  _scenes.push_back(std::unique_ptr<Scene>(new Scene(std::move(name))));
  return *_scenes.back();
}

// OnDisabled and OnDestroyed may add new roots. These never wake, so they can't add further ones,
// and the loop comes to an end.
void Runtime::Empty(Scene& scene) {
  scene._isAwake = false;
  while (!scene._roots.empty()) {
    for (const auto& root : scene._roots)
      _lifeCycle->Doom(*root);
    _lifeCycle->Bury();
  }
}

void Runtime::RemoveScene(Scene& scene) {
  CheckNoHooksRun();
  if (&scene == &PersistentScene())
    throw std::invalid_argument("The persistent scene can't be removed");
  Empty(scene);
  if (_activeScene == &scene) {
    const auto other = std::ranges::find_if(_scenes.rbegin(), _scenes.rend(),
                                            [&](const auto& each) { return each.get() != &scene; });
    _activeScene = other->get();
  }
  std::erase_if(_scenes, [&](const auto& each) { return each.get() == &scene; });
}

void Runtime::KeepAcrossScenes(GameObject& object) {
  object.MakeRoot(PersistentScene());
}

}  // namespace Platform
