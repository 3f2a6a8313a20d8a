/*
 * Turns the JSON configuration into a list of classes for scripts. `Parse` gives up on text that
 * it can't read as a whole, but only logs and skips a single bad entry. Creating a
 * `RegisteredType` already looks up the class, so its pointer can be null in the result.
 */
#include "scripting/registered_types.h"

#include <algorithm>

#include "base/json.h"
#include "base/ordered_map.h"
#include "base/record.h"
#include "scripting/host_class.h"

namespace Brannick::Scripting {

namespace {

struct Data {
  Base::OrderedMap<std::string, std::optional<std::vector<std::string>>> Types;
  RECORD(Types);
};

}  // namespace

// The lookup uses the members, because the parameters have been moved from by then. So
// `SystemType` must stay declared after both names.
RegisteredType::RegisteredType(std::string fullName, std::string assemblyName,
                               std::string staticName)
    : FullName(std::move(fullName)),
      AssemblyName(std::move(assemblyName)),
      RegisteredStaticName(std::move(staticName)),
      SystemType(Catalogue::Find(AssemblyName, FullName)) {
  if (RegisteredStaticName.empty() && SystemType) RegisteredStaticName = SystemType->ShortName();
}

std::optional<std::vector<RegisteredType>> RegisteredTypesParser::Parse(
    std::string_view data, Ostrel::Core::IOstrelLogger& logger) {
  if (data.empty()) return std::nullopt;
  std::optional<Data> read;
  try {
    read = Base::FromJson<std::optional<Data>>(data);
  } catch (const std::exception& error) {
    // Logs only the message. Logging the exception itself would restart the game, which would then
    // fail on the same text again.
    logger.Error(error.what());
    return std::nullopt;
  }
  if (!read) {
    logger.Error("cannot deserialize registered types", {std::string(data)});
    return std::nullopt;
  }

  std::vector<RegisteredType> types;
  for (const auto& [module, names] : read->Types) {
    if (module.empty()) {
      logger.Error("empty assembly name");
      continue;
    }
    if (!names) {
      logger.Warning("empty types in " + module);
      continue;
    }
    for (const std::string& name : *names) {
      const size_t separator = name.find(NAME_SEPARATOR);
      // Both searches agree if there is no separator or just one. "A:B:C" gives 1 and 3 and is
      // skipped.
      if (separator != name.rfind(NAME_SEPARATOR)) {
        logger.Warning("wrong name definition: " + name);
        continue;
      }
      RegisteredType type(name.substr(0, separator), module,
                          separator == name.npos ? "" : name.substr(separator + 1));
      // Compares the final global names too: "M.A" and "M.A:A" are the same if the short name of
      // the class is "A", while "M.A:B" is added as well.
      if (std::ranges::find(types, type) == types.end()) {
        types.push_back(std::move(type));
      } else {
        logger.Warning("cannot add type, same already added: " + name + " assembly:" + module);
      }
    }
  }
  return types;
}

}  // namespace Brannick::Scripting
