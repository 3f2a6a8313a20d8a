#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "app/contract/scene_object.h"
#include "framework/core/events/weak_event.h"
#include "platform/scene/game_object.h"
#include "platform/scene/handle.h"
#include "ui/toolkit/lists/filtering_strategies.h"
#include "ui/toolkit/popups/volatile_popup.h"

namespace Platform {
class Label;
}
namespace Brannick::Model {
class HeroTemplate;
class IHeroInstance;
}  // namespace Brannick::Model

namespace Brannick::Ui {

class MultiSwitch;

// A button that is on or off.
class FilterTooltipButton : public ExtendedBehaviour {
 public:
  bool State() const;
  void SetState(bool isOn);
  void SetLabel(const std::string& text);
  void OnClick();
  void Describe(Platform::Fields& fields) override;

  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::GenericEventArgs<FilterTooltipButton*>>
      SortTooltipButtonClickedEvent;

 private:
  Platform::Handle<Platform::Label> _name;
  Platform::Handle<MultiSwitch> _buttonStateMultiSwitch;
};

// A single button, or several that belong together.
struct FilteringGroupConfig {
  Platform::Handle<FilterTooltipButton> SingleFilter;
  std::vector<Platform::Handle<FilterTooltipButton>> FilteringGroup;
  void Describe(Platform::Fields& fields);
};

// A tooltip that opens below the sort button of a list. Its first button sorts or filters the list
// with the first strategy from `MakeStrategies`, the second button with the second one, and so on.
// The player can choose only one sort order of a group, but any number of filters.
template <class T>
class FilterTooltip : public SceneObject,
                      public IFilterEventEmitter<T>,
                      public IFilteringStrategyProvider<T> {
 public:
  using Strategies = std::vector<StrategyPointer<T>>;

  // Connects the buttons with their strategies. The owner calls this once, when it starts.
  void Initialize() {
    if (!_buttons.empty()) return;
    const Strategies strategies = MakeStrategies();
    size_t next = 0;
    for (const FilteringGroupConfig& config : _filterTooltipButtons) {
      auto buttons = config.FilteringGroup;
      const bool isSingle = static_cast<bool>(config.SingleFilter);
      if (isSingle) buttons = {config.SingleFilter};
      if (strategies.size() - next < buttons.size()) break;
      Bind(buttons, {strategies.begin() + static_cast<ptrdiff_t>(next), strategies.end()},
           isSingle);
      next += buttons.size();
    }
    if (!_setFirstStrategyAsActiveOnSetup || _buttons.empty()) return;
    FilterTooltipButton& first = *_buttons.front().Button;
    first.SetState(true);
    OnClicked(Ostrel::Core::GenericEventArgs<FilterTooltipButton*>(&first));
  }
  void ToggleActive() {
    if (_volatilePopup->CanBeToggled()) Object().SetActive(!Object().IsActive());
  }
  // Returns all selected sort orders and filters as one strategy, which is always the same object.
  StrategyPointer<T> Strategy() override { return _filtersAggregate; }

  void Describe(Platform::Fields& fields) override;

 protected:
  virtual Strategies MakeStrategies() = 0;

  struct Choice {
    Platform::Handle<FilterTooltipButton> Button;
    StrategyPointer<T> Strategy;
    int Group = 0;
    // The group of filters that the button belongs to. Null if the button chooses a sort order or
    // doesn't belong to a group.
    std::shared_ptr<FilteringStrategyGroup<T>> Filters;
    bool IsSingle = false;
  };
  const std::vector<Choice>& Choices() const { return _buttons; }

 private:
  using Clicked = Ostrel::Core::GenericEventArgs<FilterTooltipButton*>;
  using Filter = ElementFilteringStrategy<T>;

  void Bind(const std::vector<Platform::Handle<FilterTooltipButton>>& buttons,
            const Strategies& strategies, bool isSingle) {
    bool areFilters = !isSingle;
    for (size_t i = 0; i < buttons.size(); ++i)
      areFilters &= std::dynamic_pointer_cast<Filter>(strategies[i]) != nullptr;
    const auto filters = areFilters ? std::make_shared<FilteringStrategyGroup<T>>() : nullptr;
    if (filters) _filtersAggregate->Add(filters);
    ++_groups;
    for (size_t i = 0; i < buttons.size(); ++i) {
      if (!buttons[i]) continue;
      _volatilePopup->IgnoreObject(&buttons[i]->Object());
      _buttons.push_back({buttons[i], strategies[i], _groups, filters, isSingle});
      buttons[i]->SortTooltipButtonClickedEvent.SubscribeOnceAsWeak(
          {this, &FilterTooltip::OnClicked});
      const auto named = std::dynamic_pointer_cast<NamedSortingStrategy<T>>(strategies[i]);
      if (named) buttons[i]->SetLabel(named->Name());
    }
  }

  void OnClicked(const Clicked& args) {
    const auto clicked = std::ranges::find_if(
        _buttons, [&](const Choice& choice) { return choice.Button.Get() == args.Data(); });
    if (!args.Data() || clicked == _buttons.end()) return;
    const bool isOn = clicked->Button->State();
    if (clicked->Filters) {
      const auto filter = std::dynamic_pointer_cast<Filter>(clicked->Strategy);
      isOn ? clicked->Filters->ActivateFilter(filter)
           : clicked->Filters->DeactivateStrategy(filter);
    } else if (clicked->IsSingle) {
      isOn ? _filtersAggregate->Add(clicked->Strategy)
           : _filtersAggregate->Remove(clicked->Strategy);
    } else {
      Choose(*clicked);
    }
    this->FilterEventEmitter.Invoke(
        Ostrel::Core::GenericEventArgs<StrategyPointer<T>>(_filtersAggregate));
  }

  // Turns off the other sort orders of the group. After the first choice, one of them is always on.
  void Choose(const Choice& chosen) {
    for (const Choice& choice : _buttons) {
      if (choice.Group != chosen.Group || &choice == &chosen || !choice.Button) continue;
      choice.Button->SetState(false);
      _filtersAggregate->Remove(choice.Strategy);
    }
    chosen.Button->SetState(true);
    _filtersAggregate->Add(chosen.Strategy);
  }

  Platform::Handle<VolatilePopup> _volatilePopup;
  bool _setFirstStrategyAsActiveOnSetup = false;
  std::vector<FilteringGroupConfig> _filterTooltipButtons;

  // Set at run time, not by layouts.
  std::vector<Choice> _buttons;
  int _groups = 0;
  const std::shared_ptr<FilterAggregate<T>> _filtersAggregate =
      std::make_shared<FilterAggregate<T>>();
};

// Sorts the player's heroes by power, stars or name, and filters them by colour.
class HeroInstanceFilterTooltip : public FilterTooltip<Model::IHeroInstance> {
 protected:
  Strategies MakeStrategies() override;
};

// Filters kinds of heroes by colour and class.
class CollectionTabFilterTooltip : public FilterTooltip<Model::HeroTemplate> {
 public:
  // Turns off all filters that belong to a group.
  void Reset();
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  Strategies MakeStrategies() override;

 private:
  void OnSortButtonClick();

  Platform::Handle<FilterTooltipButton> _resetButton;  // on while no filter is selected
};

}  // namespace Brannick::Ui
