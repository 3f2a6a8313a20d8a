#pragma once

#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "app/contract/panel_behaviour.h"
#include "model/records/reward_entry_slot.h"
#include "platform/frame/routine.h"
#include "platform/scene/handle.h"
#include "screens/heroes/ascend_widgets.h"
#include "ui/cards/heroes/hero_slots.h"
#include "ui/cards/screens.h"

namespace Brannick::Ui {

class AscendEffectBehaviour;
class AscendPopup;
class ColorFilter;

// The player chooses a main hero, and the heroes whom he gives up to ascend him.
class AscendScreen : public PanelOf<AscendScreenPanelSetupConfig> {
 public:
  void OnClickAscend();
  void OnClickAuto();
  void OnClickEmptySlot();
  void OnSystemBackButtonPressed() override;
  void OnLateUpdate() override;
  void Describe(Platform::Fields& fields) override;

  // Empties all slots and updates the list.
  void Restart() { Restart(nullptr); }

  // Slot 0 has the main hero, the others have the heroes who are given up for him. Returns null for
  // an empty slot.
  HeroPointer HeroAt(uint32_t slotNumber) const;
  // Includes the slot of the main hero. 0 if no main hero is chosen.
  uint32_t SlotsCount() const;
  bool IsChosen(const HeroPointer& hero) const;
  // Whether the hero can take a free slot.
  bool Fits(const HeroPointer& hero) const;
  // Whether all slots are filled.
  bool ValidateSlots() const;

  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::EventArgs> SlotsUpdatedEvent;
  // Raised when the list has scrolled to a hero who fits into an empty slot. His card then jumps.
  Ostrel::Core::BevitorWeakEvent<AscendBumpEventArgs> BumpEvent;

 protected:
  void Setup(AscendScreenPanelSetupConfig& config) override;
  void CustomAwake() override;
  void CustomOnDisable() override;

 private:
  void Restart(const HeroPointer& mainHero);
  std::vector<HeroPointer> SortHeroes() const;
  void SetupHeroes();
  void UpdateSlots();
  void OnCardShown(const HeroSlotPointer& item, GridCollectionSlot<HeroSlot>& slot,
                   int index) const;
  void OnSelected(const HeroSlotPointer& slot, bool isSelected);
  bool CanSelectionStateChange(const HeroSlotPointer& slot, SelectedState state) const;
  // Returns the first free slot that the hero fits, even if he is locked.
  std::optional<uint32_t> FindPlace(const HeroPointer& hero) const;
  std::vector<HeroPointer> Required() const;
  Platform::Routine ShowHero(HeroSlotPointer slot);
  void ShowPreview();
  void AscendInternal();

  Platform::Handle<AscendMainHero> _mainHero;
  std::vector<Platform::Handle<AscendRequirementSlot>> _requirements;
  Platform::Handle<MainCardSelectedBehaviour> _cardMarks;  // is copied onto each card
  Platform::Handle<ColorFilter> _filter;
  Platform::Handle<HeroSlotGridCollection> _grid;
  Platform::Handle<MultiSwitch> _button;
  Platform::Handle<MultiSwitch> _autoButton;
  Platform::Handle<MultiSwitch> _noHeroesSwitch;
  Platform::Handle<AscendPopup> _ascendPopup;
  Platform::Handle<AscendEffectBehaviour> _ascendEffect;

  // Set at run time, not by layouts.
  std::map<uint32_t, HeroPointer> _slots;  // the main hero is in slot 0
  std::vector<HeroSlotPointer> _heroSlots;
  bool _isAnimating = false;
  bool _isStale = false;
  std::vector<Model::RewardEntrySlot> _rewards;  // of the ascension that is shown
};

}  // namespace Brannick::Ui
