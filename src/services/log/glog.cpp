/*
 * Passes each message to the current logger, or to the platform's log if there is none. Each
 * method holds the shared pointer from GetLogger during its call, so the logger can't be destroyed
 * halfway through it.
 */
#include "services/log/glog.h"

#include <atomic>

#include "platform/device/log.h"

namespace Brannick {
namespace {

// Never destroyed: jobs may log until the very end of the process.
std::atomic<std::weak_ptr<GLog::Logger>>& TheLogger() {
  static auto* const logger = new std::atomic<std::weak_ptr<GLog::Logger>>;
  return *logger;
}

std::string WithEmptyTag(std::string_view text) {
  return "[<none>] " + std::string(text);
}

// The fallback writes additional lines as separate messages ahead of the main one. For example,
// the line "x" of a warning becomes "WARNING INFO: x".
void ListInfo(std::string_view source, const GLog::Lines& additionalInfo) {
  for (const std::string& line : additionalInfo)
    GLog::Info(std::string(source) + " INFO: " + line);
}

}  // namespace

// A null logger empties the weak pointer, and messages go to the platform's log again.
void GLog::SetLogger(const std::shared_ptr<Logger>& logger) {
  TheLogger() = logger;
}

std::shared_ptr<GLog::Logger> GLog::GetLogger() {
  // Loading copies the weak pointer atomically, and lock gives either a logger that stays alive
  // for the caller or null.
  return TheLogger().load().lock();
}

void GLog::Info(std::string_view text, Context context) {
  if (const auto logger = GetLogger()) return logger->Info(text, context);
  Platform::Log::Info(WithEmptyTag(text), context);
}

void GLog::Warning(std::string_view text, Context context, const Lines& additionalInfo) {
  if (const auto logger = GetLogger()) return logger->Warning(text, context, additionalInfo);
  ListInfo("WARNING", additionalInfo);
  Platform::Log::Warning(WithEmptyTag(text), context);
}

void GLog::Error(std::string_view text, Context context, const Lines& additionalInfo) {
  if (const auto logger = GetLogger()) return logger->Error(text, context, additionalInfo);
  ListInfo("ERROR", additionalInfo);
  Platform::Log::Error(WithEmptyTag(text), context);
}

void GLog::Exception(const std::exception_ptr& error, Context context,
                     const Lines& additionalInfo) {
  if (const auto logger = GetLogger()) return logger->Exception(error, context, additionalInfo);
  ListInfo("EXCEPTION", additionalInfo);
  Platform::Log::Exception(error, context);
}

}  // namespace Brannick
