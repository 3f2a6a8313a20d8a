#include "client/console.h"

namespace Client {

Console::Console()
    : _log(Platform::Log::ListenOnAnyThread([this](auto, auto, Platform::LogType type) {
        const bool isHarmless =
            type == Platform::LogType::Log || type == Platform::LogType::Warning;
        if (!isHarmless) _hasSeenErrors = true;
      })) {
  Platform::Log::ShowInTerminal(true);
}

Console::~Console() {
  Platform::Log::ShowInTerminal(false);
}

}  // namespace Client
