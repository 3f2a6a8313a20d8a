/*
 * Sends stored error reports to the server from a background job, one at a time. The job picks a
 * report file and hands it to the main thread, where it becomes a request. Then the job waits
 * until IsSending is cleared, by an answer, which also deletes the file, or by HandleError, which
 * leaves it for a later round. The job shares only State with the sender and reaches the sender
 * itself through a weak pointer. The same sender also passes on single requests for other callers
 * and tells them how these ended.
 */
#include "services/reports/error_sender.h"

#include <algorithm>
#include <filesystem>

#include "base/format.h"
#include "base/json.h"
#include "framework/core/kernel/dispatcher.h"
#include "framework/core/kernel/process_state.h"
#include "framework/services/performance/stats_requests.h"
#include "framework/services/storage/remove_file.h"
#include "net/contract/network_communicator.h"
#include "services/log/glog.h"
#include "services/reports/error_logger.h"

namespace Brannick {
namespace {

using Ostrel::Kernel::ProcessState;
using Ostrel::Vantic::Performance::ANRStatsRequest;

// The data that the server expects about a stall.
struct StallInfo {
  std::string device;
  std::string version;
  std::string platform;
  std::string reported_at;
  std::string quality;
  std::string device_id;
  std::string user_id;
  RECORD(device, version, platform, reported_at, quality, device_id, user_id);
};

std::string StallText(const Net::ErrorInfo& info) {
  return Base::ToJson(StallInfo{.device = info.DeviceType,
                                .version = info.GameVersion,
                                .platform = info.Platform,
                                .reported_at = info.Timestamp,
                                .quality = info.Quality,
                                .device_id = info.DeviceId,
                                .user_id = info.UserId});
}

}  // namespace

ErrorSender::ErrorSender(std::shared_ptr<Ostrel::Vantic::FileStorage> fileStorage,
                         int32_t checkDelaySeconds,
                         Ostrel::Core::Threading::IBackgroundWorker& worker)
    : _state(std::make_shared<State>()) {
  // A sender created later overwrites this slot, so Current() refers to the newest one.
  ProcessState::Current().Slot<Base::Weak<ErrorSender>>() = this;
  _state->FileStorage = std::move(fileStorage);
  // At least one second, so a setting of 0 or less gives 1000 ms and the job can't spin without a
  // pause.
  _state->CheckDelayMilliseconds = std::max(checkDelaySeconds, 1) * 1000;
  // The job starts here, before SetCommunicator can be called. The communicator has to be set
  // before the first report is sent, which is after one check delay.
  _run = worker.TryExecuteOnBackgroundThread(
      [state = _state, sender = Base::Weak<ErrorSender>(this)](
          const auto& dispatcher, const auto& run) { SendAll(state, sender, dispatcher, run); },
      "Error Sender");
}

ErrorSender::~ErrorSender() {
  if (_run) _run->Shutdown();
}

void ErrorSender::SendAll(const std::shared_ptr<State>& state,
                          const Base::Weak<ErrorSender>& sender, const Dispatcher& dispatcher,
                          const Run& run) {
  // Returns false once the job has to end. True only means that the wait is over, so callers check
  // again what they were waiting for.
  const auto wait = [&](std::string_view reason) {
    run->Wait(state->CheckDelayMilliseconds, reason);
    return !run->IsShutdown() && !dispatcher->IsAppShuttingDown();
  };
  while (wait("next report") && !state->IsStuck) {
    const std::optional<Report> report = TryGetLogData(*state);
    if (!report) continue;
    // Set before the hand-over, since the answer clears it. If it were set afterwards, it could
    // overwrite an early answer and the job would wait for one that had already come.
    state->IsSending = true;
    // The callback borrows `report` by reference, so it has to finish before this pass of the loop
    // ends.
    dispatcher->TryExecuteOnMainThread([&] {
      if (sender) sender->Send(*report);
    });
    while (state->IsSending) {
      if (!wait("answer")) return;
    }
  }
}

// Returns the next report to send. Each report gets its turn before any gets a second one. So a
// report that can't be read, or that the server doesn't accept, doesn't hold up the others.
std::optional<ErrorSender::Report> ErrorSender::TryGetLogData(State& state) {
  for (const std::string& file :
       state.FileStorage->GetAllFilesInDirectory(ErrorLogger::PATH, false)) {
    // Built from the file name alone, so that Tried, LoadFile and Remove all use the same form of
    // the path, whatever form the listing has.
    const std::string path =
        Base::Format("{0}/{1}", ErrorLogger::PATH, std::filesystem::path(file).filename().string());
    // With files a and b, the first call returns a and the second b. The third finds nothing new,
    // clears Tried and returns null, and the fourth starts again with a if it is still stored.
    if (!state.Tried.insert(path).second) continue;
    std::vector<uint8_t> bytes;
    try {
      bytes = state.FileStorage->LoadFile(path);
    } catch (const std::exception& error) {
      GLog::Warning(
          "Cannot load file in ErrorSender, possible lock, trying in next time. Message: " +
          std::string(error.what()));
      continue;
    }
    try {
      return Report{path, Base::FromJson<Net::ErrorInfo>(
                              {reinterpret_cast<const char*>(bytes.data()), bytes.size()})};
    } catch (const Base::JsonError&) {
      GLog::Warning("cannot deserialize error file, removing it");
      Remove(state, path);
    }
  }
  state.Tried.clear();
  return std::nullopt;
}

void ErrorSender::Send(const Report& report) {
  Net::RequestPointer request;
  if (report.Info.IsANR) {
    request = std::make_shared<ANRStatsRequest>(StallText(report.Info));
  } else {
    request = std::make_shared<Net::DevVanticErrorRequest>(report.Info);
  }
  // Captures the state and the run instead of `this`, so the file can still be deleted if the
  // sender is gone when the answer comes. The file goes first, so that the job sees IsStuck before
  // it looks for another report.
  const auto onAnswered = [state = _state, run = _run, path = report.Path](const auto&) {
    Remove(*state, path);
    EndSending(*state, run);
  };
  // Kept before sending, so that HandleError can recognise this request even if it fails at once.
  _request = request;
  _communicator->SendRequest(std::move(request), {.ResponseReceived = onAnswered});
}

void ErrorSender::Remove(State& state, const std::string& path) {
  if (!TryRemoveFile(*state.FileStorage, path)) state.IsStuck = true;
}

void ErrorSender::EndSending(State& state, const Run& run) {
  // Cleared before the job is resumed. Otherwise the job could wake up, find it still set and wait
  // for another delay.
  state.IsSending = false;
  if (run) run->Resume("sent");
}

ErrorSender* ErrorSender::Current() {
  return ProcessState::Current().Slot<Base::Weak<ErrorSender>>().Get();
}

void ErrorSender::Send(Net::RequestPointer request, Base::Callback<void(bool hasArrived)> ended) {
  const Net::INetworkRequest* const key = request.get();
  // Stored before sending, so that an early answer finds its callback. The address only serves as
  // a key.
  _others[key] = std::move(ended);
  const auto onAnswered = [this, key](const auto&) { EndOther(*key, true); };
  _communicator->SendRequest(std::move(request), {.ResponseReceived = {this, onAnswered}});
}

void ErrorSender::HandleError(const Net::INetworkRequest& request) {
  if (_request.lock().get() == &request) {
    EndSending(*_state, _run);
  } else {
    EndOther(request, false);
  }
}

void ErrorSender::EndOther(const Net::INetworkRequest& request, bool hasArrived) {
  // Taken out of the map before the call, so `ended` runs at most once and may itself send another
  // request. Requests that aren't in the map are ignored.
  const auto ended = _others.extract(&request);
  if (ended && ended.mapped()) ended.mapped()(hasArrived);
}

}  // namespace Brannick
