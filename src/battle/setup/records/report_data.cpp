/*
 * Turns collected battle data into comma-separated fields for the report, with flags written as 1
 * or 0.
 */
#include "battle/setup/records/report_data.h"

#include "base/format.h"

namespace Brannick::Setup {

std::string DeadEnemyData::ToRequestString() const {
  return Base::Format("{0},{1},{2},{3},{4},{5}", EnemyId, KillOrder, Wave,
                      static_cast<int32_t>(HeroColor), Name, IsBoss ? 1 : 0);
}

void AutoBattleUsageData::ChangeState(bool isTurnedOn) {
  // Only a change from off to on counts: on, on, off, on from an initial off gives 2.
  if (isTurnedOn && !_isTurnedOn) ++_turnedOnCount;
  _isTurnedOn = isTurnedOn;
}

std::string AutoBattleUsageData::ToRequestString() const {
  return Base::Format("{0},{1},{2}", _initialState ? 1 : 0, _isTurnedOn ? 1 : 0, _turnedOnCount);
}

}  // namespace Brannick::Setup
