#include "model/tutorials/tutorials.h"

#include <algorithm>

#include "app/contract/app_info.h"
#include "base/format.h"
#include "base/number_text.h"
#include "base/sort.h"
#include "base/text.h"
#include "model/tutorials/lua_scripts.h"
#include "model/tutorials/tutorial_state.h"
#include "services/log/glog.h"

namespace Brannick::Model {
namespace {

const Data::RegisteredObject<TutorialsCache> registered;

std::optional<ClientVersion> ReadVersion(std::string_view text) {
  ClientVersion version;
  for (const std::string_view part : Base::Split(text, ".")) {
    const auto number = Base::ParseWhole<int32_t>(part);
    if (!number || *number < 0) return std::nullopt;
    version.push_back(*number);
  }
  return version.size() >= 2 && version.size() <= 4 ? std::optional(version) : std::nullopt;
}

}  // namespace

void PlayerTutorial::UpdateData(Data::DataRoot& dataRoot, const Tables::StaticTutorialEntity& row) {
  RowWrapper::UpdateData(dataRoot, row);
  _completed = dataRoot.TutorialsStateCache().IsTutorialCompleted(Type());
  const std::string version = row.ClientVersion().value_or("");
  _clientVersion = ReadVersion(version);
  if (!_clientVersion) {
    GLog::Error(
        Base::Format("The client version of tutorial {0} can't be read: {1}", row.Id(), version));
  }
}

int32_t PlayerTutorial::SavedStep() const {
  return Root().TutorialsStateCache().GetSavedStep(Type());
}

std::optional<std::string> PlayerTutorial::StartedOnClientVersion() const {
  return Root().TutorialsStateCache().GetSavedClientVersion(Type());
}

std::optional<std::string> PlayerTutorial::StartMoment() const {
  return Root().LuaScriptsCache().GetSource(Data().LuaScriptId());
}

std::vector<std::shared_ptr<PlayerTutorialStep>> PlayerTutorial::Steps() const {
  std::vector<std::shared_ptr<PlayerTutorialStep>> steps;
  for (const uint32_t id : Data().StepsId()) {
    if (auto step = Root().TutorialsStepsCache().GetStep(id)) steps.push_back(std::move(step));
  }
  Base::StableSort(steps, [](const auto& a, const auto& b) -> bool {
    return a->Data().StepNo() < b->Data().StepNo();
  });
  return steps;
}

TutorialsCache::TutorialsCache(Data::DataRoot& dataRoot)
    : ArrayDataCache(dataRoot),
      _appVersion(ReadVersion(AppInfo::AppVersion()).value_or(ClientVersion())) {}

TutorialsCache::Tutorial TutorialsCache::GetTutorial(std::string_view tutorialName) {
  std::vector<Tutorial> versions;
  for (const auto& [id, tutorial] : Data()) {
    if (tutorial->Type() == tutorialName) versions.push_back(tutorial);
  }
  if (versions.size() == 1) return versions.front();
  Tutorial newest;
  for (const Tutorial& each : versions) {
    const auto& version = each->ClientVersion();
    if (!version || *version > _appVersion) continue;
    if (!newest || *version > *newest->ClientVersion()) newest = each;
  }
  return newest;
}

std::vector<TutorialsCache::Tutorial> TutorialsCache::GetAllPerType() {
  std::vector<std::string> types;
  std::vector<Tutorial> tutorials;
  for (const auto& [id, tutorial] : Data()) {
    if (std::ranges::find(types, tutorial->Type()) != types.end()) continue;
    types.push_back(tutorial->Type());
    if (auto chosen = GetTutorial(types.back())) tutorials.push_back(std::move(chosen));
  }
  return tutorials;
}

}  // namespace Brannick::Model
