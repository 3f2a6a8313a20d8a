#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "base/ordered_map.h"
#include "data/root/data_cache.h"
#include "data/tables/static/tutorials.h"
#include "model/records/row_wrapper.h"

namespace Brannick::Model {

// One step of a tutorial: a script and its configuration.
class PlayerTutorialStep final
    : public RowWrapper<PlayerTutorialStep, Tables::StaticTutorialStepEntity> {
 public:
  using Configuration = Base::OrderedMap<std::string, std::string>;

  void UpdateData(Data::DataRoot& dataRoot, const Tables::StaticTutorialStepEntity& row);

  const Configuration& Config() const { return _config; }
  bool BlockInput() const { return ReadFlag("BlockInput") != false; }
  bool SaveStepOnStart() const { return ReadFlag("SaveStepOnStart") == true; }
  bool SaveStepOnFinish() const { return ReadFlag("SaveStepOnFinish") == true; }
  // Requests to this endpoint save the step. Empty if there is none.
  std::string SaveStepOnRequestEndpoint() const;
  // The step at which the tutorial continues after an interruption.
  int32_t ReturnToStep() const { return ReadNumber("ReturnToStep", Data().StepNo() - 1); }
  int32_t AmountOfStepsToSkip() const { return ReadNumber("AmountOfStepsToSkip", 1); }

  std::optional<std::string> LuaScript() const;

 private:
  std::optional<bool> ReadFlag(std::string_view key) const;
  int32_t ReadNumber(std::string_view key, int32_t otherwise) const;

  Configuration _config;
};

class TutorialsStepsCache final
    : public Data::ArrayDataCache<Tables::StaticTutorialSteps, PlayerTutorialStep,
                                  &Tables::StaticTutorialStepEntity::Id> {
 public:
  explicit TutorialsStepsCache(Data::DataRoot& dataRoot) : ArrayDataCache(dataRoot) {}

  // Null if there is no such step.
  std::shared_ptr<PlayerTutorialStep> GetStep(uint32_t id) { return Find(id); }
};

}  // namespace Brannick::Model
