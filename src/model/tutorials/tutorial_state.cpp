#include "model/tutorials/tutorial_state.h"

namespace Brannick::Model {
namespace {

const Data::RegisteredObject<TutorialsStateCache> registered;

}  // namespace

bool TutorialsStateCache::IsTutorialCompleted(std::string_view tutorialType) {
  const auto* const record = FindRecord(tutorialType);
  return record && record->Completed();
}

uint16_t TutorialsStateCache::GetSavedStep(std::string_view tutorialType) {
  const auto* const record = FindRecord(tutorialType);
  return record ? record->Step() : 1;
}

std::optional<std::string> TutorialsStateCache::GetSavedClientVersion(
    std::string_view tutorialType) {
  const auto* const record = FindRecord(tutorialType);
  return record ? record->ClientVersion() : std::nullopt;
}

const Tables::PlayerTutorialRef* TutorialsStateCache::FindRecord(std::string_view tutorialType) {
  UpdateCacheIfNecessary();
  const auto* const found = _cache.Find(tutorialType);
  return found ? &(*found)->Data() : nullptr;
}

void TutorialsStateCache::RefreshCache() {
  DictionaryDataCache::RefreshCache();
  _cache.Clear();
  for (const auto& [id, state] : Objects())
    _cache.Set(state->Data().Type().value_or(""), state);
}

}  // namespace Brannick::Model
