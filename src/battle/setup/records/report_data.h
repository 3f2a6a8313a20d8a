#pragma once

#include <cstdint>
#include <string>

#include "data/tables/static/enumerations.h"

// Data that the scene collects during a battle for the report at its end.
namespace Brannick::Setup {

struct DeadEnemyData {
  uint16_t EnemyId = 0;
  uint16_t KillOrder = 0;  // counted from 1 in each wave
  int64_t Wave = 0;
  Tables::HeroColor HeroColor = Tables::HeroColor::None;
  std::string Name;
  bool IsBoss = false;

  std::string ToRequestString() const;
};

// The use of one hero's skill. Heroes are identified by their position and id.
struct SkillUsedData {
  int32_t PosX = 0;
  uint16_t HeroId = 0;
  int64_t SkillUsedCount = 0;
  uint64_t SkillDirectDamages = 0;
  uint64_t SkillStatusesDamages = 0;
};

class AutoBattleUsageData {
 public:
  explicit AutoBattleUsageData(bool initialState = false)
      : _initialState(initialState), _isTurnedOn(initialState) {}

  bool InitialState() const { return _initialState; }
  void ChangeState(bool isTurnedOn);

  std::string ToRequestString() const;

 private:
  bool _initialState;
  bool _isTurnedOn;
  int32_t _turnedOnCount = 0;
};

}  // namespace Brannick::Setup
