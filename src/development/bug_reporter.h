#pragma once

#include <string>
#include <utility>
#include <vector>

#include "app/contract/forward.h"
#include "base/callback.h"

namespace Brannick::Development {

// Sends the bug reports of testers, with their description, a screenshot, the logs and the last
// battle. The player's login token is removed from all texts.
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

  // Takes the screenshot, and then opens the form.
  void ShowBugReporterWindow() const;
  std::string GetScreenshotPath() const;
  // Returns the newest log files as texts, the oldest of them first.
  std::vector<std::string> GetLogs(size_t count) const;
  std::string CollectLogs() const;
  // `ended` receives whether the report has arrived.
  void SendBugReport(const Report& report, Base::Callback<void(bool hasArrived)> ended) const;

  // Returns the files that are needed to replay the last battle, by their names in the archive.
  static std::vector<std::string> BattleFiles();
  // Returns a zip archive, or an empty string if it can't be created.
  static std::string Compress(const Texts& texts);

 private:
  Texts CollectTexts() const;

  ServiceLocator& _services;
};

}  // namespace Brannick::Development
