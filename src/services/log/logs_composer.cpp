/*
 * Collects lines in memory, separately for each batch, and writes a whole batch as one log message
 * on request. The batches and the clock live in a slot of the current process state, which all
 * methods share through TheComposer.
 */
#include "services/log/logs_composer.h"

#include <deque>

#include "base/format.h"
#include "base/ordered_map.h"
#include "base/weak.h"
#include "framework/core/kernel/process_state.h"
#include "services/log/glog.h"

namespace Brannick {
namespace {

constexpr size_t MAX_BATCH_SIZE = 100;

// The newest lines, oldest first.
class LogsBatch {
 public:
  // With the time 5 and the tag "A", the text "x" becomes "[5]:[A] - x"; without a tag it is "[5]
  // - x".
  void Add(int64_t seconds, std::string_view log, std::optional<std::string_view> tag) {
    _lines.push_back(tag ? Base::Format("[{0}]:[{1}] - {2}", seconds, *tag, log)
                         : Base::Format("[{0}] - {1}", seconds, log));
    // The 101st line pushes out the oldest, so a batch never keeps more than 100.
    if (_lines.size() > MAX_BATCH_SIZE) _lines.pop_front();
  }

  std::string ToString() const {
    std::string text;
    for (const std::string& line : _lines)
      text.append(text.empty() ? "" : "\n").append(line);
    return text;
  }

 private:
  std::deque<std::string> _lines;
};

struct Composer {
  Base::OrderedMap<int, LogsBatch> Batches;
  Base::Weak<LogsComposer::ITimestampProvider> Clock;
};

Composer& TheComposer() {
  return Ostrel::Kernel::ProcessState::Current().Slot<Composer>();
}

}  // namespace

void LogsComposer::SetTimeStampProvider(ITimestampProvider* timestampProvider) {
  TheComposer().Clock = timestampProvider;
}

void LogsComposer::AddToBatch(LogsBatchName batch, std::string_view log,
                              std::optional<std::string_view> tag) {
  ITimestampProvider* const clock = TheComposer().Clock.Get();
  TheComposer().Batches[static_cast<int>(batch)].Add(clock ? clock->GetTimeSeconds() : 0, log, tag);
}

void LogsComposer::LogBatch(LogsBatchName batch) {
  // Find doesn't create a batch, unlike the index operator in AddToBatch.
  const LogsBatch* const lines = TheComposer().Batches.Find(static_cast<int>(batch));
  if (!lines) return;
  // Added before the text is built, so it is the last line of the output. It stays in the batch
  // and shows in later output where this one ended.
  AddToBatch(batch, Base::Format("Logged batch: {0}", batch), "LOGS_COMPOSER");
  GLog::Info(lines->ToString());
}

}  // namespace Brannick
