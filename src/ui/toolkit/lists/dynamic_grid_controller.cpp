/*
 * Creates a copy of a template for each item of a list. `SpawnItems` gives the spawner one
 * callback that supplies the item for an index and one that raises `SetupObjectEvent`, then starts
 * it with the number of items. The items must be set before that, since setting them doesn't spawn
 * anything.
 */
#include "ui/toolkit/lists/dynamic_grid_controller.h"

#include <algorithm>

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "services/log/glog.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<DynamicGridController> registered;

}  // namespace

Item DynamicGridController::ItemAt(int index) const {
  // The cast makes a negative index very large, so one comparison covers both ends.
  if (static_cast<size_t>(index) < _items.size()) return _items[index];
  GLog::Error(
      "DynamicGridController spawned item index if bigger then Items count. Using last items",
      this);
  return _items.empty() ? Item() : _items.back();
}

void DynamicGridController::SpawnItems() {
  TemplateSpawnerConfig& config = _templateSpawner->Config();
  config.GetMessageParameterPerItemAction = {this, &DynamicGridController::ItemAt};
  config.SetupAction = {this, [this](Platform::GameObject& copy, int index) {
                          // Limits the index to match the item that `ItemAt` falls back on: with 3
                          // items, index 5 gives the third item and index 2.
                          const int last = static_cast<int>(_items.size()) - 1;
                          SetupObjectEvent(ItemAt(index), copy, std::min(index, last));
                        }};
  _templateSpawner->Spawn(static_cast<int>(_items.size()));
}

void DynamicGridController::Clear() {
  if (!_templateSpawner) return;
  _templateSpawner->Config().SetupAction = {};
  _templateSpawner->Clear();
}

void DynamicGridController::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields.SameObject(FIELDS(_templateSpawner));
}

}  // namespace Brannick::Ui
