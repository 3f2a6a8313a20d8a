/*
 * Defines the buttons of the filter tooltips and the strategies behind them. A click flips the
 * button and raises its event; the handler in `FilterTooltip` then reads the new state, changes
 * the combined strategy and announces it through `FilterEventEmitter`. Buttons and strategies are
 * matched by position alone, so the order in each `MakeStrategies` has to agree with the order of
 * the buttons in the layout.
 */
#include "ui/cards/heroes/filter_tooltips.h"

#include <algorithm>

#include "model/heroes/hero_interface.h"
#include "model/heroes/hero_template.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/button.h"
#include "platform/ui/label.h"
#include "ui/toolkit/switches/multi_switches.h"

namespace Brannick::Ui {
namespace {

// The template `Parts/SortButton` defines how objects of this class look. All hero lists use it.
class SortButton : public Platform::Button {};

const Platform::Registered<SortButton, FilterTooltipButton, HeroInstanceFilterTooltip,
                           CollectionTabFilterTooltip>
    registered;

using Tables::HeroClass;
using Tables::HeroColor;
// Both tooltips add their colour filters in this order, so reordering it changes which button
// filters which colour.
constexpr auto kColors = {HeroColor::Red, HeroColor::Blue, HeroColor::Green, HeroColor::Yellow,
                          HeroColor::Purple};
constexpr auto kClasses = {HeroClass::Attacker, HeroClass::Support, HeroClass::Mage,
                           HeroClass::Tank, HeroClass::Healer};

}  // namespace

bool FilterTooltipButton::State() const {
  return _buttonStateMultiSwitch->State() > 0;
}

// Raises no event, so the list's strategy stays as it is. Code that wants the effect of a click
// calls `OnClick`.
void FilterTooltipButton::SetState(bool isOn) {
  _buttonStateMultiSwitch->SetState(isOn);
}

void FilterTooltipButton::SetLabel(const std::string& text) {
  if (_name) _name->SetText(text);
}

void FilterTooltipButton::OnClick() {
  // Flipped before the event is raised, because the handler reads `State()` to decide between
  // adding and removing the strategy.
  SetState(!State());
  SortTooltipButtonClickedEvent.Invoke(Ostrel::Core::GenericEventArgs<FilterTooltipButton*>(this));
}

void FilterTooltipButton::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields(FIELDS(_buttonStateMultiSwitch));
  fields.Optional(FIELDS(_name));
  fields.Press("OnClick", &FilterTooltipButton::OnClick);
}

void FilteringGroupConfig::Describe(Platform::Fields& fields) {
  fields.Optional(FIELDS(SingleFilter, FilteringGroup));
}

template <class T>
void FilterTooltip<T>::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.SameObject(FIELDS(_volatilePopup));
  fields(FIELDS(_setFirstStrategyAsActiveOnSetup, _filterTooltipButtons));
}

// Positions 0 to 2 sort by power, stars and name; positions 3 to 7 filter by colour, from red to
// purple.
HeroInstanceFilterTooltip::Strategies HeroInstanceFilterTooltip::MakeStrategies() {
  using Hero = std::shared_ptr<Model::IHeroInstance>;
  using Sorting = SortingStrategy<Model::IHeroInstance>;
  using Direction = Sorting::Direction;
  // A missing hero gives no value, so the sort orders can be used on lists with empty entries.
  const auto power = [](const Hero& hero) {
    return hero ? std::optional(hero->Power()) : std::nullopt;
  };
  const auto stars = [](const Hero& hero) {
    return hero ? std::optional(hero->Stars()) : std::nullopt;
  };
  const auto name = [](const Hero& hero) {
    return hero ? std::optional(hero->Template()->Name()) : std::nullopt;
  };
  // Built from the last criterion to the first, since each strategy takes the next one as an
  // argument. Of two heroes with power 500, the one with five stars comes before the one with
  // four; if the stars are equal too, the name decides.
  const auto byName = std::make_shared<Sorting>(name, Direction::Ascending);
  const auto byStars = std::make_shared<Sorting>(stars, Direction::Descending, byName);
  const auto byPower = std::make_shared<Sorting>(power, Direction::Descending, byStars);
  Strategies strategies = {
      byPower, std::make_shared<Sorting>(stars, Direction::Descending, byPower),
      std::make_shared<Sorting>(name, Direction::Ascending,
                                std::make_shared<Sorting>(power, Direction::Descending))};
  for (const HeroColor color : kColors) {
    strategies.push_back(
        std::make_shared<FieldValueFilteringStrategy<Model::IHeroInstance, HeroColor>>(
            [](const Hero& hero) { return hero->Template()->Data().Color(); }, color));
  }
  return strategies;
}

// Positions 0 to 4 are colours and 5 to 9 are classes. Another colour would move all classes by
// one, and the layout's buttons would have to follow.
CollectionTabFilterTooltip::Strategies CollectionTabFilterTooltip::MakeStrategies() {
  using Hero = std::shared_ptr<Model::HeroTemplate>;
  Strategies strategies;
  for (const HeroColor color : kColors) {
    strategies.push_back(
        std::make_shared<FieldValueFilteringStrategy<Model::HeroTemplate, HeroColor>>(
            [](const Hero& hero) { return hero->Data().Color(); }, color));
  }
  for (const HeroClass heroClass : kClasses) {
    strategies.push_back(
        std::make_shared<FieldValueFilteringStrategy<Model::HeroTemplate, HeroClass>>(
            [](const Hero& hero) { return hero->Data().Class(); }, heroClass));
  }
  return strategies;
}

void CollectionTabFilterTooltip::CustomAwake() {
  FilterTooltip::CustomAwake();
  // Listens to the tooltip's own event, which comes after the buttons and strategies have been
  // updated.
  FilterEventEmitter.SubscribeOnceAsWeak(
      {this, [this](const Ostrel::Core::EventArgs&) { OnSortButtonClick(); }}, true);
  // Sets the reset button for the first time; otherwise it would keep the layout's state until the
  // first change.
  OnSortButtonClick();
}

void CollectionTabFilterTooltip::Reset() {
  // Clicks the buttons instead of calling `SetState`, so that their filters are removed as well.
  // Only buttons that are on are clicked, because a click would turn the others on. With three
  // filters on, the list is told of three changes.
  for (const Choice& choice : Choices())
    if (choice.Button && !choice.IsSingle && choice.Button->State()) choice.Button->OnClick();
}

void CollectionTabFilterTooltip::OnSortButtonClick() {
  if (!_resetButton) return;
  // Uses `SetState`, which raises no event, so updating the reset button can't start another
  // round.
  _resetButton->SetState(std::ranges::none_of(
      Choices(), [](const Choice& choice) { return choice.Button && choice.Button->State(); }));
}

void CollectionTabFilterTooltip::Describe(Platform::Fields& fields) {
  FilterTooltip::Describe(fields);
  fields.Optional(FIELDS(_resetButton));
  fields.Press("Reset", &CollectionTabFilterTooltip::Reset);
}

// `Describe` of the template is defined in this source file, so each element type needs its
// instantiation here. A tooltip for a new type fails to link without one.
template class FilterTooltip<Model::IHeroInstance>;
template class FilterTooltip<Model::HeroTemplate>;

}  // namespace Brannick::Ui
