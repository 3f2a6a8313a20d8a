// Data classes in which tutorial scripts can keep their steps. The game itself doesn't use them.
#include "base/number_text.h"
#include "battle/engine/core/point2int.h"
#include "scripting/host_type.h"

namespace Brannick {
namespace {

using Core::Battle::Point2Int;
using Scripting::HostEnum;
using Scripting::HostType;

constexpr const char* kModule = "Brannick.Vantic";

enum class TutorialType : int32_t { Initial, Initial2, Initial3 };
constexpr auto EnumNames(TutorialType) {
  using enum TutorialType;
  return std::to_array<Base::EnumEntry>(
      {{Initial, "Initial"}, {Initial2, "Initial2"}, {Initial3, "Initial3"}});
}

struct TutorialStep {
  std::string LuaFile;
  std::string TutorialTag;
  std::string TextTag;
  std::string BlockPosition;
  std::string StepName;
  bool SaveStepOnStart = false;
  bool SaveStepOnFinish = false;
  bool BlockInput = true;
  int32_t ReturnToStep = 0;
};

struct TutorialStepConfig {
  std::string TutorialTag;
  std::string TextTag;
  Point2Int BlockPosition;
};

// `position` is two numbers with a comma between them. Fewer than 3 characters mean no position.
TutorialStepConfig MakeConfig(std::string tutorialTag, std::string textTag, std::string position) {
  TutorialStepConfig config{std::move(tutorialTag), std::move(textTag), {}};
  if (position.size() < 3) return config;
  const size_t comma = std::min(position.find(','), position.size() - 1);
  const auto column = Base::ParseWhole<int32_t>(position.substr(0, comma));
  const auto row = Base::ParseWhole<int32_t>(position.substr(comma + 1));
  if (!column || !row) throw Scripting::ScriptError("invalid position: " + position);
  config.BlockPosition = {*column, *row};
  return config;
}

const HostEnum<TutorialType> tutorialType(kModule, "Brannick.Vantic.UI.General.TutorialType");

const HostType<TutorialStep> step =
    HostType<TutorialStep>(kModule, "Brannick.Vantic.UI.General.TutorialStep")
        .Makes()
        .Property("LuaFile", &TutorialStep::LuaFile)
        .Property("TutorialTag", &TutorialStep::TutorialTag)
        .Property("TextTag", &TutorialStep::TextTag)
        .Property("BlockPosition", &TutorialStep::BlockPosition)
        .Property("StepName", &TutorialStep::StepName)
        .Property("SaveStepOnStart", &TutorialStep::SaveStepOnStart)
        .Property("SaveStepOnFinish", &TutorialStep::SaveStepOnFinish)
        .Property("BlockInput", &TutorialStep::BlockInput)
        .Property("ReturnToStep", &TutorialStep::ReturnToStep);

const HostType<TutorialStepConfig> stepConfig =
    HostType<TutorialStepConfig>(kModule, "Brannick.Vantic.UI.General.TutorialStepConfig")
        .MakesFrom(&MakeConfig)
        .Property("TutorialTag", &TutorialStepConfig::TutorialTag)
        .Property("TextTag", &TutorialStepConfig::TextTag)
        .Property("BlockPosition", &TutorialStepConfig::BlockPosition);

}  // namespace
}  // namespace Brannick
