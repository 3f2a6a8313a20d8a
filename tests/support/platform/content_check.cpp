#include "tests/support/platform/content_check.h"

#include "platform/content/content.h"
#include "platform/device/log.h"
#include "platform/fields/class_info.h"
#include "platform/frame/runtime.h"

std::string FindMissingClasses() {
  using namespace Platform;
  const Runtime runtime;
  std::string found;
  const Subscription log =
      Log::Listen([&](auto message, auto, LogType) { found.append(message).append("\n"); });
  for (const ClassInfo* const type : ClassInfo::All()) {
    if (type->IsAbstract() || type->Name().find("{anonymous}") != std::string_view::npos) continue;
    const std::string name(type->Name());
    Template::Read("object \"" + name + "\" { \"" + name + "\" {} }", name);
  }
  return found;
}
