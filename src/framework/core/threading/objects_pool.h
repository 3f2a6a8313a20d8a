#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "base/callback.h"
#include "framework/core/log/logger.h"
#include "framework/core/threading/concurrent_list.h"
#include "framework/core/threading/locked_object.h"

namespace Ostrel::Core::Utils {

// Keeps objects that are expensive to create for reuse. The object that was returned last is handed
// out first. T is a handle to the object: a pointer, a shared pointer or a weak handle. All
// functions that the owner passes are optional. Misuse is only logged.
template <class T>
class ObjectsPool {
 public:
  using CreateFunction = Base::Callback<T()>;
  using Function = Base::Callback<void(const T&)>;
  using ValidateFunction = Base::Callback<bool(const T&)>;

  // `validateFunction` returns whether an object is still usable, since others may destroy it.
  // `beforeReturnFunction` resets an object before it is free for reuse.
  explicit ObjectsPool(std::shared_ptr<IOstrelLogger> logger, CreateFunction createFunction = {},
                       Function destroyFunction = {}, ValidateFunction validateFunction = {},
                       Function beforeReturnFunction = {})
      : _logger(std::move(logger)),
        _createFunction(std::move(createFunction)),
        _destroyFunction(std::move(destroyFunction)),
        _validateFunction(std::move(validateFunction)),
        _beforeReturnFunction(std::move(beforeReturnFunction)) {
    if (!_createFunction) LogMissing("createFunction");
  }

  // Returns null if there is no free object and none can be created.
  T GetOrCreate() {
    while (std::optional<T> waiting = PopWaiting()) {
      if (!IsValid(*waiting)) continue;
      _objectsDispatched.Add(*waiting);
      return *std::move(waiting);
    }
    if (!_createFunction) {
      LogMissing("_createFunction");
      return T();
    }
    T created = _createFunction();
    if (IsValid(created)) _objectsDispatched.Add(created);
    return created;
  }

  void Return(const T& item) {
    if (!IsValid(item)) return LogError("Trying to return invalid object");
    if (IsWaiting(item)) return LogError("Cannot return item to pool: already returned");
    if (!_objectsDispatched.Contains(item)) LogError("Cannot find object in dispatched objects");
    const T returned = item;  // a copy, because `item` may be a part of the object that is reset
    if (_beforeReturnFunction) _beforeReturnFunction(returned);
    _objectsDispatched.Remove(returned);
    PushWaiting(returned);
  }
  // Takes back all objects that are in use, beginning with the one that was handed out last.
  void ReturnAll() {
    const std::vector<T> dispatched = _objectsDispatched.Clone();
    for (auto item = dispatched.rbegin(); item != dispatched.rend(); ++item)
      Return(*item);
  }

  // Creates free objects in advance. Returns how many were created.
  uint32_t WarmUp(uint32_t objectsToCreate) {
    if (!_createFunction) {
      LogMissing("_createFunction");
      return 0;
    }
    uint32_t added = 0;
    for (uint32_t i = 0; i < objectsToCreate; ++i) {
      T created = _createFunction();
      if (!IsValid(created)) continue;
      PushWaiting(std::move(created));
      ++added;
    }
    return added;
  }

  // Destroys all objects, including those in use.
  void ClearAll() {
    if (!_destroyFunction) LogMissing("_destroyFunction");
    const std::vector<T> dispatched = _objectsDispatched.Clone();
    _objectsDispatched.Clear();
    for (const T& item : dispatched)
      DestroyIfValid(item);
    while (const std::optional<T> waiting = PopWaiting())
      DestroyIfValid(*waiting);
  }

  // Destroys free objects until at most `value` are left.
  void TrimFreeInstancesToValue(uint32_t value) {
    const size_t free = FreeItemsCount();
    size_t trimmed = 0;
    std::string name;
    for (size_t left = free; left > value; --left) {
      const std::optional<T> waiting = PopWaiting();
      if (!waiting) break;
      if (!IsValid(*waiting)) continue;
      if (trimmed++ == 0) name = NameOf(*waiting);
      DestroyIfValid(*waiting);
    }
    if (trimmed > 0 && _logger) {
      _logger->Info("Trimmed object with name: " + name +
                    ". Trimmed count: " + std::to_string(trimmed));
    }
  }

  bool IsValid(const T& item) const {
    return _validateFunction ? _validateFunction(item) : static_cast<bool>(item);
  }
  std::vector<T> GetDispatchedObjects() const { return _objectsDispatched.Clone(); }
  size_t DispatchedItemsCount() const { return _objectsDispatched.Count(); }
  size_t FreeItemsCount() const {
    return _objectsWaiting.Get([](const auto& waiting) { return waiting.size(); });
  }

 private:
  std::optional<T> PopWaiting() {
    return _objectsWaiting.Invoke([](auto& waiting) {
      std::optional<T> last;
      if (waiting.empty()) return last;
      last = std::move(waiting.back());
      waiting.pop_back();
      return last;
    });
  }
  void PushWaiting(T item) {
    _objectsWaiting.Invoke([&](auto& waiting) { waiting.push_back(std::move(item)); });
  }
  bool IsWaiting(const T& item) const {
    return _objectsWaiting.Get(
        [&](const auto& waiting) { return std::ranges::find(waiting, item) != waiting.end(); });
  }
  void DestroyIfValid(const T& item) {
    if (_destroyFunction && IsValid(item)) _destroyFunction(item);
  }

  static std::string NameOf(const T& item) {
    if constexpr (requires { std::string(item->Name()); }) {
      return std::string(item->Name());
    } else {
      return typeid(*item).name();
    }
  }
  void LogError(std::string_view text) {
    if (_logger) _logger->Error(text);
  }
  void LogMissing(const std::string& function) {
    if (!_logger) return;
    _logger->Exception(std::make_exception_ptr(std::invalid_argument("Missing: " + function)));
  }

  const std::shared_ptr<IOstrelLogger> _logger;
  const CreateFunction _createFunction;
  const Function _destroyFunction;
  const ValidateFunction _validateFunction;
  const Function _beforeReturnFunction;
  Threading::LockedObject<std::vector<T>> _objectsWaiting;
  Threading::ConcurrentList<T> _objectsDispatched;
};

}  // namespace Ostrel::Core::Utils
