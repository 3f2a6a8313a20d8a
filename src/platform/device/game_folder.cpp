/*
 * Looks beside the program's resolved location for installed game files: /opt/bin/game tries
 * /opt/share/brannick, then /opt/bin.
 */
#include "platform/device/game_folder.h"

namespace Platform {

std::filesystem::path GameFolder() {
  const auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path();
  const auto installed = program.parent_path() / "share" / "brannick";
  return std::filesystem::exists(installed) ? installed : program;
}

}  // namespace Platform
