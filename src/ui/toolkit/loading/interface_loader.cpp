#include "ui/toolkit/loading/interface_loader.h"

#include "app/contract/service_locator.h"
#include "framework/core/threading/coroutine_runner.h"
#include "platform/content/content.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<InterfaceLoader> registered;

}  // namespace

Platform::Routine InterfaceLoader::LoadAsync() {
  if (std::exchange(_hasLoadingStarted, true)) co_return;
  Platform::Routine loading = LoadLoaderAsync(this);
  co_await loading;
  _loadingFinishedEvent();
}

void InterfaceLoader::Load() {
  if (!_hasLoadingStarted) Services().CoroutineRunner()->Run(LoadAsync(), this);
}

Platform::Routine InterfaceLoader::LoadLoaderAsync(Handle loader) {
  for (size_t i = 0; loader && i < loader->_objectsToLoad.size(); ++i) {
    if (loader->_loadOneObjectPerFrame) co_await Platform::NextFrame();
    const Platform::GameObject& made =
        loader->_objectsToLoad[i]->Instantiate(loader->_targetParent.Get());
    if (!loader->_loadNestedLoaders) continue;
    for (InterfaceLoader* const nested : made.GetAll<InterfaceLoader>()) {
      Platform::Routine loading = LoadLoaderAsync(nested);
      co_await loading;
    }
  }
}

void InterfaceLoader::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.SameObject(FIELDS(_targetParent));
  fields.Optional(FIELDS(_objectsToLoad));
  fields(FIELDS(_loadOneObjectPerFrame, _loadNestedLoaders, _loadingFinishedEvent));
  fields.Call("Load", &InterfaceLoader::Load);
}

}  // namespace Brannick::Ui
