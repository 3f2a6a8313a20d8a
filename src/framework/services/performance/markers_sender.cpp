#include "framework/services/performance/markers_sender.h"

#include <algorithm>

#include "base/json.h"
#include "framework/services/storage/remove_file.h"

namespace Ostrel::Vantic::Performance {

MarkersSender::MarkersSender(std::shared_ptr<MarkersFile> markers,
                             std::shared_ptr<FileStorage> fileStorage,
                             std::shared_ptr<Core::IOstrelLogger> logger, Send send)
    : _markers(std::move(markers)),
      _fileStorage(std::move(fileStorage)),
      _logger(
          std::make_shared<Core::OstrelLoggerWrapper>(std::move(logger), _markers->GetDirectory())),
      _send(std::move(send)) {}

void MarkersSender::Start(Core::Threading::IBackgroundWorker& backgroundWorker) {
  backgroundWorker.TryExecuteOnBackgroundThread(
      [self = shared_from_this()](const Dispatcher& dispatcher, const Run& run) {
        self->SendProcess(dispatcher, run);
      },
      "MarkersSender " + _markers->GetDirectory());
}

// If a file can't be sent, a later run of the game sends it.
void MarkersSender::SendProcess(const Dispatcher& dispatcher, const Run& run) {
  while (true) {
    run->Wait(kCheckDelayMilliseconds, _isSending ? "wait for an answer" : "wait for a file");
    if (run->IsShutdown() || dispatcher->IsAppShuttingDown()) return;
    if (!_isSending) TrySendFile(dispatcher, run);
  }
}

// File names begin with the time of their creation, so they can be sorted as strings.
std::string MarkersSender::FindOldestFile() const {
  auto files = _fileStorage->GetAllFilesInDirectory(_markers->GetDirectory(), false);
  // The name is read after the files are listed. Otherwise, a file that begins in between would
  // seem to be finished.
  const std::string current = _markers->GetCurrentFileName();
  std::erase_if(files, [&](const std::string& path) { return path.ends_with(current); });
  const auto oldest = std::ranges::min_element(files);
  return oldest == files.end() ? "" : *oldest;
}

void MarkersSender::TrySendFile(const Dispatcher& dispatcher, const Run& run) {
  const std::string path = FindOldestFile();
  if (path.empty()) return;
  _isSending = true;
  // An unreadable file is deleted, because it would block all others.
  const std::string text = _fileStorage->LoadText(path).value_or("");
  if (text.empty() || !IsWellFormed(text)) return OnSuccessfulSend(path, run);
  if (_send == nullptr) {
    _logger->Info("skipping marker send, file: " + path + "\n" + text);
    return OnSuccessfulSend(path, run);
  }
  _logger->Info("sending marker file info: " + path);
  dispatcher->TryExecuteOnMainThread([&] {
    _send(text, [self = shared_from_this(), path, run] { self->OnSuccessfulSend(path, run); });
  });
}

// A file that can't be deleted would be sent again and again, so this run then stops sending.
void MarkersSender::OnSuccessfulSend(const std::string& path, const Run& run) {
  if (!TryRemoveFile(*_fileStorage, path)) return;
  _isSending = false;
  run->Resume("next file");
}

bool MarkersSender::IsWellFormed(const std::string& text) const {
  try {
    const Base::JsonDocument document(text);
    if (document.Root().Kind() != Base::JsonKind::Object) {
      document.Root().Refuse("an object is expected");
    }
    return true;
  } catch (const Base::JsonError& error) {
    _logger->Warning(
        "Malformed JSON during sending markers",
        {std::string("message: ") + error.what(), "path: " + error.Path(), "data: " + text});
    return false;
  }
}

}  // namespace Ostrel::Vantic::Performance
