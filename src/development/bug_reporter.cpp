/*
 * Gathers what is needed to look into a bug and sends it as one request. Showing the window saves
 * a screenshot under a fixed name, and sending picks that file up again, so the window has to come
 * first. The texts go through one chain: the newest logs are joined, the battle files are added,
 * the login token is replaced, and the result is zipped in memory. Missing pieces are left out or
 * sent empty instead of stopping the report. Only a missing error sender ends it at once.
 */
#include "development/bug_reporter.h"

#include <zip.h>

#include <algorithm>
#include <filesystem>
#include <memory>

#include "app/contract/panel_type.h"
#include "app/contract/panels_manager.h"
#include "app/contract/service_locator.h"
#include "base/text.h"
#include "battle/setup/start/last_battle.h"
#include "data/root/data_root.h"
#include "data/root/player_login_manager.h"
#include "framework/services/storage/file_storage.h"
#include "framework/services/storage/remove_file.h"
#include "model/levels/level.h"
#include "model/levels/levels.h"
#include "net/requests/diagnostic_requests.h"
#include "platform/picture/screen_picture.h"
#include "services/log/glog.h"
#include "services/reports/error_sender.h"

namespace Brannick::Development {
namespace {

constexpr std::string_view kScreenshot = "screenshot.png";
constexpr std::string_view kLogs = "ostrel/logs";
constexpr size_t kSentLogCount = 2;

}  // namespace

std::string BugReporter::GetScreenshotPath() const {
  return _services.FileStorage()->GetAbsolutePath(kScreenshot);
}

void BugReporter::ShowBugReporterWindow() const {
  // The old picture goes first, so that a failed save doesn't leave the picture of an earlier bug
  // to be sent.
  TryRemoveFile(*_services.FileStorage(), kScreenshot);
  Platform::ScreenPicture::Current().Save(GetScreenshotPath());
  GLog::Info("screenshot created");
  if (_services.PanelsManager()) _services.PanelsManager()->Open(PanelType::BugReporter);
}

// The names of log files are the start times of their runs, so the newest ones come last.
std::vector<std::string> BugReporter::GetLogs(size_t count) const {
  std::vector<std::string> paths = _services.FileStorage()->GetAllFilesInDirectory(kLogs, false);
  std::ranges::sort(paths);
  // Erases all but the last `count` paths. Of 5 files and a count of 2, the first 3 go. With 1
  // file, the minimum is 1 and nothing is erased, where subtracting 2 would step before the
  // beginning.
  paths.erase(paths.begin(),
              paths.end() - static_cast<std::ptrdiff_t>(std::min(count, paths.size())));
  std::vector<std::string> logs;
  for (const std::string& path : paths) {
    if (auto text = _services.FileStorage()->LoadText(path)) logs.push_back(std::move(*text));
  }
  return logs;
}

std::string BugReporter::CollectLogs() const {
  std::string text;
  for (const std::string& log : GetLogs(kSentLogCount))
    text.append("----------------------- NEXT LOG -----------------------\n").append(log);
  return text;
}

std::vector<std::string> BugReporter::BattleFiles() {
  // These are both the paths in the storage and the names in the archive. `battle.last` and
  // `battle.replay` look for the same paths in an unpacked report.
  return {std::string(Setup::LAST_BATTLE_INIT_FILE), std::string(Setup::LAST_BATTLE_MOVES_FILE),
          "DataRoot/" + std::string(Setup::DATA_ROOT_FILE)};
}

BugReporter::Texts BugReporter::CollectTexts() const {
  Texts texts = {{"log.txt", CollectLogs()}};
  auto& files = *_services.FileStorage();
  for (const std::string& name : BattleFiles()) {
    if (!files.FileExists(name)) continue;
    auto text = files.LoadText(name);
    if (text && !text->empty()) texts.emplace_back(name, std::move(*text));
  }
  // Must happen after all texts are collected and before they are zipped, since the token can't be
  // found in compressed data.
  const std::string token = _services.LoginManager()->Token();
  for (auto& [name, text] : texts) {
    if (!token.empty()) text = Base::ReplaceAll(text, token, "(token)");
  }
  return texts;
}

void BugReporter::SendBugReport(const Report& report,
                                Base::Callback<void(bool hasArrived)> ended) const {
  auto* const sender = ErrorSender::Current();
  if (!sender) return ended(false);
  const auto level = _services.DataRoot()->Levels().TryGetCurrentLevel(Tables::LevelType::Campaign);
  auto& files = *_services.FileStorage();
  sender->Send(
      std::make_shared<Net::ReportBugRequest>(Net::ReportBugRequest::Report{
          .Reporter = report.Reporter,
          .Title = report.Title,
          .Description = report.Description,
          .Priority = report.Priority,
          .Component = report.Component,
          .ZippedLogs = Compress(CollectTexts()),
          .Screenshot =
              files.FileExists(kScreenshot) ? files.LoadText(kScreenshot).value_or("") : "",
          .StageNo = level ? static_cast<int32_t>(level->Data().No()) : -1}),
      std::move(ended));
}

std::string BugReporter::Compress(const Texts& texts) {
  zip_error_t error;
  zip_error_init(&error);
  zip_source_t* const memory = zip_source_buffer_create(nullptr, 0, 0, &error);
  if (!memory) return "";
  // Otherwise, closing the archive would free the memory, which is still needed after that.
  zip_source_keep(memory);
  // The source has two references now. The archive takes over the first when it opens, and `kept`
  // releases the second at each return.
  const std::unique_ptr<zip_source_t, decltype(&zip_source_free)> kept(memory, zip_source_free);
  zip_t* const archive = zip_open_from_source(memory, ZIP_TRUNCATE, &error);
  if (!archive) {
    // The archive didn't open, so the first reference is still ours to release.
    zip_source_free(memory);
    return "";
  }
  for (const auto& [name, text] : texts) {
    // The archive only points to the text until `zip_close` reads it, so `texts` must stay
    // unchanged until then.
    zip_source_t* const source = zip_source_buffer(archive, text.data(), text.size(), 0);
    if (zip_file_add(archive, name.c_str(), source, ZIP_FL_ENC_UTF_8) < 0) {
      // Only a successful add hands the source over to the archive.
      zip_source_free(source);
      zip_discard(archive);
      return "";
    }
  }
  if (zip_close(archive) != 0) {
    // A failed close leaves the archive open, so it still has to be released.
    zip_discard(archive);
    return "";
  }
  zip_stat_t stat;
  if (zip_source_stat(memory, &stat) != 0 || zip_source_open(memory) != 0) return "";
  std::string bytes(stat.size, '\0');
  const zip_int64_t read = zip_source_read(memory, bytes.data(), bytes.size());
  zip_source_close(memory);
  return read == static_cast<zip_int64_t>(bytes.size()) ? bytes : "";
}

}  // namespace Brannick::Development
