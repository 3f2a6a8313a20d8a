/*
 * Registers the caches of statuses and combos through objects with static lifetime, and passes
 * both the translated and the plain description of a status to the translation.
 */
#include "battle/setup/records/battle_settings.h"

#include "model/texts/localization.h"

namespace Brannick::Setup {
namespace {

const Data::RegisteredObject<BattleStatusesCache> registeredStatuses;
const Data::RegisteredObject<BattleCombosCache> registeredCombos;

}  // namespace

std::string BattleStatus::Description() const {
  return Model::TranslatedText(Root(), Data().TranslatedStatusDescription(),
                               Data().StatusDescription());
}

}  // namespace Brannick::Setup
