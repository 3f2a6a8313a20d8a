#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/callback.h"
#include "framework/core/log/logger.h"
#include "scripting/interpreter.h"
#include "scripting/registered_types.h"

namespace Brannick::Scripting {

// Runs the scripts that come with the game's data, each call in a new interpreter. Scripts can use
// the classes that the server's configuration names, if the game has listed them.
class LuaManager {
 public:
  using Argument = Base::Callback<void(lua_State*)>;  // pushes one value

  explicit LuaManager(std::shared_ptr<Ostrel::Core::IOstrelLogger> logger);
  ~LuaManager();
  LuaManager(const LuaManager&) = delete;
  LuaManager& operator=(const LuaManager&) = delete;

  // Returns false if there is no configuration or it can't be read.
  bool Initialize(std::string_view config);
  bool RegisterTypes(const std::vector<RegisteredType>& types);
  const std::vector<RegisteredType>& InitializedTypes() const { return _initializedTypes; }

  // Runs the code, and then its function `method` if there is one. Returns false on errors.
  // `onCallbackError` is called for later errors, in functions that the script has passed to the
  // game.
  bool ExecuteScript(const std::string& code, const std::string& method = {},
                     const std::vector<Argument>& arguments = {},
                     Base::Callback<void()> onCallbackError = {});
  void PrintLog(std::string_view message);

 private:
  Ostrel::Core::OstrelLoggerWrapper _logger;
  std::vector<RegisteredType> _initializedTypes;
  std::vector<std::weak_ptr<Interpreter>> _interpreters;
};

}  // namespace Brannick::Scripting
