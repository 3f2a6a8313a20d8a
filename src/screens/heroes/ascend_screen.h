#pragma once

#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "app/contract/panel_behaviour.h"
#include "platform/scene/handle.h"
#include "ui/cards/heroes/hero_slots.h"
#include "ui/cards/screens.h"

namespace Ostrel::Vantic {
class OstrelImage;
}
namespace Platform {
class Label;
}

namespace Brannick::Ui {

class AscendEffectBehaviour;
class AscendPopup;
class AutoAscendBadge;
class ColorFilter;
class HeroSkeletonGraphicLoader;
class HeroStars;

// Who gets another star, and on which one he stands.
class AscendMainHero : public SceneObject {
 public:
  void Setup(const HeroPointer& hero);
  void OnClickHero();
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<MultiSwitch> _switch;
  Platform::Handle<HeroSkeletonGraphicLoader> _skeletonLoader;
  Platform::Handle<Ostrel::Vantic::OstrelImage> _fullBodyAvatar;
  Platform::Handle<Platform::Label> _name;
  Platform::Handle<HeroStars> _beforeStars;
  Platform::Handle<HeroStars> _afterStars;

  // At run time.
  HeroPointer _hero;
};

// The place of a hero who goes for it. An empty one shows who is wanted.
class AscendRequirementSlot : public SceneObject {
 public:
  // Both may be null.
  void Setup(const HeroPointer& mainHero, const HeroPointer& own, uint32_t slotNumber);
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<HeroInstanceCardBehaviour> _card;
  Platform::Handle<MultiSwitch> _emptySwitch;  // whether the player has one who fits
  Platform::Handle<Platform::Label> _wanted;
};

// The player chooses a hero, and those whom he gives up to ascend him.
class AscendScreen : public PanelOf<AscendScreenPanelSetupConfig> {
 public:
  void OnClickAscend();
  void OnClickAuto();
  void OnClickEmptySlot();
  void OnSystemBackButtonPressed() override;
  void OnLateUpdate() override;
  void Describe(Platform::Fields& fields) override;

  // Empty places and a fresh list.
  void Restart() { Restart(nullptr); }

 protected:
  void Setup(AscendScreenPanelSetupConfig& config) override;
  void CustomAwake() override;

 private:
  void Restart(const HeroPointer& mainHero);
  std::vector<HeroPointer> SortHeroes() const;
  void SetupHeroes();
  void UpdateSlots();
  void OnSelected(const HeroSlotPointer& slot, bool isSelected);
  bool CanSelectionStateChange(const HeroSlotPointer& slot, SelectedState state) const;
  bool Fits(const HeroPointer& hero) const;
  HeroPointer HeroAt(uint32_t slotNumber) const;
  uint32_t SlotsCount() const;
  bool ValidateSlots() const;
  std::vector<HeroPointer> Required() const;
  void ShowPreview();
  void Ascend();

  Platform::Handle<AscendMainHero> _mainHero;
  std::vector<Platform::Handle<AscendRequirementSlot>> _requirements;
  Platform::Handle<ColorFilter> _filter;
  Platform::Handle<HeroSlotGridCollection> _grid;
  Platform::Handle<MultiSwitch> _button;
  Platform::Handle<MultiSwitch> _autoButton;
  Platform::Handle<MultiSwitch> _noHeroesSwitch;
  Platform::Handle<AscendPopup> _ascendPopup;
  Platform::Handle<AscendEffectBehaviour> _ascendEffect;

  // At run time.
  std::map<uint32_t, HeroPointer> _slots;  // the main hero in 0
  std::vector<HeroSlotPointer> _heroSlots;
  bool _isAnimating = false;
  bool _isStale = false;
  bool _hasRewards = false;
};

}  // namespace Brannick::Ui
