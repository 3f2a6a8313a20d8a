#pragma once

#include "ui/toolkit/lists/filtering_strategies.h"
#include "ui/toolkit/lists/grid_collection.h"

namespace Brannick::Ui {

// Filters and sorts a list with the strategy that the player chooses in another component.
template <class T>
class FilterGridCollectionExtension : public GridCollectionExtension<T> {
 protected:
  using typename GridCollectionExtension<T>::Items;

  // This function and the next one may return null.
  virtual IFilterEventEmitter<T>* FilterEventEmitter() = 0;
  virtual IFilteringStrategyProvider<T>* InitialFilteringStrategyProvider() = 0;

  void InitializeInternal() override {
    GridCollectionExtension<T>::InitializeInternal();
    if (auto* const provider = InitialFilteringStrategyProvider()) {
      _currentFilter = provider->Strategy();
    }
    if (auto* const emitter = FilterEventEmitter()) {
      emitter->FilterEventEmitter.SubscribeOnceAsWeak(
          {this, &FilterGridCollectionExtension::OnFilterEvent});
    }
    this->ItemsCollection().ApplyItemsFilterEvent.Add(
        {this, &FilterGridCollectionExtension::OnApplyItemsFilter});
  }

 private:
  void OnFilterEvent(const Ostrel::Core::GenericEventArgs<StrategyPointer<T>>& strategy) {
    _currentFilter = strategy.Data();
    this->ItemsCollection().Refresh();
  }
  void OnApplyItemsFilter(Items& items) {
    if (const auto filter = _currentFilter) filter->Filter(items);
  }

  StrategyPointer<T> _currentFilter;
};

}  // namespace Brannick::Ui
