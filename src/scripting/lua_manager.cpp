/*
 * Runs each script in a fresh `Interpreter` that has the registered classes as globals.
 * `Initialize` reads the configuration into the list of types, and `ExecuteScript` only offers
 * what is in that list when it starts. Errors end up in the log, whether they come during the run
 * or from callbacks after it. Interpreters are held weakly, so they live on only while something
 * else, such as a script function, keeps them.
 */
#include "scripting/lua_manager.h"

#include <algorithm>

#include "framework/core/kernel/code_statics.h"
#include "scripting/host_class.h"

namespace Brannick::Scripting {

using Ostrel::Core::CodeStatics;

LuaManager::LuaManager(std::shared_ptr<Ostrel::Core::IOstrelLogger> logger)
    : _logger(std::move(logger), "LUA") {}

LuaManager::~LuaManager() {
  for (const auto& each : _interpreters) {
    // An interpreter can outlive the manager, but its callbacks use `this`. Once closed, its
    // script functions do nothing.
    if (const auto interpreter = each.lock()) interpreter->Close();
  }
}

bool LuaManager::Initialize(std::string_view config) {
  const auto types = RegisteredTypesParser::Parse(config, _logger);
  return types && RegisterTypes(*types);
}

bool LuaManager::RegisterTypes(const std::vector<RegisteredType>& types) {
  for (const RegisteredType& type : types) {
    // `ExecuteScript` dereferences `SystemType`, so a type without a class must not get into the
    // list. The same class under another global name counts as a different type.
    if (!type.SystemType || std::ranges::find(_initializedTypes, type) != _initializedTypes.end()) {
      continue;
    }
    _initializedTypes.push_back(type);
    if (CodeStatics::IsDevelopmentBuild()) _logger.Info("registered type: " + type.FullName);
  }
  return true;
}

bool LuaManager::ExecuteScript(const std::string& code, const std::string& method,
                               const std::vector<Argument>& arguments,
                               Base::Callback<void()> onCallbackError) {
  if (code.empty()) {
    _logger.Error("null code to execute");
    return false;
  }
  // Without this, the list would grow with each script.
  std::erase_if(_interpreters, [](const auto& each) { return each.expired(); });
  const auto interpreter =
      Interpreter::Create([this](std::string_view message) { PrintLog(message); });
  _interpreters.push_back(interpreter);
  interpreter->SetOnError([this, onCallbackError](const std::string& error) {
    _logger.Error(error, {"error running lua script"});
    onCallbackError();
  });
  try {
    interpreter->Do([&](lua_State* lua) {
      for (const RegisteredType& type : _initializedTypes) {
        PushClass(lua, *type.SystemType);
        lua_setglobal(lua, type.RegisteredStaticName.c_str());
        if (CodeStatics::IsDevelopmentBuild()) {
          _logger.Info("set script global: " + type.RegisteredStaticName + " => " + type.FullName);
        }
      }
      Interpreter::Run(lua, code);
      // A missing function is no error. One that exists stays on the stack for `lua_call`, which
      // relies on each argument pushing exactly one value.
      if (method.empty() || lua_getglobal(lua, method.c_str()) != LUA_TFUNCTION) return;
      for (const Argument& push : arguments)
        push(lua);
      lua_call(lua, static_cast<int>(arguments.size()), 0);
    });
  } catch (const ScriptError& error) {
    _logger.Error(error.what(), {"error running lua script"});
    return false;
  }
  return true;
}

void LuaManager::PrintLog(std::string_view message) {
  _logger.Info(message);
}

}  // namespace Brannick::Scripting
