#pragma once

#include <atomic>
#include <memory>
#include <string>

#include "base/callback.h"
#include "framework/core/threading/background_worker.h"
#include "framework/services/performance/markers_file.h"

namespace Ostrel::Vantic::Performance {

// Uploads files with performance measurements, the oldest first, and deletes each one when the
// server has answered. Files of earlier runs are sent too. Runs as one long background job.
class MarkersSender : public std::enable_shared_from_this<MarkersSender> {
 public:
  // Sends the text of one file. Called on the main thread. May do nothing once the run of the game
  // has ended.
  using Send = Base::Callback<void(const std::string& json, Base::Callback<void()> answered)>;

  // If `send` is null, files are deleted without being sent.
  MarkersSender(std::shared_ptr<MarkersFile> markers, std::shared_ptr<FileStorage> fileStorage,
                std::shared_ptr<Core::IOstrelLogger> logger, Send send);

  void Start(Core::Threading::IBackgroundWorker& backgroundWorker);

 private:
  using Dispatcher = std::shared_ptr<Core::Threading::IDispatcher>;
  using Run = std::shared_ptr<Core::Threading::IThreadRun>;

  static constexpr int32_t kCheckDelayMilliseconds = 2000;

  void SendProcess(const Dispatcher& dispatcher, const Run& run);
  void TrySendFile(const Dispatcher& dispatcher, const Run& run);
  std::string FindOldestFile() const;
  bool IsWellFormed(const std::string& text) const;
  void OnSuccessfulSend(const std::string& path, const Run& run);

  const std::shared_ptr<MarkersFile> _markers;
  const std::shared_ptr<FileStorage> _fileStorage;
  const std::shared_ptr<Core::IOstrelLogger> _logger;
  const Send _send;
  std::atomic<bool> _isSending = false;
};

}  // namespace Ostrel::Vantic::Performance
