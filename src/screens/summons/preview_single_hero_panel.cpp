/*
 * Fills a ClaimSingleSummonedHeroScreen from one of two configs: a hero instance, with its own
 * stars and claim settings, or a hero template. The config type selects the Setup overload, and
 * both get the shared part from ScreenFor, which also updates the optional labels for gains.
 * Claiming and going back each close the panel first and then run the caller's action.
 */
#include "app/contract/panel_behaviour.h"
#include "base/format.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/label.h"
#include "screens/summons/summon_claim.h"
#include "ui/cards/screens.h"

// Shows a single hero on the whole screen: one of the player's, or a kind of hero.
namespace Brannick::Ui {
namespace {

// Shows how much a hero's attack, defence and other values have risen, each beside the value.
class DifferenceStatsHeroScreenBehaviour : public SceneObject {
 public:
  void Setup(const DifferenceStats& gains) {
    SetupStat(_attack, gains.Attack, _attackFormat);
    SetupStat(_defence, gains.Defence, _defenceFormat);
    SetupStat(_health, gains.Health, _healthFormat);
    SetupStat(_might, gains.Might, _mightFormat);
    SetupStat(_level, gains.MaxLevel, _levelFormat);
    SetupStat(_stars, gains.Stars, _starsFormat);
  }
  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    // A layout may leave out any of these labels, and SetupStat skips the ones that are missing.
    fields.Optional(FIELDS(_attack, _defence, _health, _might, _level, _stars));
    fields(FIELDS(_attackFormat, _defenceFormat, _healthFormat, _mightFormat, _levelFormat,
                  _starsFormat));
  }

 private:
  using Label = Platform::Handle<Platform::Label>;

  static void SetupStat(const Label& label, std::optional<int64_t> value,
                        const std::string& format) {
    if (!label) return;
    // No value and a gain of 0 both hide the label. This runs before the early return below, so a
    // label left visible by an earlier hero is hidden too.
    label->Object().SetActive(value.value_or(0) != 0);
    if (!value) return;
    const Base::FormatArgument gain[] = {*value};
    // A gain of 12 in "(+{0})" becomes "(+12)".
    label->SetText(Base::TryFormat(format, gain).text);
  }

  Label _attack;
  Label _defence;
  Label _health;
  Label _might;
  Label _level;
  Label _stars;
  std::string _attackFormat = "(+{0})";
  std::string _defenceFormat = "(+{0})";
  std::string _healthFormat = "(+{0})";
  std::string _mightFormat = "(+{0})";
  // The gain here is that of the maximum level, so it stands after the slash: 10 gives "(+  /10)".
  std::string _levelFormat = "(+  /{0})";
  std::string _starsFormat = "(+{0} <sprite name=\"star\">)";
};

class PreviewSingleHeroPanel
    : public PanelOf<PreviewHeroInstanceConfig, PreviewHeroTemplateConfig> {
 public:
  PreviewSingleHeroPanel() : PanelOf({.IsFullScreen = false}) {}

  void Describe(Platform::Fields& fields) override {
    PanelOf::Describe(fields);
    fields(FIELDS(_hero));
    fields.Optional(FIELDS(_differenceStats));
  }

 protected:
  void Setup(PreviewHeroInstanceConfig& config) override {
    // There is nothing to show without a hero, so the panel closes before any view is touched.
    if (!config.Hero) return Close();
    // The shared part comes first, and then the fields that only a hero instance has are added.
    // The template overload leaves those at their defaults.
    ClaimSingleSummonedHeroScreen::Config screen = ScreenFor(config);
    screen.ClaimButtonState = config.ClaimButtonState;
    screen.PlayHeroVoiceOver = config.PlayHeroVoiceOver;
    screen.Description = config.Description;
    // The config is moved from here, so nothing may read it after this call.
    _hero->SetupWithStars(config.Hero, config.Stars, std::move(screen));
  }
  void Setup(PreviewHeroTemplateConfig& config) override {
    if (!config.Hero) return Close();
    _hero->Setup(config.Hero, ScreenFor(config));
  }

 private:
  ClaimSingleSummonedHeroScreen::Config ScreenFor(const PreviewSingleHeroConfig& config) {
    if (_differenceStats)
      _differenceStats->Setup(config.DifferenceStats.value_or(DifferenceStats()));
    ClaimSingleSummonedHeroScreen::Config screen;
    screen.Title = config.TitleText;
    // The action is captured by value, because the button may be pressed after the config is gone.
    screen.OnHeroClaimed = [this, action = config.OnHeroClaimedAction] {
      CloseAndDoAction(action);
    };
    screen.OnBack = [this, action = config.OnBackButtonClickedAction] { CloseAndDoAction(action); };
    return screen;
  }
  void CloseAndDoAction(const Base::Callback<void()>& action) {
    const auto kept = action;  // a copy, because closing may destroy the original
    Close();
    // An empty action is allowed, and the panel then just closes.
    if (kept) kept();
  }

  Platform::Handle<ClaimSingleSummonedHeroScreen> _hero;
  Platform::Handle<DifferenceStatsHeroScreenBehaviour> _differenceStats;
};

const Platform::Registered<DifferenceStatsHeroScreenBehaviour, PreviewSingleHeroPanel> registered;

}  // namespace
}  // namespace Brannick::Ui
