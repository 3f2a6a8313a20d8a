/*
 * Owns the scenes, systems and routines of the one runtime and drives them through each frame.
 * Step raises the phases in a fixed order and calls the life cycle's hooks between them, while
 * _runsHooks blocks a nested Step and the removal of scenes. Systems are made when first asked for
 * and destroyed in reverse.
 */
#include "platform/runtime.h"

#include <algorithm>
#include <stdexcept>

#include "platform/life_cycle.h"

namespace Platform {

Runtime* Runtime::_current = nullptr;

Runtime::Runtime() : _lifeCycle(std::make_unique<LifeCycle>()) {
  if (_current) throw std::logic_error("There is a runtime already");
  _current = this;
  AddScene("Persistent").Wake();
  SetActiveScene(AddScene(""));
  ActiveScene().Wake();
}

// Last hooks may still make new objects, so it takes a few rounds, but not any number.
Runtime::~Runtime() {
  for (int round = 0; round < 10; ++round) {
    // The index stays valid if hooks add scenes meanwhile, and the size is read anew each time.
    for (size_t i = 0; i < _scenes.size(); ++i)
      Empty(*_scenes[i]);
  }
  _routines.Close();
  _scenes.clear();
  while (!_systems.empty())
    _systems.pop_back();
  _current = nullptr;
}

Runtime& Runtime::Current() {
  if (!_current) throw std::logic_error("There is no runtime");
  return *_current;
}

void Runtime::CheckNoHooksRun() const {
  if (_runsHooks || _lifeCycle->IsAtWork()) {
    throw std::logic_error("Not to be called from inside of a frame's hooks");
  }
}

void Runtime::Step(double seconds) {
  CheckNoHooksRun();
  _time.Advance(seconds);
  // Raised before _runsHooks is set, so scenes can still be removed in this phase.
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
  // Layout runs again because late updates and burials can change what the first pass arranged.
  // The end-of-frame routines and the drawing then see the result.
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
    // Making a system may request others, which are then stored first. That can resize the table,
    // so the entry is looked up again afterwards. It also means that destruction from the back
    // removes a system before those it requested while being made.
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

void Runtime::Empty(Scene& scene) {
  // Doom only marks the trees; Bury then removes them.
  for (const auto& root : scene._roots)
    _lifeCycle->Doom(*root);
  _lifeCycle->Bury();
}

void Runtime::RemoveScene(Scene& scene) {
  CheckNoHooksRun();
  if (&scene == &PersistentScene()) throw std::invalid_argument("The persistent scene stays");
  Empty(scene);
  if (_activeScene == &scene) {
    // Picks the most recently added of the other scenes. There is always one, since the persistent
    // scene can't be removed.
    const auto other = std::ranges::find_if(_scenes.rbegin(), _scenes.rend(),
                                            [&](const auto& each) { return each.get() != &scene; });
    _activeScene = other->get();
  }
  std::erase_if(_scenes, [&](const auto& each) { return each.get() == &scene; });
}

GameObject* Runtime::FindObject(std::string_view name) const {
  for (const auto& scene : _scenes) {
    if (GameObject* const found = scene->Find(name)) return found;
  }
  return nullptr;
}

void Runtime::KeepAcrossScenes(GameObject& object) {
  object.MakeRoot(PersistentScene());
}

}  // namespace Platform
