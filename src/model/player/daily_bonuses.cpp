/*
 * A static object registers the daily bonuses cache during static initialization.
 */
#include "model/player/daily_bonuses.h"

namespace Brannick::Model {
namespace {

const Data::RegisteredObject<DailyBonusesCache> registered;

}  // namespace
}  // namespace Brannick::Model
