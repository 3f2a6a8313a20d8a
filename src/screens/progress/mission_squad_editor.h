#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

#include "base/event.h"
#include "framework/core/events/event_args.h"
#include "framework/core/events/weak_event.h"
#include "screens/progress/mission_details.h"
#include "ui/cards/heroes/hero_slots.h"

namespace Brannick::Ui {

class MissionFilters;
class MissionSorters;
class MultiSwitch;

// The heroes whom the player sends on a mission, and below them the list to choose from.
class MissionSquadEditor : public SceneObject {
 public:
  using SelectedHeroesChangedEventArgs = Ostrel::Core::GenericEventArgs<MissionHeroes>;

  void Setup(uint16_t slotsCount);
  // Leaves out heroes that are hidden by the filters.
  void SetSelected(const MissionHeroes& heroes);

  bool IsInEditMode() const { return _isInEditMode; }
  void ToggleEditMode();
  // Undoes all changes since edit mode began, and leaves it.
  void OnBackButtonPressed();
  void OnDoneButtonPressed() { DoneButtonPressedEvent(); }

  void Describe(Platform::Fields& fields) override;

  Ostrel::Core::BevitorWeakEvent<SelectedHeroesChangedEventArgs> SelectedHeroesChangedEvent;
  Base::Event<> DoneButtonPressedEvent;

 protected:
  void CustomAwake() override;

 private:
  using Selectable = HeroSlotSelectableGridCollectionExtension;

  Selectable& Selection() const { return _allHeroesGrid->Get<Selectable>(); }
  void ShowHeroes();
  // Unlike SetSelected, keeps heroes that are hidden by the filters.
  void ChangeSquad(MissionHeroes heroes);
  bool CanChange(const HeroSlot& slot, SelectedState state) const;
  void ShowSquad();
  void OnMemberTapped(const HeroSlot& member);

  Platform::Handle<HeroSlotGridCollection> _allHeroesGrid;
  Platform::Handle<HeroSlotGridCollection> _squadMembersGrid;
  Platform::Handle<MultiSwitch> _editModeSwitch;
  Platform::Handle<MultiSwitch> _largestSquadSwitch;  // on for five heroes, whose cards are smaller
  Platform::Handle<MultiSwitch> _noHeroesToShowSwitch;
  Platform::Handle<MissionFilters> _filters;
  Platform::Handle<MissionSorters> _sorters;

  // Set at run time, not by layouts.
  size_t _slotsCount = 0;
  bool _isInEditMode = false;
  std::vector<HeroSlotPointer> _slots;
  MissionHeroes _selectedHeroes;
  MissionHeroes _previouslySelected;
};

}  // namespace Brannick::Ui
