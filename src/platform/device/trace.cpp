#include "platform/device/trace.h"

#include <mutex>
#include <vector>

namespace Platform {
namespace {

using Listeners = std::vector<std::shared_ptr<TraceListener>>;

std::mutex mutex;
Listeners listeners;

Listeners Snapshot() {
  const std::lock_guard lock(mutex);
  return listeners;
}

}  // namespace

void Trace::AddListener(std::shared_ptr<TraceListener> listener) {
  const std::lock_guard lock(mutex);
  listeners.push_back(std::move(listener));
}

void Trace::RemoveListener(const std::shared_ptr<TraceListener>& listener) {
  const std::lock_guard lock(mutex);
  std::erase(listeners, listener);
}

void Trace::RemoveAllListeners() {
  const std::lock_guard lock(mutex);
  listeners.clear();
}

void Trace::Write(std::string_view message) {
  for (const auto& listener : Snapshot())
    listener->Write(message);
}

void Trace::WriteLine(std::string_view message) {
  for (const auto& listener : Snapshot())
    listener->WriteLine(message);
}

}  // namespace Platform
