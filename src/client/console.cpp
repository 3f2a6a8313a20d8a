/*
 * Shows the engine's log in the terminal for the object's lifetime, while a listener, on whatever
 * thread logs, sets a shared flag for each type but Log and Warning.
 */
#include "client/console.h"

namespace Client {

Console::Console()
    : _hasSeenErrors(std::make_shared<std::atomic<bool>>(false)),
      _log(Platform::Log::ListenOnAnyThread(
          [hasSeenErrors = _hasSeenErrors](auto, auto, Platform::LogType type) {
            const bool isHarmless =
                type == Platform::LogType::Log || type == Platform::LogType::Warning;
            if (!isHarmless) *hasSeenErrors = true;
          })) {
  Platform::Log::ShowInTerminal(true);
}

Console::~Console() {
  Platform::Log::ShowInTerminal(false);
}

}  // namespace Client
