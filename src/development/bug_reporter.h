#pragma once

#include <string>
#include <utility>
#include <vector>

#include "app/contract/forward.h"
#include "base/callback.h"

namespace Brannick::Development {

// What testers send when something is wrong: what they say, a picture of the screen, the logs and
// the last battle. The player's token is taken out of all texts.
class BugReporter {
 public:
  struct Report {
    std::string Reporter;
    std::string Title;
    std::string Description;
    std::string Priority;
    std::string Component;
  };
  using Texts = std::vector<std::pair<std::string, std::string>>;  // name and content

  explicit BugReporter(ServiceLocator& services) : _services(services) {}

  // Takes the picture, and then opens the form.
  void ShowBugReporterWindow() const;
  std::string GetScreenshotPath() const;
  // The newest log files, the oldest of them first.
  std::vector<std::string> GetLogs(size_t count) const;
  std::string CollectLogs() const;
  // Tells whether the report has arrived.
  void SendBugReport(const Report& report, Base::Callback<void(bool hasArrived)> ended) const;

  // The files by which the last battle can be played again, as they are called in the archive.
  static std::vector<std::string> BattleFiles();
  // A zip archive; empty when it can't be made.
  static std::string Compress(const Texts& texts);

 private:
  Texts CollectTexts() const;

  ServiceLocator& _services;
};

}  // namespace Brannick::Development
