#include "services/reports/network_monitor_sender.h"

#include <algorithm>
#include <atomic>
#include <filesystem>
#include <fstream>
#include <mutex>
#include <utility>
#include <vector>

#include "base/json.h"
#include "framework/core/kernel/process_state.h"
#include "framework/services/storage/remove_file.h"
#include "services/log/glog.h"

namespace Brannick {
namespace {

constexpr int32_t kStartupDelay = 1500;  // milliseconds

// Shared by all runs, since a job of the last run may still write while the next run reads.
struct FilesLock {
  std::shared_ptr<std::mutex> Mutex = std::make_shared<std::mutex>();
};

}  // namespace

// The file with the samples. Can be used on any thread.
class NetworkMonitorSender::Samples {
 public:
  Samples(const Settings& settings, const Parts& parts)
      : Interval(settings.SendIntervalSeconds * 1000.0),
        Limit(settings.SamplesLimit),
        Timestamps(parts.Timestamps),
        _name(settings.Name),
        _path("perf/network/" + settings.Name),
        _storage(parts.FileStorage),
        _lock(Ostrel::Kernel::ProcessState::Current().Slot<FilesLock>().Mutex) {
    RemoveBatch();
  }

  void Add(const std::string& sample) {
    const std::lock_guard lock(*_lock);
    if (_isStuck) return;
    const std::filesystem::path file = _storage->GetAbsolutePath(_path);
    std::error_code error;
    std::filesystem::create_directories(file.parent_path(), error);
    std::ofstream out(file, std::ios::app | std::ios::binary);
    if (out << sample << '\n' << std::flush) ++Count;
  }

  // Returns the oldest samples as one JSON array, or an empty string if there are none.
  std::string TakeBatch() {
    std::unique_lock lock(*_lock);
    Content content = Read(Limit);
    _linesOnTheWay = content.LinesOfBatch;
    lock.unlock();
    LogProblems(content);
    return std::move(content.Batch);
  }
  // Removes the batch, which the server has received.
  void RemoveBatch() {
    std::unique_lock lock(*_lock);
    if (const size_t sent = std::exchange(_linesOnTheWay, 0); sent != 0) RemoveLines(sent);
    const Content content = Read(0);
    lock.unlock();
    LogProblems(content);
  }

  const double Interval;  // in milliseconds
  const size_t Limit;
  const std::shared_ptr<Ostrel::Core::ITimestampGenerator> Timestamps;
  std::atomic<size_t> Count = 0;
  std::atomic<bool> IsSending = false;
  std::atomic<bool> HasFailed = false;

 private:
  struct Content {
    std::string Batch;
    size_t LinesOfBatch = 0;  // including unreadable lines between its samples
    std::vector<std::string> Warnings;
    std::vector<std::string> Errors;
  };

  // Must not be called under the lock, since logging may wait for the main thread.
  static void LogProblems(const Content& content) {
    for (const std::string& text : content.Warnings)
      GLog::Warning(text);
    for (const std::string& text : content.Errors)
      GLog::Error(text);
  }

  void RemoveLines(size_t count) {
    std::string kept;
    size_t number = 0;
    for (const std::string& line : ReadLines()) {
      if (++number > count) kept.append(line).append("\n");
    }
    try {
      _storage->SaveFile(_path, kept);
    } catch (const std::filesystem::filesystem_error&) {
      // The server has the samples, but they can't be removed from the file, for example because
      // the disk is full. So the whole file is deleted, or they would be sent again and again.
      Remove();
    }
  }

  void Remove() { _isStuck = !TryRemoveFile(*_storage, _path); }

  std::vector<std::string> ReadLines() const {
    std::vector<std::string> lines;
    if (_isStuck) return lines;
    std::ifstream in(_storage->GetAbsolutePath(_path), std::ios::binary);
    for (std::string line; std::getline(in, line);)
      lines.push_back(std::move(line));
    return lines;
  }

  // A line that isn't a sample at all shows that the file is damaged. Then the file is deleted, and
  // LinesOfBatch is 0, since there are no lines left to remove later.
  Content Read(size_t limit) {
    Content content;
    size_t count = 0;
    size_t number = 0;
    for (const std::string& line : ReadLines()) {
      ++number;
      if (line.empty()) continue;
      if (!line.starts_with('[') || !line.ends_with(']')) {
        content.Errors.push_back("[MONITORING] Problem in parsing with line " + line + ", in " +
                                 _name);
        continue;
      }
      try {
        const Base::JsonDocument parsed(line);
      } catch (const Base::JsonError& error) {
        content.Warnings.push_back("[MONITORING] JSON parsing recovered, exception in " + _name +
                                   ". Parsed line: " + line + ", info: " + error.what());
        continue;
      }
      if (++count > limit) continue;
      content.Batch.append(content.Batch.empty() ? "[" : ",").append(line);
      content.LinesOfBatch = number;
    }
    if (!content.Batch.empty()) content.Batch += "]";
    if (!content.Errors.empty()) {
      Remove();
      count = content.LinesOfBatch = 0;
    }
    Count = count;
    return content;
  }

  const std::string _name;
  const std::string _path;
  const std::shared_ptr<Ostrel::Vantic::FileStorage> _storage;
  const std::shared_ptr<std::mutex> _lock;
  size_t _linesOnTheWay = 0;
  // Set if the file can't be deleted. Its samples would be sent again and again, so this run
  // doesn't use the file any more.
  bool _isStuck = false;
};

NetworkMonitorSender::NetworkMonitorSender(Settings settings, const Parts& parts)
    : _settings(std::move(settings)),
      _worker(parts.Worker),
      _communicator(parts.Communicator),
      _samples(std::make_shared<Samples>(_settings, parts)) {
  _run = _worker->TryExecuteOnBackgroundThread(
      [samples = _samples, sender = Base::Weak<NetworkMonitorSender>(this)](
          const auto& dispatcher, const auto& run) { SendAll(samples, sender, dispatcher, run); },
      "Network monitor sender " + _settings.Name + " routine");
}

NetworkMonitorSender::~NetworkMonitorSender() {
  if (_run) _run->Shutdown();
}

void NetworkMonitorSender::AddNewSample(std::string sample) {
  _worker->TryExecuteOnBackgroundThread(
      [samples = _samples, sender = _run, sample = std::move(sample)](const auto&, const auto&) {
        samples->Add(sample);
        if (sender) sender->Resume("new sample");
      },
      "NetworkMonitorSender " + _settings.Name + " AddNewSample");
}

// The first batch is sent at once. During the first interval, further ones are only sent when they
// are full. After that, each batch is sent as soon as the previous one has arrived. After a
// failure, nothing is sent for one interval.
void NetworkMonitorSender::SendAll(const std::shared_ptr<Samples>& samples,
                                   const Base::Weak<NetworkMonitorSender>& sender,
                                   const Dispatcher& dispatcher, const Run& run) {
  const auto isOver = [&] { return run->IsShutdown() || dispatcher->IsAppShuttingDown(); };
  const auto now = [&] { return samples->Timestamps->GetMillisecondsFromStartupDouble(); };
  run->Wait(kStartupDelay, "startup delay");
  double intervalEnd = now() + samples->Interval;
  while (!isOver()) {
    if (samples->Count == 0) {
      run->Wait("no samples to send");
      continue;
    }
    const std::string json = samples->TakeBatch();
    if (json.empty()) continue;
    samples->IsSending = true;
    dispatcher->TryExecuteOnMainThreadAsync([sender, json] {
      if (sender) sender->Send(json);
    });
    while (samples->IsSending && !isOver())
      run->Wait(10, "wait for send request");
    const bool hasFailed = samples->HasFailed.exchange(false);
    if (hasFailed) intervalEnd = now() + samples->Interval;
    while (!isOver() && now() < intervalEnd && (hasFailed || samples->Count < samples->Limit)) {
      run->Wait(static_cast<int32_t>(intervalEnd - now()) + 1, "wait for send time interval");
    }
  }
}

void NetworkMonitorSender::Send(const std::string& json) {
  GLog::Info("[MONITORING] Sending from " + _settings.Name + ": " + json);
  const Net::RequestPointer request = _settings.GetNetworkMonitorRequest(json);
  _request = request;
  const auto onAnswered = [this](const std::shared_ptr<Net::JsonResponse>& answer) {
    GLog::Info("[MONITORING] Received monitoring response: " + (answer ? answer->Message : "") +
               ", name: " + _settings.Name);
    _samples->RemoveBatch();
    EndSending();
  };
  _communicator->SendRequest(request, {.ResponseReceived = {this, onAnswered}});
}

void NetworkMonitorSender::HandleError(const Net::INetworkRequest& request) {
  if (_request.lock().get() != &request) return;
  _samples->HasFailed = true;
  EndSending();
}

void NetworkMonitorSender::EndSending() {
  _request.reset();
  _samples->IsSending = false;
  if (_run) _run->Resume("sent");
}

}  // namespace Brannick
