#include <csignal>
#include <cstdio>
#include <exception>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

#include "base/number_text.h"
#include "client/client.h"
#include "platform/window/window.h"

namespace {

// The script ./run prints the same text without building the game first.
constexpr char kUsage[] =
#include "client/usage.txt"
    ;

// Uses the name that the program was started with, since it has another name once it is installed.
void PrintUsage(std::FILE* target, const std::filesystem::path& program) {
  const std::string name = program.filename().string();
  const std::string margin(name.size(), ' ');
  std::fprintf(target, kUsage, name.c_str(), margin.c_str());
}

std::optional<Client::Options> ReadOptions(int count, char** arguments) {
  Client::Options options;
  for (int i = 1; i < count; ++i) {
    const std::string_view argument = arguments[i];
    if (argument == "--headless") {
      options.IsHeadless = true;
    } else if (argument == "--print-player") {
      options.ReportsPlayer = true;
    } else if (argument == "--veteran") {
      options.IsVeteran = true;
    } else if (argument == "--no-tutorials") {
      options.HasTutorials = false;
    } else if (argument == "--data" && i + 1 < count && *arguments[i + 1]) {
      options.DataFolder = arguments[++i];
    } else if (argument == "--frames" && i + 1 < count) {
      options.Frames = Base::ParseWhole<int64_t>(arguments[++i]);
      if (options.Frames.value_or(-1) < 0) return {};
    } else if (argument == "--picture" && i + 1 < count) {
      options.Picture = arguments[++i];
    } else if (argument == "--server" && i + 1 < count) {
      options.Server = arguments[++i];
      if (!options.Server.empty() && !options.Server.ends_with('/')) options.Server += '/';
    } else {
      return {};
    }
  }
  // Only the client's own server can create advanced players, so `--veteran` doesn't work with
  // `--server`.
  if (options.IsVeteran && !options.Server.empty()) return {};
  return options;
}

// Prints the message. Also shows it in a window, since players who start the game from the
// desktop's menu see no terminal. First restores the default signal handlers, so that Ctrl+C still
// ends the process when the game is no longer running.
void Tell(const Client::Options& options, const std::string& trouble) {
  std::signal(SIGINT, SIG_DFL);
  std::signal(SIGTERM, SIG_DFL);
  std::fprintf(stderr, "%s\n", trouble.c_str());
  if (!options.IsHeadless) Platform::Window::ShowMessage("Brannick", trouble);
}

int Play(const Client::Options& options) {
  try {
    return Client::Run(options) ? 0 : 1;
  } catch (const std::exception& error) {
    Tell(options, error.what());
    return 1;
  }
}

}  // namespace

int main(int count, char** arguments) {
  if (count == 2 && std::string_view(arguments[1]) == "--help") {
    PrintUsage(stdout, arguments[0]);
    return 0;
  }
  const std::optional<Client::Options> options = ReadOptions(count, arguments);
  if (!options) {
    PrintUsage(stderr, arguments[0]);
    return 2;
  }
  Client::Leave(Play(*options));
}
