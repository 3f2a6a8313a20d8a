#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "app/contract/game_response.h"
#include "app/contract/panel_behaviour.h"
#include "model/items/currency_type.h"
#include "platform/scene/handle.h"
#include "ui/cards/screens.h"

namespace Platform {
class Label;
}

// From a summon to the heroes in the player's hands.
namespace Brannick::Ui {

class CurrencyBar;
class LargeHeroCard;
class MultiSwitch;
class TextSetter;

// Summons again, without a way back to the screen of the summon.
class NextSummonButton : public SceneObject {
 public:
  struct Config {
    bool Visible = true;
    bool Active = true;
    std::function<void()> OnClick;
    std::string TranslationTag;
    std::string TextFormat;
    bool IsMultiSummon = false;
    Model::CurrencyType Currency = Model::CurrencyType::Gems;
    uint32_t Price = 0;
  };

  // Without one it hides.
  void Setup(const std::optional<Config>& config);
  void OnPressed();
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<MultiSwitch> _nextSummonVisibleSwitch;
  Platform::Handle<MultiSwitch> _nextSummonActiveSwitch;
  Platform::Handle<TextSetter> _nextSummonButtonText;
  Platform::Handle<CurrencyBar> _currencyBar;

  // At run time.
  std::function<void()> _onNextSummonButtonPressed;
};

// New heroes to be revealed. One of them is the hero of the month, who comes on top.
struct SummonAnimationScreenSetupConfig {
  static constexpr auto Screen = PanelType::SummonAnimation;
  std::vector<HeroPointer> RewardedHeroes;
  HeroPointer RewardedHeroOfTheMonth;
  std::optional<SummonPreviewScreenSetupConfig> SummonPreviewScreenConfig;
  std::optional<NextSummonButton::Config> Next;
  std::function<void()> OnClose;
};

// On the screen that is there already, when one summon follows the other.
void Reveal(SummonAnimationScreenSetupConfig heroes);

// The heroes that an answer of the server has brought.
struct SummonedHeroes {
  std::vector<HeroPointer> Heroes;
  HeroPointer HeroOfTheMonth;

  static SummonedHeroes FromLastAnswer();
};

// With the currency's picture, also for tokens.
std::string PriceText(Model::CurrencyType currency, uint32_t price);

// Banners of quests wait until the player has seen his heroes.
void ShowQuestBanners(bool areShown);

// One hero on the whole screen.
class ClaimSingleSummonedHeroScreen : public SceneObject {
 public:
  struct Config {
    bool ClaimButtonState = false;  // off shows an arrow back
    bool PlayHeroVoiceOver = false;
    std::string Title;
    std::string Description;
    std::function<void()> OnHeroClaimed;
    std::function<void()> OnBack;
    std::optional<NextSummonButton::Config> NextSummon;
  };

  void Setup(const HeroPointer& hero, Config config);
  void Setup(const HeroTemplatePointer& hero, Config config);
  // As the hero would be with so many; 0 leaves his own.
  void SetStars(uint8_t stars);
  void OnClaimButtonPressed();
  void OnBackArrowButtonPressed();
  void StopHeroVoiceOver();
  void Describe(Platform::Fields& fields) override;

  std::function<void()> TutorialActionOnClaim;

 protected:
  void CustomOnDisable() override;

 private:
  void ShowTexts(Config config);
  Platform::Routine PlayVoiceLater();

  Platform::Handle<LargeHeroCard> _heroCard;
  Platform::Handle<Platform::Label> _title;
  Platform::Handle<Platform::Label> _description;
  Platform::Handle<MultiSwitch> _claimSwitch;
  Platform::Handle<NextSummonButton> _nextSummonButton;
  float _revealVoiceOverDelay = 0.6F;

  // At run time.
  HeroPointer _hero;
  HeroTemplatePointer _heroTemplate;
  Config _config;
  Platform::RoutineHandle _heroVoiceOverDelayed;
};

}  // namespace Brannick::Ui
