#include "model/tutorials/tutorial_steps.h"

#include "base/format.h"
#include "base/json.h"
#include "base/number_text.h"
#include "base/text.h"
#include "model/tutorials/lua_scripts.h"
#include "services/log/glog.h"

namespace Brannick::Model {
namespace {

const Data::RegisteredObject<TutorialsStepsCache> registered;

// Throws a JsonError if the text isn't an object or contains nested values.
PlayerTutorialStep::Configuration ReadConfiguration(std::string_view text) {
  const Base::JsonDocument document(text);
  if (document.Root().Kind() != Base::JsonKind::Object) document.Root().Refuse("must be an object");
  PlayerTutorialStep::Configuration configuration;
  for (const Base::JsonValue& value : document.Root()) {
    if (value.Kind() == Base::JsonKind::Array || value.Kind() == Base::JsonKind::Object) {
      value.Refuse("must not be nested");
    }
    configuration.Set(value.Name(), std::string(value.Text()));
  }
  return configuration;
}

}  // namespace

void PlayerTutorialStep::UpdateData(Data::DataRoot& dataRoot,
                                    const Tables::StaticTutorialStepEntity& row) {
  RowWrapper::UpdateData(dataRoot, row);
  _config = {};
  const std::string text = row.LuaConfig().value_or("");
  if (text.empty()) return;
  try {
    _config = ReadConfiguration(text);
  } catch (const Base::JsonError& error) {
    GLog::Error(
        Base::Format("Exception while deserializing tutorial step no: {0}, with config: {1}",
                     row.StepNo(), text),
        {error.what()});
  }
}

std::string PlayerTutorialStep::SaveStepOnRequestEndpoint() const {
  const std::string* const endpoint = _config.Find("SaveStepOnRequestEndpoint");
  return endpoint ? *endpoint : "";
}

std::optional<std::string> PlayerTutorialStep::LuaScript() const {
  return Root().LuaScriptsCache().GetSource(Data().LuaScriptId());
}

std::optional<bool> PlayerTutorialStep::ReadFlag(std::string_view key) const {
  const std::string* const text = _config.Find(key);
  if (!text) return std::nullopt;
  if (Base::EqualIgnoringCase(Base::Trim(*text), "true")) return true;
  if (Base::EqualIgnoringCase(Base::Trim(*text), "false")) return false;
  return std::nullopt;
}

int32_t PlayerTutorialStep::ReadNumber(std::string_view key, int32_t otherwise) const {
  const std::string* const text = _config.Find(key);
  return text ? Base::ParseWhole<int32_t>(*text).value_or(otherwise) : otherwise;
}

}  // namespace Brannick::Model
