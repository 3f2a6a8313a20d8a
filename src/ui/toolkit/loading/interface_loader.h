#pragma once

#include <memory>
#include <vector>

#include "app/contract/scene_object.h"
#include "platform/frame/routine.h"
#include "platform/scene/handle.h"
#include "platform/scene/scene_event.h"

namespace Platform {
class GameObject;
class Template;
}  // namespace Platform

namespace Brannick::Ui {

// Creates parts of the interface while the loading screen is still visible.
class InterfaceLoader : public SceneObject {
 public:
  // Does nothing after the first call.
  Platform::Routine LoadAsync();
  void Load();

  void Describe(Platform::Fields& fields) override;

 private:
  using Handle = Platform::Handle<InterfaceLoader>;

  // Creates the objects of `loader`. If a new object has loaders too, they run before the next
  // object is created.
  static Platform::Routine LoadLoaderAsync(Handle loader);

  Platform::Handle<Platform::GameObject> _targetParent;
  std::vector<std::shared_ptr<Platform::Template>> _objectsToLoad;
  bool _loadOneObjectPerFrame = false;
  bool _loadNestedLoaders = true;
  Platform::SceneEvent<> _loadingFinishedEvent;

  // Set at run time, not by layouts.
  bool _hasLoadingStarted = false;
};

}  // namespace Brannick::Ui
