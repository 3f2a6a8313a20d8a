#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "data/root/data_cache.h"
#include "data/tables/static/tutorials.h"
#include "model/records/row_wrapper.h"

namespace Brannick::Model {

class LuaScript final : public RowWrapper<LuaScript, Tables::StaticTutorialLuaScriptEntity> {};

class LuaScriptsCache final
    : public Data::ArrayDataCache<Tables::StaticTutorialLuaScripts, LuaScript,
                                  &Tables::StaticTutorialLuaScriptEntity::Id> {
 public:
  explicit LuaScriptsCache(Data::DataRoot& dataRoot) : ArrayDataCache(dataRoot) {}

  // Null if there is no such script.
  std::shared_ptr<LuaScript> GetLuaScript(uint32_t id) { return Find(id); }
  std::optional<std::string> GetSource(uint32_t id) {
    const auto script = GetLuaScript(id);
    return script ? script->Data().Contents() : std::nullopt;
  }
};

}  // namespace Brannick::Model
