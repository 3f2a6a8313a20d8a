#include "screens/summons/summon_claim.h"

#include <algorithm>

#include "app/contract/audio.h"
#include "app/contract/service_locator.h"
#include "app/contract/sounds.h"
#include "data/root/data_root.h"
#include "model/heroes/hero_instance.h"
#include "model/heroes/hero_sounds.h"
#include "model/heroes/hero_template.h"
#include "model/heroes/heroes_exps.h"
#include "model/texts/localization.h"
#include "model/texts/string_formatter.h"
#include "platform/animation/animator.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/label.h"
#include "ui/cards/heroes/hero_card.h"
#include "ui/cards/heroes/hero_slots.h"
#include "ui/toolkit/currencies/currency_bar.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/lists/template_spawner.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {

void NextSummonButton::Setup(const std::optional<Config>& config) {
  _nextSummonVisibleSwitch->SetState(config && config->Visible);
  if (!config) return;
  _nextSummonActiveSwitch->SetState(config->Active);
  _nextSummonButtonText->Setup(config->TranslationTag, config->TextFormat);
  const std::string price =
      Services().StringFormatter()->FormatPrice(config->Currency, config->Price);
  _nextSummonButtonText->SetText(config->IsMultiSummon ? TextSetter::Parameters{10, price}
                                                       : TextSetter::Parameters{price});
  _currencyBar->SetCurrencyType(config->Currency);
  _onNextSummonButtonPressed = config->OnClick;
}

void NextSummonButton::OnPressed() {
  if (const auto press = _onNextSummonButtonPressed) press();
}

void NextSummonButton::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_nextSummonVisibleSwitch, _nextSummonActiveSwitch, _nextSummonButtonText,
                _currencyBar));
  fields.Press("OnPressed", &NextSummonButton::OnPressed);
}

void ClaimSingleSummonedHeroScreen::Setup(const HeroPointer& hero, Config config) {
  StopHeroVoiceOver();
  _heroCard->Setup(hero);
  SetupTexts(std::move(config));
  if (_config.PlayHeroVoiceOver) _heroVoiceOverDelayed = StartRoutine(PlayHeroVoiceOver());
}

void ClaimSingleSummonedHeroScreen::SetupWithStars(const HeroPointer& hero, uint8_t stars,
                                                   Config config) {
  Setup(hero, std::move(config));
  if (stars != 0) SetStars(*hero, stars);
}

void ClaimSingleSummonedHeroScreen::Setup(const HeroTemplatePointer& hero, Config config) {
  StopHeroVoiceOver();
  _heroCard->Setup(hero, LevelDisplayModeForHeroTemplate::Max,
                   StarsDisplayModeForHeroTemplate::MaxStars);
  config.Description = Services().Localization()->Translate("T_HERO_PREVIEW_DISCLAIMER");
  SetupTexts(std::move(config));
}

void ClaimSingleSummonedHeroScreen::SetupTexts(Config config) {
  _config = std::move(config);
  _heroCard->ShowButtons(false, false);
  _title->SetText(_config.Title);
  _titleSwitch->SetState(!_config.Title.empty());
  _description->SetText(_config.Description);
  _disclaimerSwitch->SetState(!_config.Description.empty());
  _claimSwitch->SetState(_config.ClaimButtonState);
  _backArrowSwitch->SetState(!_config.ClaimButtonState);
  _nextSummonButton->Setup(_config.NextSummon);
}

void ClaimSingleSummonedHeroScreen::SetStars(const Model::IHeroInstance& hero, uint8_t stars) {
  _heroCard->SetupStars(stars);
  _heroCard->SetStats(hero.Level(),
                      hero.Template()->TryGetHeroStats({stars, hero.Level()}, hero.SkillLevel()),
                      Services().DataRoot()->HeroesExpsCache().GetMaxLevelForStars(stars));
}

Platform::Routine ClaimSingleSummonedHeroScreen::PlayHeroVoiceOver() {
  co_await Platform::WaitSeconds(_revealVoiceOverDelay);
  if (const auto* const sounds = _heroCard->Sounds(); sounds) {
    sounds->PlayHeroCardVoiceOver(*Services().AudioManager());
  }
}

void ClaimSingleSummonedHeroScreen::StopHeroVoiceOver() {
  std::exchange(_heroVoiceOverDelayed, {}).Stop();
  const auto* const sounds = _heroCard ? _heroCard->Sounds() : nullptr;
  if (sounds) sounds->StopHeroCardVoiceOver(*Services().AudioManager());
}

void ClaimSingleSummonedHeroScreen::CustomOnDisable() {
  StopHeroVoiceOver();
  SceneObject::CustomOnDisable();
}

void ClaimSingleSummonedHeroScreen::OnClaimButtonPressed() {
  StopHeroVoiceOver();
  if (const auto claim = _config.OnHeroClaimed) claim();
  if (const auto tell = TutorialActionOnClaim) tell();
}

void ClaimSingleSummonedHeroScreen::OnBackArrowButtonPressed() {
  StopHeroVoiceOver();
  if (const auto leave = _config.OnBack) leave();
}

void ClaimSingleSummonedHeroScreen::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_heroCard, _title, _description, _titleSwitch, _disclaimerSwitch, _claimSwitch,
                _backArrowSwitch, _nextSummonButton, _revealVoiceOverDelay));
  fields.Press("OnClaimButtonPressed", &ClaimSingleSummonedHeroScreen::OnClaimButtonPressed);
  fields.Press("OnBackArrowButtonPressed",
               &ClaimSingleSummonedHeroScreen::OnBackArrowButtonPressed);
}

namespace {

// The card of one hero of a multiple summon. The cards appear one after the other.
class SummonMultipleCardAnimationHelper : public SceneObject {
 public:
  void Setup(const HeroPointer& hero, SummonHeroSlotData place, Base::Callback<void()> onTapped) {
    _hero = hero;
    _place = place;
    _onTapped = std::move(onTapped);
    _heroCard->Setup(hero);
    _isGrandSwitch->SetState(hero->Stars() >= 5);
    _cardObjectToHideAtBegin->SetActive(place.SkipInAnimation);
    if (place.SkipInAnimation) return _animator->SetTrigger(_skipInAnimationTriggerName);
    StartRoutine(ShowLater());
  }
  void RevealAnimationFinished() {
    if (!_multipleSummonedScreen) return;
    if (_hero->Stars() >= 5) LightUp();
    _multipleSummonedScreen->OnSingleCardAnimationFinished();
  }
  void OnTapped() {
    if (const auto show = _onTapped) show();
  }

  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields(FIELDS(_heroCard, _isGrandSwitch, _cardObjectToHideAtBegin, _startShowTriggerName,
                  _skipInAnimationTriggerName, _delayBetweenCards));
    fields.SameObject(FIELDS(_animator));
    fields.Optional(FIELDS(_light));
    fields.Above(FIELDS(_multipleSummonedScreen));
    fields.Press("OnTapped", &SummonMultipleCardAnimationHelper::OnTapped);
    fields.Call("RevealAnimationFinished",
                &SummonMultipleCardAnimationHelper::RevealAnimationFinished);
    for (const std::string_view reveal : {"_startShowTriggerName", "_skipInAnimationTriggerName"})
      fields.Cue({.Trigger = reveal, .Events = {"RevealAnimationFinished"}});
  }

 protected:
  void CustomOnDisable() override {
    if (_light) _light->SetActive(false);
    SceneObject::CustomOnDisable();
  }

 private:
  // Switches on the light of this card, and draws it behind all cards.
  void LightUp() const {
    if (!_light) return;
    _light->SetParent(&_multipleSummonedScreen->Lights(), false);
    _light->Transform().SetPosition(Transform().Position());
    _light->SetActive(true);
  }
  Platform::Routine ShowLater() {
    co_await Platform::WaitSeconds(_delayBetweenCards * static_cast<float>(_place.Index));
    _cardObjectToHideAtBegin->SetActive(true);
    _animator->SetTrigger(_startShowTriggerName);
    PlaySound(_hero->Stars() >= 5 ? Sounds::Rare : Sounds::CardTurned);
  }

  Platform::Handle<HeroInstanceCardBehaviour> _heroCard;
  Platform::Handle<MultiSwitch> _isGrandSwitch;
  Platform::Handle<Platform::GameObject> _cardObjectToHideAtBegin;
  Platform::Handle<Platform::Animator> _animator;
  Platform::Handle<Platform::GameObject> _light;
  Platform::Handle<ClaimMultipleSummonedHeroesScreen> _multipleSummonedScreen;
  std::string _startShowTriggerName = "start";
  std::string _skipInAnimationTriggerName = "skip_in";
  float _delayBetweenCards = 1;

  // Set at run time, not by layouts.
  HeroPointer _hero;
  SummonHeroSlotData _place;
  Base::Callback<void()> _onTapped;
};

const Platform::Registered<NextSummonButton, ClaimSingleSummonedHeroScreen,
                           SummonMultipleCardAnimationHelper, ClaimMultipleSummonedHeroesScreen>
    registered;

}  // namespace

void ClaimMultipleSummonedHeroesScreen::Setup(const std::vector<HeroPointer>& heroes,
                                              Config config) {
  _heroes = heroes;
  _config = std::move(config);
  _cardRevealed = 0;
  _claimSwitch->SetState(false);
  _nextSummonButton->Setup(_config.NextSummon);
  TemplateSpawnerConfig& spawner = _spawner->Config();
  spawner.GetElementsPerRowAction = [this](int row) { return GetElementsPerRowAction(row); };
  spawner.SetupAction = [this](Platform::GameObject& spawned, int index) {
    SetupCard(spawned, index);
  };
  _spawner->Spawn();
}

// Ten heroes are arranged in rows of three, four and three.
int ClaimMultipleSummonedHeroesScreen::GetElementsPerRowAction(int row) const {
  return (static_cast<int>(_heroes.size()) + (row + 1) % 3) / 3;
}

void ClaimMultipleSummonedHeroesScreen::SetupCard(Platform::GameObject& spawned, int index) {
  spawned.Get<SummonMultipleCardAnimationHelper>()->Setup(
      _heroes[index], {index, _config.SkipFlipAnimations}, [this, index] {
        const auto show = _config.OnHeroSelected;
        if (show && _cardRevealed >= _heroes.size()) show(_heroes[index]);
      });
}

// Heroes can only be tapped once all cards are shown.
void ClaimMultipleSummonedHeroesScreen::OnSingleCardAnimationFinished() {
  if (++_cardRevealed == _heroes.size()) _claimSwitch->SetState(true);
}

Platform::GameObject& ClaimMultipleSummonedHeroesScreen::Lights() const {
  return *_lights;
}

void ClaimMultipleSummonedHeroesScreen::OnClaimButtonTap() {
  _spawner->Clear();
  if (const auto claim = _config.OnClaimed) claim();
}

void ClaimMultipleSummonedHeroesScreen::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.SpawnerOf<SummonMultipleCardAnimationHelper>(FIELDS(_spawner));
  fields(FIELDS(_lights, _claimSwitch, _nextSummonButton));
  fields.Press("OnClaimButtonTap", &ClaimMultipleSummonedHeroesScreen::OnClaimButtonTap);
}

}  // namespace Brannick::Ui
