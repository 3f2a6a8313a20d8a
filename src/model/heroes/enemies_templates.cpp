/*
 * Looks up enemy templates by id and falls back to the shared empty one, with a warning if the
 * caller wants it.
 */
#include "model/heroes/enemies_templates.h"

#include "base/format.h"
#include "model/records/missing_rows.h"
#include "services/log/glog.h"

namespace Brannick::Model {
namespace {

const Data::RegisteredObject<EnemiesTemplatesCache> registered;

}  // namespace

std::shared_ptr<EnemyTemplate> EnemiesTemplatesCache::GetOrDefault(uint16_t enemyTemplateId,
                                                                   bool logWhenNotFound) {
  if (auto found = Find(enemyTemplateId)) return found;
  // The order matters: a lookup without logging never reaches IsFirstMiss, so it can't use up the
  // warning for this id.
  if (logWhenNotFound && MissingRows::Of(_dataRoot).IsFirstMiss<EnemyTemplate>(enemyTemplateId)) {
    GLog::Warning("Could not find enemy template",
                  {Base::Format("Enemy template ID: {0}", enemyTemplateId)});
  }
  return MissingRows::Of(_dataRoot).Get<EnemyTemplate>();
}

}  // namespace Brannick::Model
