#pragma once

#include <memory>

#include "app/contract/scene_object.h"
#include "platform/scene/handle.h"
#include "ui/cards/heroes/hero_slots.h"

namespace Ostrel::Vantic {
class OstrelImage;
}
namespace Platform {
class Animator;
class Button;
class Label;
}  // namespace Platform
namespace Brannick::Model {
class AscendRule;
}

// Components of the ascension screen. They show which heroes the player has chosen, but don't
// change the choice.
namespace Brannick::Ui {

class AscendScreen;
class HeroSkeletonGraphicLoader;
class HeroStars;
class TextSetter;

class AscendWidget : public SceneObject {
 protected:
  void CustomAwake() override;
  void CustomOnEnable() override;
  virtual void Refresh() = 0;
  // Null outside of the ascension screen.
  AscendScreen* Ascend() const;
  HeroPointer MainHero() const;
};

// Shows the main hero with his stars before and after the ascension.
class AscendMainHero : public AscendWidget {
 public:
  void OnClickHero();
  void Describe(Platform::Fields& fields) override;

 protected:
  void Refresh() override;

 private:
  Platform::Handle<MultiSwitch> _switch;
  Platform::Handle<HeroSkeletonGraphicLoader> _skeletonLoader;
  Platform::Handle<Ostrel::Vantic::OstrelImage> _fullBodyAvatar;
  Platform::Handle<Platform::Label> _name;
  Platform::Handle<Platform::Label> _title;
  Platform::Handle<MultiSwitch> _color;
  Platform::Handle<Ostrel::Vantic::OstrelImage> _classImage;
  Platform::Handle<HeroStars> _beforeStars;
  Platform::Handle<HeroStars> _afterStars;
};

// Shows which hero an empty slot needs: another copy of the main hero, or any hero of his colour.
class EmptySlotBehaviour : public SceneObject {
 public:
  struct Place {
    HeroPointer MainHero;
    std::shared_ptr<Model::AscendRule> Rule;
    uint32_t SlotNo = 0;
    bool IsEmpty = false;
  };
  void SetState(Place place);
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  void Refresh();

  Platform::Handle<MultiSwitch> _canvas;       // shades the card of an empty slot
  Platform::Handle<MultiSwitch> _colorSwitch;  // on if the player has a hero who fits
  Platform::Handle<TextSetter> _colorLabel;
  Platform::Handle<Platform::Animator> _plusAnimation;

  // Set at run time, not by layouts.
  Place _place;
};

// The slot of a hero who is given up for the main hero.
class AscendRequirementSlot : public AscendWidget {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void Refresh() override;

 private:
  uint32_t _slotNo = 1;
  Platform::Handle<HeroInstanceCardBehaviour> _card;
  Platform::Handle<EmptySlotBehaviour> _emptySlot;
  Platform::Handle<Platform::Button> _button;  // looks for a hero who fits the empty slot
};

// A component that the ascension screen adds to each card of its list.
class AscendCardWidget : public AscendWidget {
 public:
  void OnHeroChanged(const HeroSlotPointer& slot);

 protected:
  const HeroPointer& Hero() const { return _hero; }

 private:
  HeroPointer _hero;
};

// Marks the card of the main hero.
class MainCardSelectedBehaviour : public AscendCardWidget {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void Refresh() override;

 private:
  Platform::Handle<MultiSwitch> _switch;
};

// Marks the cards of heroes who can't be given up for the main hero.
class LockedCardBehaviour : public AscendCardWidget {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void Refresh() override;

 private:
  Platform::Handle<MultiSwitch> _switch;
};

struct AscendBumpEventArgs : Ostrel::Core::EventArgs {
  uint64_t HeroId = 0;
};

// Makes a card jump when the player looks for its hero.
class AscendBumpHeroBehaviour : public AscendCardWidget {
 public:
  void TryBump(const AscendBumpEventArgs& args);

 protected:
  void CustomAwake() override;
  void Refresh() override {}
};

}  // namespace Brannick::Ui
