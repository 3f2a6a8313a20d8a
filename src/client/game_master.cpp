/*
 * Gets the game master its logger, then forwards the logged lines to the engine's log and trims
 * the old log files.
 */
#include "client/game_master.h"

#include "framework/core/kernel/dependency_injector.h"
#include "platform/device/log.h"
#include "platform/fields/class_info.h"

namespace Client {
namespace {

const Platform::Registered<GameMaster> registered;

// On whatever thread logs, so it touches nothing of the game master.
void ShowLine(const Ostrel::Core::GLogMessageArgs& line) {
  using Ostrel::Core::Priority;
  // Priorities above Error count as errors too, and whatever is neither these nor Warning becomes
  // a plain line.
  const auto type = line.Priority >= Priority::Error     ? Platform::LogType::Error
                    : line.Priority == Priority::Warning ? Platform::LogType::Warning
                                                         : Platform::LogType::Log;
  Platform::Log::Write(type, line.FormattedMessage);
}

}  // namespace

void GameMaster::LoadGame(Ostrel::Core::IDependencyInjector& dependencyInjector) {
  // Has to come first, since the lines below use _logger, which only OstrelInject sets.
  Ostrel::Core::DependencyInjector::Inject(Object(), &dependencyInjector);
  // Comes before the cleanup, so that the message about removed files is shown too.
  _shownLines = _logger->LogMessageEvent.Subscribe(&ShowLine);
  const int removed = _logger->CleanUp(KeepOldLogFilesAmount);
  _logger->Info("removed old logs amount: " + std::to_string(removed));
}

void GameMaster::OstrelInject(Ostrel::Core::IContainer& container) {
  _logger = container.Resolve<Ostrel::Core::OstrelLogger>();
}

}  // namespace Client
