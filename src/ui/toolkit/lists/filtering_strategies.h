#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "app/contract/extended_behaviour.h"
#include "base/sort.h"
#include "base/text.h"
#include "framework/core/events/weak_event.h"

// Strategies that sort and filter lists. They change the list itself, which holds shared pointers
// to objects of one type. Strategies can be combined.
namespace Brannick::Ui {

template <class T>
class IFilteringStrategy {
 public:
  using Element = std::shared_ptr<T>;
  using List = std::vector<Element>;

  virtual ~IFilteringStrategy() = default;
  virtual void Filter(List& items) = 0;
};

template <class T>
using StrategyPointer = std::shared_ptr<IFilteringStrategy<T>>;

// Raises an event with the strategy that the player has chosen.
template <class T>
class IFilterEventEmitter {
 public:
  using Event = Ostrel::Core::BevitorWeakEvent<Ostrel::Core::GenericEventArgs<StrategyPointer<T>>>;

  virtual ~IFilterEventEmitter() = default;
  Event FilterEventEmitter;
};

template <class T>
class IFilteringStrategyProvider {
 public:
  virtual ~IFilteringStrategyProvider() = default;
  virtual StrategyPointer<T> Strategy() = 0;
};

// Sorts by a property. Items without a value come last. A second strategy decides between equal
// values. Items that are still equal keep their order.
template <class T>
class SortingStrategy : public IFilteringStrategy<T> {
 public:
  using typename IFilteringStrategy<T>::Element;
  using typename IFilteringStrategy<T>::List;
  using SubStrategy = std::shared_ptr<SortingStrategy>;

  enum class Direction : uint8_t { Ascending, Descending };

  // `property` returns a std::optional of a comparable type.
  template <class Property>
  SortingStrategy(Property property, Direction direction, SubStrategy subStrategy = nullptr)
      : _compare([property, direction](const Element& a, const Element& b) {
          return CompareValues(property(a), property(b), direction);
        }),
        _subStrategy(std::move(subStrategy)) {}

  int Compare(const Element& a, const Element& b) const {
    const Result result = _compare(a, b);
    return result.Order == 0 && result.HaveValues && _subStrategy ? _subStrategy->Compare(a, b)
                                                                  : result.Order;
  }
  void Filter(List& items) override {
    Base::StableSort(items, [this](const Element& a, const Element& b) { return Compare(a, b); });
  }

 private:
  struct Result {
    int Order;
    bool HaveValues;
  };

  template <class Value>
  static Result CompareValues(const std::optional<Value>& a, const std::optional<Value>& b,
                              Direction direction) {
    if (!a || !b) return {(a ? 0 : 1) - (b ? 0 : 1), false};
    const int order = CompareValues(*a, *b);
    return {direction == Direction::Ascending ? order : -order, true};
  }
  template <class Value>
  static int CompareValues(const Value& a, const Value& b) {
    if constexpr (std::is_convertible_v<Value, std::string_view>) {
      return Base::CompareNames(a, b);
    } else {
      return a < b ? -1 : b < a ? 1 : 0;
    }
  }

  const std::function<Result(const Element&, const Element&)> _compare;
  const SubStrategy _subStrategy;
};

// A sorting strategy with a name for its button.
template <class T>
class NamedSortingStrategy final : public SortingStrategy<T> {
 public:
  template <class... Arguments>
  explicit NamedSortingStrategy(std::string name, Arguments&&... arguments)
      : SortingStrategy<T>(std::forward<Arguments>(arguments)...), _name(std::move(name)) {}
  const std::string& Name() const { return _name; }

 private:
  const std::string _name;
};

template <class T>
class ElementFilteringStrategy : public IFilteringStrategy<T> {
 public:
  using typename IFilteringStrategy<T>::Element;
  using typename IFilteringStrategy<T>::List;

  void Filter(List& items) override {
    std::erase_if(items, [this](const Element& item) { return Removes(item); });
  }
  virtual bool Removes(const Element& item) const = 0;
};

// Keeps items whose property has the allowed value, and null items.
template <class T, class Value>
class FieldValueFilteringStrategy final : public ElementFilteringStrategy<T> {
 public:
  using typename ElementFilteringStrategy<T>::Element;

  FieldValueFilteringStrategy(std::function<Value(const Element&)> property, Value allowedValue)
      : _property(std::move(property)), _allowedValue(std::move(allowedValue)) {}
  bool Removes(const Element& item) const override {
    return item && !(_property(item) == _allowedValue);
  }

 private:
  const std::function<Value(const Element&)> _property;
  const Value _allowedValue;
};

// Applies its strategies one after the other. Each can be added only once.
template <class T>
class FilterAggregate final : public IFilteringStrategy<T> {
 public:
  using typename IFilteringStrategy<T>::List;

  bool Add(StrategyPointer<T> strategy) {
    if (std::ranges::find(_strategies, strategy) != _strategies.end()) return false;
    _strategies.push_back(std::move(strategy));
    return true;
  }
  bool Remove(const StrategyPointer<T>& strategy) { return std::erase(_strategies, strategy) > 0; }
  // Null if there are no strategies.
  StrategyPointer<T> Last() const { return _strategies.empty() ? nullptr : _strategies.back(); }

  void Filter(List& items) override {
    for (const auto& strategy : _strategies)
      strategy->Filter(items);
  }

 private:
  std::vector<StrategyPointer<T>> _strategies;
};

// Keeps items that at least one of its filters keeps. Without filters it keeps all items.
template <class T>
class FilteringStrategyGroup final : public IFilteringStrategy<T> {
 public:
  using typename IFilteringStrategy<T>::Element;
  using typename IFilteringStrategy<T>::List;
  using Pointer = std::shared_ptr<ElementFilteringStrategy<T>>;

  bool ActivateFilter(Pointer filter) {
    if (std::ranges::find(_activeFilters, filter) != _activeFilters.end()) return false;
    _activeFilters.push_back(std::move(filter));
    return true;
  }
  bool DeactivateStrategy(const Pointer& filter) { return std::erase(_activeFilters, filter) > 0; }
  const std::vector<Pointer>& ActiveFilters() const { return _activeFilters; }

  void Filter(List& items) override {
    if (_activeFilters.empty()) return;
    std::erase_if(items, [this](const Element& item) {
      return std::ranges::all_of(_activeFilters,
                                 [&](const Pointer& filter) { return filter->Removes(item); });
    });
  }

 private:
  std::vector<Pointer> _activeFilters;
};

// Applies a strategy for one type to a list of another type, whose items hold objects of the first
// type. Items that hold no object, such as free slots, come last.
template <class T, class Adapted>
class FilteringStrategyAdapter final : public IFilteringStrategy<T> {
 public:
  using typename IFilteringStrategy<T>::Element;
  using typename IFilteringStrategy<T>::List;
  using Accessor = std::function<std::shared_ptr<Adapted>(const Element&)>;

  FilteringStrategyAdapter(Accessor accessor, StrategyPointer<Adapted> strategy)
      : _accessor(std::move(accessor)), _strategy(std::move(strategy)) {}

  void Filter(List& items) override {
    typename IFilteringStrategy<Adapted>::List adapted;
    std::unordered_map<Adapted*, Element> holders;
    List others;
    for (const Element& item : items) {
      if (const auto held = _accessor(item)) {
        adapted.push_back(held);
        holders[held.get()] = item;
      } else {
        others.push_back(item);
      }
    }
    _strategy->Filter(adapted);
    items.clear();
    for (const auto& held : adapted)
      items.push_back(holders[held.get()]);
    items.insert(items.end(), others.begin(), others.end());
  }

 private:
  const Accessor _accessor;
  const StrategyPointer<Adapted> _strategy;
};

template <class T, class Adapted>
class FilterEventEmitterAdapter final : public IFilterEventEmitter<T>, public Base::Living {
 public:
  using Accessor = typename FilteringStrategyAdapter<T, Adapted>::Accessor;

  FilterEventEmitterAdapter(Accessor accessor, IFilterEventEmitter<Adapted>& emitter)
      : _accessor(std::move(accessor)) {
    emitter.FilterEventEmitter.SubscribeOnceAsWeak({this, &FilterEventEmitterAdapter::OnFilter});
  }

 private:
  void OnFilter(const Ostrel::Core::GenericEventArgs<StrategyPointer<Adapted>>& strategy) {
    const StrategyPointer<T> adapted =
        std::make_shared<FilteringStrategyAdapter<T, Adapted>>(_accessor, strategy.Data());
    this->FilterEventEmitter.Invoke(Ostrel::Core::GenericEventArgs<StrategyPointer<T>>(adapted));
  }

  const Accessor _accessor;
};

}  // namespace Brannick::Ui
