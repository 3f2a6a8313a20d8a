#pragma once

#include <optional>
#include <string>
#include <vector>

#include "app/contract/scene_object.h"
#include "base/callback.h"
#include "model/items/currency_type.h"
#include "platform/frame/routine.h"
#include "platform/scene/handle.h"
#include "ui/cards/screens.h"

namespace Platform {
class GameObject;
class Label;
}  // namespace Platform

// Screens on which the player accepts his new heroes.
namespace Brannick::Ui {

class CurrencyBar;
class LargeHeroCard;
class MultiSwitch;
class TemplateSpawnerHelper;
class TextSetter;

// A button that summons again without returning to the summon's screen.
class NextSummonButton : public SceneObject {
 public:
  struct Config {
    bool Visible = true;  // false until the last heroes are shown
    bool Active = true;
    Base::Callback<void()> OnClick;
    std::string TranslationTag;
    std::string TextFormat;
    bool IsMultiSummon = false;
    Model::CurrencyType Currency = Model::CurrencyType::Gems;
    uint32_t Price = 0;
  };

  // Hides the button if there is no configuration.
  void Setup(const std::optional<Config>& config);
  void OnPressed();
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<MultiSwitch> _nextSummonVisibleSwitch;
  Platform::Handle<MultiSwitch> _nextSummonActiveSwitch;
  Platform::Handle<TextSetter> _nextSummonButtonText;
  Platform::Handle<CurrencyBar> _currencyBar;

  // Set at run time, not by layouts.
  Base::Callback<void()> _onNextSummonButtonPressed;
};

// Shows one hero on the whole screen.
class ClaimSingleSummonedHeroScreen : public SceneObject {
 public:
  struct Config {
    bool ClaimButtonState = false;  // if false, a back arrow replaces the claim button
    bool PlayHeroVoiceOver = false;
    std::string Title;
    std::string Description;
    Base::Callback<void()> OnHeroClaimed;
    Base::Callback<void()> OnBack;
    std::optional<NextSummonButton::Config> NextSummon;
  };

  void Setup(const HeroPointer& hero, Config config);
  // Shows the hero as he would be with this number of stars. 0 keeps his own.
  void SetupWithStars(const HeroPointer& hero, uint8_t stars, Config config);
  // Shows a kind of hero with the highest level and the most stars.
  void Setup(const HeroTemplatePointer& hero, Config config);
  void OnClaimButtonPressed();
  void OnBackArrowButtonPressed();
  void Describe(Platform::Fields& fields) override;

  Base::Callback<void()> TutorialActionOnClaim;

 protected:
  void CustomOnDisable() override;

 private:
  void SetStars(const Model::IHeroInstance& hero, uint8_t stars);
  void SetupTexts(Config config);
  Platform::Routine PlayHeroVoiceOver();
  void StopHeroVoiceOver();

  Platform::Handle<LargeHeroCard> _heroCard;
  Platform::Handle<Platform::Label> _title;
  Platform::Handle<Platform::Label> _description;
  Platform::Handle<MultiSwitch> _titleSwitch;
  Platform::Handle<MultiSwitch> _disclaimerSwitch;
  Platform::Handle<MultiSwitch> _claimSwitch;
  Platform::Handle<MultiSwitch> _backArrowSwitch;
  Platform::Handle<NextSummonButton> _nextSummonButton;
  float _revealVoiceOverDelay = 0.6F;

  // Set at run time, not by layouts.
  Config _config;
  Platform::RoutineHandle _heroVoiceOverDelayed;
};

// Shows all heroes of a multiple summon, in three rows.
class ClaimMultipleSummonedHeroesScreen : public SceneObject {
 public:
  struct Config {
    bool SkipFlipAnimations = false;
    Base::Callback<void()> OnClaimed;
    Base::Callback<void(const HeroPointer&)> OnHeroSelected;
    std::optional<NextSummonButton::Config> NextSummon;
  };

  void Setup(const std::vector<HeroPointer>& heroes, Config config);
  void OnSingleCardAnimationFinished();
  void OnClaimButtonTap();
  // The parent of the lights that shine behind all cards.
  Platform::GameObject& Lights() const;
  void Describe(Platform::Fields& fields) override;

 private:
  int GetElementsPerRowAction(int row) const;
  void SetupCard(Platform::GameObject& spawned, int index);

  Platform::Handle<TemplateSpawnerHelper> _spawner;
  Platform::Handle<Platform::GameObject> _lights;
  Platform::Handle<MultiSwitch> _claimSwitch;
  Platform::Handle<NextSummonButton> _nextSummonButton;

  // Set at run time, not by layouts.
  std::vector<HeroPointer> _heroes;
  Config _config;
  size_t _cardRevealed = 0;
};

}  // namespace Brannick::Ui
