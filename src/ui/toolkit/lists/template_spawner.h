#pragma once

#include <memory>
#include <string>
#include <vector>

#include "app/contract/panel_behaviour.h"
#include "base/callback.h"
#include "platform/math/vector.h"
#include "platform/scene/scene_event.h"
#include "ui/toolkit/lists/item.h"

namespace Ostrel::Vantic {
class IPrefabPool;
}
namespace Platform {
class GameObject;
class RectTransform;
}  // namespace Platform

namespace Brannick::Ui {

// The row and column of a copy, as passed to the copy's component.
struct OnSpawnedMessageParams {
  int Row = 0;
  int Column = 0;
  int ItemIndex = 0;  // counted across all rows
  int ColumnsInRowCount = 0;
  Item CustomParameter = {};
};

// What to copy, and to which rows. Only code can set the callbacks, which may be empty.
struct TemplateSpawnerConfig {
  using SetupObject = Base::Callback<void(Platform::GameObject& spawned, int itemIndex)>;
  using GetElementsPerRow = Base::Callback<int(int rowIndex)>;
  using GetMessageParameterPerItem = Base::Callback<Item(int itemIndex)>;

  Platform::Handle<Platform::GameObject> Template;
  std::string SharedPrefabPoolName;  // if set, copies come from this pool of the scene
  std::vector<Platform::Handle<Platform::RectTransform>> RowsTransforms;
  bool SendMessageToSpawnedObjects = true;
  bool ChangeRectTransformSize = false;
  Platform::Vector2 CustomSize;

  // Passed to all copies if `GetMessageParameterPerItemAction` is empty.
  Item CustomOnSpawnMessageParameter = {};
  SetupObject SetupAction = {};
  GetElementsPerRow GetElementsPerRowAction = {};
  GetMessageParameterPerItem GetMessageParameterPerItemAction = {};

  void Describe(Platform::Fields& fields);
};

// The base class of components that are told the position of their copy.
class TemplateSpawnerConfigurableItem : public SceneObject {
 public:
  virtual void OnItemSpawned(const OnSpawnedMessageParams& parameters) = 0;
};

// Fills rows with copies of a template. The next spawn reuses the existing copies first.
class TemplateSpawner : public SceneObject, public ISpawner {
 public:
  using Row = std::vector<Platform::Handle<Platform::GameObject>>;

  void Spawn(const TemplateSpawnerConfig& config, int elementsPerRow);
  void Clear() override;

  // Null entries stand for copies that could not be created.
  const std::vector<Row>& SpawnedObjects() const { return _spawnedObjects; }
  Row GetAllSpawnedObjects() const;

  void OnDestroyed() override;

 private:
  void FindSharedPool();
  void SpawnObjects(int elementsPerRow);
  Platform::GameObject* TakeCopy(Row& reused, Platform::GameObject& row);
  Platform::GameObject* MakeCopy(Platform::GameObject& row) const;
  static void OrderSiblings(const Row& row);
  void Return(const Row& copies);
  void SetupObjects();
  void Setup(Platform::GameObject& copy, const OnSpawnedMessageParams& place);

  std::vector<Row> _spawnedObjects;
  Row _free;  // copies that wait for the next spawn
  std::shared_ptr<Ostrel::Vantic::IPrefabPool> _sharedPool;
  TemplateSpawnerConfig _config;
};

// Spawns the copies that a layout describes, at a set moment or when `Spawn` is called.
class TemplateSpawnerHelper : public ExtendedBehaviour {
 public:
  enum class TemplateSpawnerMoment : int32_t { Never, OnCreation, OnFirstFrame };
  friend constexpr auto EnumNames(TemplateSpawnerMoment) {
    using enum TemplateSpawnerMoment;
    return std::to_array<Base::EnumEntry>(
        {{Never, "Never"}, {OnCreation, "OnCreation"}, {OnFirstFrame, "OnFirstFrame"}});
  }

  void Spawn() { Spawn(_elementsPerRow); }
  void Spawn(int elementsPerRow);
  void Clear();

  TemplateSpawner& Spawner() const { return *_spawner; }
  // Changes apply to all later spawns.
  TemplateSpawnerConfig& Config() { return _config; }

  void Describe(Platform::Fields& fields) override;

  Platform::SceneEvent<TemplateSpawnerHelper*> OnAllSpawnedEvent;

 protected:
  void CustomAwake() override;
  void CustomStart() override;

 private:
  Platform::Handle<TemplateSpawner> _spawner;
  TemplateSpawnerMoment _autospawnMoment = TemplateSpawnerMoment::Never;
  TemplateSpawnerConfig _config;
  int _elementsPerRow = 0;
};

}  // namespace Brannick::Ui
