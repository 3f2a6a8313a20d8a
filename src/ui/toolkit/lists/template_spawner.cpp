#include "ui/toolkit/lists/template_spawner.h"

#include "app/contract/service_locator.h"
#include "framework/core/engine/prefab_pool.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/rect_transform.h"
#include "services/log/glog.h"
#include "ui/toolkit/pools/prefab_pools_manager.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<TemplateSpawnerConfigurableItem, TemplateSpawner, TemplateSpawnerHelper>
    registered;

}  // namespace

void TemplateSpawnerConfig::Describe(Platform::Fields& fields) {
  fields.Template(FIELDS(Template));
  fields.Rows(FIELDS(RowsTransforms));
  fields(FIELDS(SharedPrefabPoolName, SendMessageToSpawnedObjects, ChangeRectTransformSize,
                CustomSize));
}

void TemplateSpawner::FindSharedPool() {
  if (_sharedPool || _config.SharedPrefabPoolName.empty()) return;
  auto* const pools = Services().PrefabPoolsManager();
  if (pools) _sharedPool = pools->GetPool(_config.SharedPrefabPoolName);
}

void TemplateSpawner::Spawn(const TemplateSpawnerConfig& config, int elementsPerRow) {
  _config = config;
  FindSharedPool();
  SpawnObjects(elementsPerRow);
  SetupObjects();
}

void TemplateSpawner::SpawnObjects(int elementsPerRow) {
  Row reused = GetAllSpawnedObjects();
  // Copies are taken from the end, so this makes sure that the first one is reused first.
  std::ranges::reverse(reused);
  _spawnedObjects.clear();
  if (_config.Template) _config.Template->SetActive(false);
  for (size_t i = 0; i < _config.RowsTransforms.size(); ++i) {
    Row& row = _spawnedObjects.emplace_back();
    if (!_config.RowsTransforms[i]) continue;
    Platform::GameObject& parent = _config.RowsTransforms[i]->Object();
    const auto& count = _config.GetElementsPerRowAction;
    const int columns = count ? count(static_cast<int>(i)) : elementsPerRow;
    for (int column = 0; column < columns; ++column)
      row.emplace_back(TakeCopy(reused, parent));
    OrderSiblings(row);
  }
  Return(reused);
}

// Gives the copies in the scene the same order as in `row`.
void TemplateSpawner::OrderSiblings(const Row& row) {
  size_t first = SIZE_MAX;
  for (const auto& copy : row) {
    if (copy) first = std::min(first, copy->SiblingIndex());
  }
  for (const auto& copy : row) {
    if (copy) copy->SetSiblingIndex(first++);
  }
}

Platform::GameObject* TemplateSpawner::TakeCopy(Row& reused, Platform::GameObject& row) {
  Platform::GameObject* copy = nullptr;
  for (Row* const present : {&reused, &_free}) {
    while (!copy && !present->empty()) {
      copy = present->back().Get();
      present->pop_back();
    }
  }
  if (!copy) copy = MakeCopy(row);
  if (!copy) {
    GLog::Error("cannot spawn object", this);
    return nullptr;
  }
  if (copy->Parent() != &row) copy->SetParent(&row, false);
  copy->Transform().SetLocalScale({1, 1, 1});
  copy->SetLayer(row.Layer());
  copy->SetActive(true);
  return copy;
}

Platform::GameObject* TemplateSpawner::MakeCopy(Platform::GameObject& row) const {
  if (_sharedPool) return _sharedPool->GetOrCreate(&row);
  const bool hasTemplate = _config.Template && _config.SharedPrefabPoolName.empty();
  return hasTemplate ? &Platform::Copy(*_config.Template, &row) : nullptr;
}

void TemplateSpawner::Return(const Row& copies) {
  for (const auto& copy : copies) {
    if (!copy) continue;
    if (_sharedPool) {
      _sharedPool->Return(copy.Get());
    } else {
      copy->SetActive(false);
      copy->SetParent(&Object(), false);
      _free.push_back(copy);
    }
  }
}

void TemplateSpawner::SetupObjects() {
  OnSpawnedMessageParams place;
  const std::vector<Row> rows = _spawnedObjects;  // the setup of a copy may cause another spawn
  for (const Row& row : rows) {
    place.ColumnsInRowCount = static_cast<int>(row.size());
    for (place.Column = 0; place.Column < place.ColumnsInRowCount; ++place.Column) {
      if (const auto& copy = row[place.Column]) Setup(*copy, place);
      ++place.ItemIndex;
    }
    ++place.Row;
  }
}

void TemplateSpawner::Setup(Platform::GameObject& copy, const OnSpawnedMessageParams& place) {
  if (auto* const rectangle = copy.Get<Platform::RectTransform>();
      rectangle && _config.ChangeRectTransformSize) {
    rectangle->SetSize(_config.CustomSize);
  }
  if (const auto setup = _config.SetupAction) setup(copy, place.ItemIndex);
  if (!_config.SendMessageToSpawnedObjects) return;
  auto* const item = copy.Get<TemplateSpawnerConfigurableItem>();
  if (!item) return;
  OnSpawnedMessageParams parameters = place;
  const auto& parameter = _config.GetMessageParameterPerItemAction;
  parameters.CustomParameter =
      parameter ? parameter(place.ItemIndex) : _config.CustomOnSpawnMessageParameter;
  item->OnItemSpawned(parameters);
}

TemplateSpawner::Row TemplateSpawner::GetAllSpawnedObjects() const {
  Row all;
  for (const Row& row : _spawnedObjects)
    all.insert(all.end(), row.begin(), row.end());
  return all;
}

void TemplateSpawner::Clear() {
  if (_config.Template) _config.Template->SetActive(false);
  Row all = GetAllSpawnedObjects();
  _spawnedObjects.clear();
  // Copies are reused from the end of the list of free copies, so the first copy must be returned
  // last.
  std::ranges::reverse(all);
  Return(all);
}

// The rows may be outside this object, so their copies must be destroyed here.
void TemplateSpawner::OnDestroyed() {
  if (_sharedPool) return Clear();
  for (const auto& copy : GetAllSpawnedObjects())
    Platform::Destroy(copy.Get());
}

void TemplateSpawnerHelper::CustomAwake() {
  ExtendedBehaviour::CustomAwake();
  if (_autospawnMoment == TemplateSpawnerMoment::OnCreation) Spawn();
}

void TemplateSpawnerHelper::CustomStart() {
  ExtendedBehaviour::CustomStart();
  if (_autospawnMoment == TemplateSpawnerMoment::OnFirstFrame) Spawn();
}

void TemplateSpawnerHelper::Spawn(int elementsPerRow) {
  _spawner->Spawn(_config, elementsPerRow);
  OnAllSpawnedEvent(this);
}

void TemplateSpawnerHelper::Clear() {
  if (_spawner) _spawner->Clear();
}

void TemplateSpawnerHelper::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields.SameObject(FIELDS(_spawner));
  fields(FIELDS(_autospawnMoment, _config, _elementsPerRow, OnAllSpawnedEvent));
}

}  // namespace Brannick::Ui
