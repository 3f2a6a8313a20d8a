/*
 * Keeps one list of listeners for the whole process behind a mutex. Adding and removing edit the
 * list under the lock, while writing copies it under the lock and calls the listeners after the
 * release.
 */
#include "platform/device/trace.h"

#include <mutex>
#include <vector>

namespace Platform {
namespace {

struct Channel {
  std::mutex Mutex;
  std::vector<std::shared_ptr<TraceListener>> Listeners;
};

// Never destroyed: the channel is used until the very end of the process.
Channel& GetChannel() {
  static Channel* const channel = new Channel;
  return *channel;
}

template <class Edit>
void Change(const Edit& edit) {
  Channel& channel = GetChannel();
  const std::lock_guard lock(channel.Mutex);
  edit(channel.Listeners);
}

// The copied pointers keep the listeners alive during a write, so one that is removed meanwhile
// can still get the message. A listener may itself write or change the list without a deadlock.
std::vector<std::shared_ptr<TraceListener>> Snapshot() {
  Channel& channel = GetChannel();
  const std::lock_guard lock(channel.Mutex);
  return channel.Listeners;
}

}  // namespace

void Trace::AddListener(std::shared_ptr<TraceListener> listener) {
  Change([&](auto& listeners) { listeners.push_back(std::move(listener)); });
}

void Trace::RemoveListener(const std::shared_ptr<TraceListener>& listener) {
  Change([&](auto& listeners) { std::erase(listeners, listener); });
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
