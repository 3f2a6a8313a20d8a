/*
 * Queues reports under a mutex and raises them as events on the thread that calls RaiseReported.
 * The state flags change only there, so the getters don't show a report before that.
 */
#include "platform/application.h"

#include <utility>

namespace Platform {

void Application::ReportPause(bool isPaused) {
  Report([=, this] {
    // Compared when raised, not when reported: repeats raise nothing, but a pause and its end
    // within one frame raise both events.
    if (std::exchange(_isPaused, isPaused) != isPaused) Paused.Raise(isPaused);
  });
}

void Application::ReportFocus(bool hasFocus) {
  Report([=, this] {
    if (std::exchange(_hasFocus, hasFocus) != hasFocus) FocusChanged.Raise(hasFocus);
  });
}

void Application::ReportLowMemory() {
  Report([this] { LowMemory.Raise(); });
}

void Application::ReportUnhandledException(std::exception_ptr error) {
  Report([this, error = std::move(error)] { UnhandledException.Raise(error); });
}

void Application::Quit() {
  Report([this] {
    if (!std::exchange(_hasQuit, true)) Quitting.Raise();
  });
}

void Application::Report(std::function<void()> event) {
  const std::lock_guard lock(_mutex);
  _reported.push_back(std::move(event));
}

void Application::RaiseReported() {
  std::vector<std::function<void()>> reported;
  {
    // Swapped out so that the events run without the lock. A handler may then report again, which
    // waits for the next call.
    const std::lock_guard lock(_mutex);
    reported.swap(_reported);
  }
  for (const auto& raise : reported)
    raise();
}

}  // namespace Platform
