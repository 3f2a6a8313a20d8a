#include "platform/device/log.h"

#include <cxxabi.h>

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <memory>
#include <mutex>
#include <vector>

#include "platform/device/stack_text.h"
#include "platform/frame/main_thread.h"
#include "platform/scene/game_object.h"

namespace Platform {
namespace {

struct Entry {
  Log::Listener Listener;
  bool IsForMainThreadOnly;
  std::atomic<bool> IsGone = false;
  std::atomic<int> Calls = 0;  // threads that are inside the listener
};

using Entries = std::vector<std::shared_ptr<Entry>>;

struct Listeners {
  std::mutex Mutex;
  std::shared_ptr<const Entries> All = std::make_shared<Entries>();
};

// Never destroyed: threads may log until the very end of the process.
Listeners& GetListeners() {
  static Listeners* const listeners = new Listeners;
  return *listeners;
}

thread_local std::vector<const Entry*> calledHere;  // by this thread, innermost last

bool IsCalledHere(const Entry& entry) {
  return std::ranges::find(calledHere, &entry) != calledHere.end();
}

std::shared_ptr<const Entries> Snapshot() {
  Listeners& listeners = GetListeners();
  const std::lock_guard lock(listeners.Mutex);
  return listeners.All;
}

void Change(const std::function<void(Entries&)>& change) {
  Listeners& listeners = GetListeners();
  const std::lock_guard lock(listeners.Mutex);
  auto changed = std::make_shared<Entries>(*listeners.All);
  change(*changed);
  listeners.All = std::move(changed);
}

void Remove(const std::shared_ptr<Entry>& entry) {
  entry->IsGone = true;
  Change([&](Entries& entries) { std::erase(entries, entry); });
  const int own = IsCalledHere(*entry) ? 1 : 0;
  for (int calls = entry->Calls; calls > own; calls = entry->Calls)
    entry->Calls.wait(calls);
}

Subscription Add(Log::Listener listener, bool isForMainThreadOnly) {
  auto entry = std::make_shared<Entry>(std::move(listener), isForMainThreadOnly);
  Change([&](Entries& entries) { entries.push_back(entry); });
  return {entry.get(), [entry](void*) { Remove(entry); }};
}

std::atomic<bool> isShownInTerminal = false;

void Print(std::string_view message) {
  std::fprintf(stderr, "%.*s\n", static_cast<int>(message.size()), message.data());
}

// Names the object by those it is in, outermost first.
void Print(LogType type, std::string_view message, const EngineObject* object) {
  static constexpr std::string_view prefixes[] = {"error: ", "assertion: ", "warning: ", "",
                                                  "exception: "};
  const auto* component = dynamic_cast<const Component*>(object);
  const auto* node = component ? &component->Object() : dynamic_cast<const GameObject*>(object);
  std::string line(prefixes[static_cast<size_t>(type)]);
  line += message;
  if (node) line.append(" (").append(node->Path()).append(")");
  Print(line);
}

void Call(Entry& entry, std::string_view message, std::string_view stack, LogType type) {
  if (IsCalledHere(entry)) return;
  ++entry.Calls;
  calledHere.push_back(&entry);
  try {
    if (!entry.IsGone) entry.Listener(message, stack, type);
  } catch (...) {
    Print("A log listener failed: " + DescribeException(std::current_exception()));
  }
  calledHere.pop_back();
  --entry.Calls;
  entry.Calls.notify_all();
}

std::string TypeName(const std::type_info* type) {
  if (!type) return "exception";
  const std::string name = Demangle(type->name());
  const size_t scope = name.rfind("::", name.find('<'));
  return scope == std::string::npos ? name : name.substr(scope + 2);
}

}  // namespace

void Log::Exception(const std::exception& error, Object object) {
  Write(LogType::Exception, TypeName(&typeid(error)) + ": " + error.what(), object);
}

void Log::Exception(const std::exception_ptr& error, Object object) {
  Write(LogType::Exception, DescribeException(error), object);
}

void Log::ShowInTerminal(bool isShown) {
  isShownInTerminal = isShown;
}

void Log::Write(LogType type, std::string_view message, Object object) {
  const auto entries = Snapshot();
  if (isShownInTerminal || entries->empty()) Print(type, message, object);
  if (entries->empty()) return;
  const std::string stack = type == LogType::Log ? std::string() : StackText(1);
  const bool isMainThread = IsMainThread();
  for (const auto& entry : *entries) {
    if (isMainThread || !entry->IsForMainThreadOnly) Call(*entry, message, stack, type);
  }
}

Subscription Log::Listen(Listener listener) {
  return Add(std::move(listener), true);
}

Subscription Log::ListenOnAnyThread(Listener listener) {
  return Add(std::move(listener), false);
}

std::string DescribeException(const std::exception_ptr& error) try {
  if (!error) return "exception";
  std::rethrow_exception(error);
} catch (const std::exception& known) {
  std::string text = TypeName(&typeid(known)) + ": " + known.what();
  const auto* const outer = dynamic_cast<const std::nested_exception*>(&known);
  if (outer && outer->nested_ptr()) text += " ---> " + DescribeException(outer->nested_ptr());
  return text;
} catch (...) {
  return TypeName(abi::__cxa_current_exception_type());
}

}  // namespace Platform
