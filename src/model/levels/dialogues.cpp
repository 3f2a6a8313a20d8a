/*
 * Builds an index of the dialogues by stage and answers lookups from it. The index is refilled
 * with each refresh, so a lookup updates the cache first.
 */
#include "model/levels/dialogues.h"

#include "base/format.h"
#include "services/log/glog.h"

namespace Brannick::Model {
namespace {

const Data::RegisteredObject<DialoguesCache> registered;

}  // namespace

std::shared_ptr<Dialogue> DialoguesCache::GetDialogueAtStage(uint16_t stage) {
  UpdateCacheIfNecessary();
  const std::shared_ptr<Dialogue>* const found = _dialoguesStages.Find(stage);
  return found ? *found : nullptr;
}

void DialoguesCache::RefreshCache() {
  // The base class has to refresh first, because the loop below takes its objects from Objects().
  ArrayDataCache::RefreshCache();
  _dialoguesStages.Clear();
  for (const Tables::StaticDialogueEntity& row : _dataRoot.StaticDialogues().Collection()) {
    // Emplace keeps the first dialogue of a stage. If dialogues 4 and 9 both have stage 12, 4
    // stays and the error names it.
    const auto [kept, isFirst] = _dialoguesStages.Emplace(row.StageNo(), Objects().Get(row.Id()));
    if (isFirst) continue;
    GLog::Error(Base::Format("Multiple dialogues per stage no: {0}, displaying only: {1}",
                             row.StageNo(), (*kept)->Data().Id()));
  }
}

}  // namespace Brannick::Model
