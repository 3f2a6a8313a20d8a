#include "screens/summons/summon_reveal.h"

#include "app/contract/audio.h"
#include "app/contract/main_screen.h"
#include "app/contract/panel_instance.h"
#include "app/contract/service_locator.h"
#include "app/contract/sounds.h"
#include "data/root/data_root.h"
#include "data/tables/player/rewards.h"
#include "data/tables/player/server_state.h"
#include "model/heroes/hero_instance.h"
#include "model/heroes/hero_sounds.h"
#include "model/heroes/hero_template.h"
#include "model/heroes/heroes_exps.h"
#include "model/heroes/heroes_inventory.h"
#include "model/player/current_player_services.h"
#include "model/summons/summons.h"
#include "model/texts/string_formatter.h"
#include "platform/animation/animator.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/label.h"
#include "services/log/glog.h"
#include "ui/cards/heroes/hero_card.h"
#include "ui/cards/heroes/hero_slots.h"
#include "ui/toolkit/audio/play_audio.h"
#include "ui/toolkit/banners/quest_progress_notification_manager.h"
#include "ui/toolkit/currencies/currency_bar.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/lists/template_spawner.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {

void ShowQuestBanners(bool areShown) {
  const auto* const services = SceneObject::ServiceLocator();
  auto* const panels = services ? services->PanelsManager() : nullptr;
  if (auto* const banners = panels ? panels->QuestProgressNotificationManager() : nullptr) {
    banners->SetActive(areShown);
  }
}

std::string PriceText(Model::CurrencyType currency, uint32_t price) {
  using enum Model::CurrencyType;
  const std::string icon = currency == DailySummonToken  ? "<sprite name=\"daily_token\">"
                           : currency == EpicSummonToken ? "<sprite name=\"epic_token\">"
                           : currency == ElementalSummonToken
                               ? "<sprite name=\"elemental_token\">"
                               : Model::StringFormatter::FormatCurrencyType(currency);
  return icon + SceneObject::Services().StringFormatter()->FormatCurrencyAmount(price);
}

SummonedHeroes SummonedHeroes::FromLastAnswer() {
  Data::DataRoot& data = *SceneObject::Services().DataRoot();
  SummonedHeroes summoned;
  for (const auto& reward : data.Rewards().Collection()) {
    const HeroPointer hero = data.HeroesInventory().Find(reward.HeroRefId());
    if (!hero) continue;
    const bool isOfTheMonth = hero->Template()->Data().Id() == data.WorldState().HeroOfTheMonthId();
    if (isOfTheMonth) {
      summoned.HeroOfTheMonth = hero;
    } else {
      summoned.Heroes.push_back(hero);
    }
  }
  return summoned;
}

void NextSummonButton::Setup(const std::optional<Config>& config) {
  _nextSummonVisibleSwitch->SetState(config && config->Visible);
  if (!config) return;
  _nextSummonActiveSwitch->SetState(config->Active);
  _nextSummonButtonText->Setup(config->TranslationTag, config->TextFormat);
  const std::string price = PriceText(config->Currency, config->Price);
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
  _hero = hero;
  _heroTemplate = nullptr;
  _heroCard->Setup(hero);
  ShowTexts(std::move(config));
  if (_config.PlayHeroVoiceOver) _heroVoiceOverDelayed = StartRoutine(PlayVoiceLater());
}

void ClaimSingleSummonedHeroScreen::Setup(const HeroTemplatePointer& hero, Config config) {
  StopHeroVoiceOver();
  _hero = nullptr;
  _heroTemplate = hero;
  _heroCard->Setup(hero, LevelDisplayModeForHeroTemplate::Max,
                   StarsDisplayModeForHeroTemplate::MaxStars);
  ShowTexts(std::move(config));
}

void ClaimSingleSummonedHeroScreen::ShowTexts(Config config) {
  _config = std::move(config);
  _heroCard->ShowButtons(false, false);
  _title->SetText(_config.Title);
  _description->SetText(_config.Description);
  _claimSwitch->SetState(_config.ClaimButtonState);
  _nextSummonButton->Setup(_config.NextSummon);
}

void ClaimSingleSummonedHeroScreen::SetStars(uint8_t stars) {
  if (stars == 0 || !ServiceLocator()) return;
  _heroCard->SetupStars(stars);
  const HeroTemplatePointer hero = _hero ? _hero->Template() : _heroTemplate;
  const uint16_t level = _hero ? _hero->Level() : 1;
  const auto skillLevel = static_cast<uint8_t>(_hero ? _hero->SkillLevel() : 1);
  _heroCard->SetStats(level, hero->TryGetHeroStats({stars, level}, skillLevel),
                      Services().DataRoot()->HeroesExpsCache().GetMaxLevelForStars(stars));
}

Platform::Routine ClaimSingleSummonedHeroScreen::PlayVoiceLater() {
  co_await Platform::WaitSeconds(_revealVoiceOverDelay);
  if (const auto* const sounds = _heroCard->Sounds(); sounds && Services().AudioManager()) {
    sounds->PlayHeroCardVoiceOver(*Services().AudioManager());
  }
}

void ClaimSingleSummonedHeroScreen::StopHeroVoiceOver() {
  std::exchange(_heroVoiceOverDelayed, {}).Stop();
  const auto* const sounds = ServiceLocator() && _heroCard ? _heroCard->Sounds() : nullptr;
  if (sounds && Services().AudioManager()) {
    sounds->StopHeroCardVoiceOver(*Services().AudioManager());
  }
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
  fields(FIELDS(_heroCard, _title, _description, _claimSwitch, _nextSummonButton,
                _revealVoiceOverDelay));
  fields.Press("OnClaimButtonPressed", &ClaimSingleSummonedHeroScreen::OnClaimButtonPressed);
  fields.Press("OnBackArrowButtonPressed",
               &ClaimSingleSummonedHeroScreen::OnBackArrowButtonPressed);
}

namespace {

using Heroes = std::vector<HeroPointer>;

// A hero among those of a great summon. His card turns up when its turn has come.
class SummonMultipleCardAnimationHelper : public SceneObject {
 public:
  struct Entry {
    HeroPointer Hero;
    SummonHeroSlotData Place;
    std::function<void()> OnRevealed;
    std::function<void()> OnTapped;
  };

  void Setup(Entry entry) {
    _entry = std::move(entry);
    _heroCard->Setup(_entry.Hero);
    _isGrandSwitch->SetState(_entry.Hero->Stars() >= 5);
    _cardObjectToHideAtBegin->SetActive(_entry.Place.SkipInAnimation);
    if (_entry.Place.SkipInAnimation) return RevealAnimationFinished();
    StartRoutine(ShowLater());
  }
  void RevealAnimationFinished() {
    if (const auto tell = std::exchange(_entry.OnRevealed, {})) tell();
  }
  void OnTapped() {
    if (const auto show = _entry.OnTapped) show();
  }

  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields(FIELDS(_heroCard, _isGrandSwitch, _cardObjectToHideAtBegin, _delayBetweenCards,
                  _startShowTriggerName));
    fields.SameObject(FIELDS(_animator));
    fields.Press("OnTapped", &SummonMultipleCardAnimationHelper::OnTapped);
    fields.Call("RevealAnimationFinished",
                &SummonMultipleCardAnimationHelper::RevealAnimationFinished);
    fields.Cue({.Trigger = "_startShowTriggerName", .Events = {"RevealAnimationFinished"}});
  }

 private:
  Platform::Routine ShowLater() {
    co_await Platform::WaitSeconds(_delayBetweenCards * static_cast<float>(_entry.Place.Index));
    _cardObjectToHideAtBegin->SetActive(true);
    _animator->SetTrigger(_startShowTriggerName);
    PlaySound(_entry.Hero->Stars() >= 5 ? Sounds::Rare : Sounds::CardTurned);
  }

  Platform::Handle<HeroInstanceCardBehaviour> _heroCard;
  Platform::Handle<MultiSwitch> _isGrandSwitch;
  Platform::Handle<Platform::GameObject> _cardObjectToHideAtBegin;
  Platform::Handle<Platform::Animator> _animator;
  std::string _startShowTriggerName = "start";
  float _delayBetweenCards = 0.25F;

  // At run time.
  Entry _entry;
};

// All heroes of a great summon, in three rows.
class ClaimMultipleSummonedHeroesScreen : public SceneObject {
 public:
  void Setup(const Heroes& heroes, bool skipFlipAnimations,
             const std::optional<NextSummonButton::Config>& next, std::function<void()> onClaimed) {
    _onClaimed = std::move(onClaimed);
    _cardRevealed = 0;
    _claimSwitch->SetState(false);
    _nextSummonButton->Setup(std::nullopt);
    const size_t count = heroes.size();
    TemplateSpawnerConfig& config = _spawner->Config();
    config.GetElementsPerRowAction = [count](int row) {
      return (static_cast<int>(count) + (row + 1) % 3) / 3;
    };
    config.SetupAction = [=, this](Platform::GameObject& spawned, int index) {
      spawned.Get<SummonMultipleCardAnimationHelper>()->Setup(
          {.Hero = heroes[index],
           .Place = {index, skipFlipAnimations},
           .OnRevealed =
               [=, this] {
                 if (++_cardRevealed < count) return;
                 _claimSwitch->SetState(true);
                 _nextSummonButton->Setup(next);
               },
           .OnTapped =
               [=, this] {
                 if (_cardRevealed < count) return;
                 PreviewHeroInstanceConfig preview;
                 preview.Hero = heroes[index];
                 preview.PlayHeroVoiceOver = true;
                 Open(std::move(preview));
               }});
    };
    _spawner->Spawn();
  }
  void OnClaimButtonTap() {
    _spawner->Clear();
    if (const auto claim = _onClaimed) claim();
  }

  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields.SpawnerOf<SummonMultipleCardAnimationHelper>(FIELDS(_spawner));
    fields(FIELDS(_claimSwitch, _nextSummonButton));
    fields.Press("OnClaimButtonTap", &ClaimMultipleSummonedHeroesScreen::OnClaimButtonTap);
  }

 private:
  Platform::Handle<TemplateSpawnerHelper> _spawner;
  Platform::Handle<MultiSwitch> _claimSwitch;
  Platform::Handle<NextSummonButton> _nextSummonButton;

  // At run time.
  std::function<void()> _onClaimed;
  size_t _cardRevealed = 0;
};

// Reveals new heroes as a present is opened. The best of many come one by one before the others.
class SummonAnimationScreen : public PanelOf<SummonAnimationScreenSetupConfig> {
 public:
  SummonAnimationScreen() : PanelOf({.IsFullScreen = false, .AllowBackAction = false}) {}

  // Also when the next summon follows at once.
  void AddNewRewards(const SummonAnimationScreenSetupConfig& config) {
    _rewardedHeroes = config.RewardedHeroes;
    std::erase(_rewardedHeroes, nullptr);
    _rewardedHeroOfTheMonth = config.RewardedHeroOfTheMonth;
    _summon = config.SummonPreviewScreenConfig;
    _next = config.Next;
    _onClose = config.OnClose;
    _grandHeroes.clear();
    for (const HeroPointer& hero : _rewardedHeroes) {
      const bool isGrand = hero->Stars() >= _showSingleSummonScreenForHeroWithMinStars &&
                           !hero->Template()->Data().IsTrainer();
      if (isGrand && _rewardedHeroes.size() > 1) _grandHeroes.push_back(hero);
    }
    if (_rewardedHeroes.empty()) return HandleHeroesClaimed();
    StartAnimation(false);
    const HeroPointer& first = _rewardedHeroes.front();
    if (_rewardedHeroes.size() == 1 && first->Template()->Data().IsTrainer()) {
      SkipCardAnimation();
      ShowSingle(first, true);
    }
  }

  // The whole screen is tapped.
  void OnClick() {
    if (_currentOnClickAction == OnClickAction::ClaimHeroes) {
      _currentOnClickAction = OnClickAction::Nothing;
      _tapToClaimSwitch->SetState(false);
      _animator->SetTrigger("GoToClaim");
    } else if (_currentOnClickAction == OnClickAction::SkipAnimation && CanSkip()) {
      SkipCardAnimation();
    }
  }
  void NotifyOnAnimatorWentToWaitState() {
    _currentOnClickAction = OnClickAction::ClaimHeroes;
    _tapToClaimSwitch->SetState(true);
  }
  // The stars tell how good it is, before the face does.
  void OnStarsShown() {
    const auto& hero = _grandHeroes.empty() ? _rewardedHeroes.front() : _grandHeroes.back();
    PlaySound(hero->Stars() >= 5 ? Sounds::Rare : Sounds::Star);
  }
  void ShowClaimHeroesScreen() {
    if (_rewardedHeroes.empty()) return Leave();
    if (_rewardedHeroes.size() == 1) return ShowSingle(_rewardedHeroes.front(), true);
    if (_grandHeroes.empty()) return ShowMultiple(false);
    ShowSingle(_grandHeroes.back(), false);
  }

  void Describe(Platform::Fields& fields) override {
    PanelOf::Describe(fields);
    fields(FIELDS(_claimSingleHeroScreen, _claimMultipleHeroesScreen, _heroStarsBroadcast,
                  _isBonusDrawSwitch, _tapToClaimSwitch, _dontSkipAnimationForHeroWithStars,
                  _showSingleSummonScreenForHeroWithMinStars));
    fields.SwitchOf<Tables::HeroColor>(FIELDS(_heroColorBroadcast));
    fields(FIELDS(_animator));
    fields.Optional(FIELDS(_singleSummonAudio, _multiSummonAudio));
    fields.Press("OnClick", &SummonAnimationScreen::OnClick);
    fields.Call("NotifyOnAnimatorWentToWaitState",
                &SummonAnimationScreen::NotifyOnAnimatorWentToWaitState);
    fields.Call("OnStarsShown", &SummonAnimationScreen::OnStarsShown);
    fields.Call("ShowClaimHeroesScreen", &SummonAnimationScreen::ShowClaimHeroesScreen);
    for (const std::string_view reveal : {"SingleSummon", "MultiSummon", "GoToWait"})
      fields.Cue({.Trigger = reveal, .Events = {"NotifyOnAnimatorWentToWaitState"}});
    fields.Cue({.Trigger = "GoToClaim", .Events = {"ShowClaimHeroesScreen"}});
  }

 protected:
  void Setup(SummonAnimationScreenSetupConfig& config) override { AddNewRewards(config); }

 private:
  enum class OnClickAction : uint8_t { SkipAnimation, ClaimHeroes, Nothing };

  bool CanSkip() const {
    return _rewardedHeroes.size() == 1 &&
           _rewardedHeroes.front()->Stars() < _dontSkipAnimationForHeroWithStars;
  }
  void SkipCardAnimation() {
    if (_singleSummonAudio) _singleSummonAudio->Stop();
    if (_multiSummonAudio) _multiSummonAudio->Stop();
    _animator->SetTrigger("GoToWait");
  }

  void StartAnimation(bool isHeroOfTheMonth) {
    _claimSingleHeroScreen->Object().SetActive(false);
    _claimMultipleHeroesScreen->Object().SetActive(false);
    _tapToClaimSwitch->SetState(false);
    _isBonusDrawSwitch->SetState(isHeroOfTheMonth);
    const bool isSingle = _rewardedHeroes.size() == 1 || !_grandHeroes.empty();
    const HeroPointer& hero = _grandHeroes.empty() ? _rewardedHeroes.front() : _grandHeroes.back();
    _heroStarsBroadcast->SetState(isSingle ? hero->Stars() : 0);
    if (isSingle) _heroColorBroadcast->SetState(hero->Template()->Data().Color());
    _currentOnClickAction = OnClickAction::SkipAnimation;
    _animator->Rebind();
    _animator->SetTrigger(isSingle ? "SingleSummon" : "MultiSummon");
    const auto& sound = isSingle ? _singleSummonAudio : _multiSummonAudio;
    if (sound) sound->Play();
  }

  void ShowSingle(const HeroPointer& hero, bool canSummonNext) {
    ClaimSingleSummonedHeroScreen::Config config;
    config.ClaimButtonState = true;
    config.PlayHeroVoiceOver = true;
    config.OnHeroClaimed = config.OnBack = [this] { HandleHeroesClaimed(); };
    if (canSummonNext && !_rewardedHeroOfTheMonth) config.NextSummon = _next;
    _claimSingleHeroScreen->Object().SetActive(true);
    _claimSingleHeroScreen->Setup(hero, std::move(config));
  }
  void ShowMultiple(bool skipInAnimation) {
    _claimSingleHeroScreen->Object().SetActive(false);
    _claimMultipleHeroesScreen->Object().SetActive(true);
    _claimMultipleHeroesScreen->Setup(_rewardedHeroes, skipInAnimation,
                                      _rewardedHeroOfTheMonth ? std::nullopt : _next,
                                      [this] { HandleHeroesClaimed(); });
  }

  void HandleHeroesClaimed() {
    if (!_grandHeroes.empty()) {
      _grandHeroes.pop_back();
      return _grandHeroes.empty() ? ShowMultiple(true) : StartAnimation(false);
    }
    if (_rewardedHeroOfTheMonth) {
      _rewardedHeroes = {std::exchange(_rewardedHeroOfTheMonth, nullptr)};
      return StartAnimation(true);
    }
    Leave();
  }

  void Leave() {
    const auto onLeft = [onClose = _onClose](const PanelInstance*) {
      if (onClose) onClose();
      ShowQuestBanners(true);
    };
    const bool isSummonGone =
        _summon && _summon->Data &&
        !Services().CurrentPlayer()->SummonsCollection().CheckIsSlotDataValid(*_summon->Data);
    if (!isSummonGone) return PanelOf::Close(onLeft);
    Open(MainScreenTabToOpenSetupConfig{MainScreenType::Summon}, {.OnLoaded = onLeft});
  }

  Platform::Handle<ClaimSingleSummonedHeroScreen> _claimSingleHeroScreen;
  Platform::Handle<ClaimMultipleSummonedHeroesScreen> _claimMultipleHeroesScreen;
  Platform::Handle<Platform::Animator> _animator;
  Platform::Handle<MultiSwitch> _heroStarsBroadcast;
  Platform::Handle<MultiSwitch> _heroColorBroadcast;
  Platform::Handle<MultiSwitch> _isBonusDrawSwitch;
  Platform::Handle<MultiSwitch> _tapToClaimSwitch;
  Platform::Handle<PlayAudio> _singleSummonAudio;
  Platform::Handle<PlayAudio> _multiSummonAudio;
  int32_t _dontSkipAnimationForHeroWithStars = 5;
  int32_t _showSingleSummonScreenForHeroWithMinStars = 5;

  // At run time.
  Heroes _rewardedHeroes;
  Heroes _grandHeroes;  // still to be revealed alone, the last one first
  HeroPointer _rewardedHeroOfTheMonth;
  std::optional<SummonPreviewScreenSetupConfig> _summon;
  std::optional<NextSummonButton::Config> _next;
  std::function<void()> _onClose;
  OnClickAction _currentOnClickAction = OnClickAction::SkipAnimation;
};

// What a hero has gained, beside his values.
class DifferenceStatsHeroScreenBehaviour : public SceneObject {
 public:
  void Setup(const DifferenceStats& gains) {
    SetupStat(_attack, gains.Attack, "(+{0})");
    SetupStat(_defence, gains.Defence, "(+{0})");
    SetupStat(_health, gains.Health, "(+{0})");
    SetupStat(_might, gains.Might, "(+{0})");
    SetupStat(_level, gains.MaxLevel, "(+  /{0})");
    SetupStat(_stars, gains.Stars, "(+{0} <sprite name=\"star\">)");
  }
  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields.Optional(FIELDS(_attack, _defence, _health, _might, _level, _stars));
  }

 private:
  static void SetupStat(const Platform::Handle<Platform::Label>& label,
                        std::optional<int64_t> value, const char* format) {
    if (!label) return;
    label->Object().SetActive(value.value_or(0) != 0);
    if (!value) return;
    const Base::FormatArgument gain[] = {*value};
    label->SetText(Base::TryFormat(format, gain).text);
  }

  Platform::Handle<Platform::Label> _attack;
  Platform::Handle<Platform::Label> _defence;
  Platform::Handle<Platform::Label> _health;
  Platform::Handle<Platform::Label> _might;
  Platform::Handle<Platform::Label> _level;
  Platform::Handle<Platform::Label> _stars;
};

// A hero on the whole screen: one of the player's, or a kind of hero.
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
    if (!config.Hero) return Close();
    ClaimSingleSummonedHeroScreen::Config screen = Basics(config);
    screen.ClaimButtonState = config.ClaimButtonState;
    screen.PlayHeroVoiceOver = config.PlayHeroVoiceOver;
    screen.Description = config.Description;
    _hero->Setup(config.Hero, std::move(screen));
    _hero->SetStars(config.Stars);
  }
  void Setup(PreviewHeroTemplateConfig& config) override {
    if (!config.Hero) return Close();
    _hero->Setup(config.Hero, Basics(config));
  }

 private:
  ClaimSingleSummonedHeroScreen::Config Basics(const PreviewSingleHeroConfig& config) {
    if (_differenceStats)
      _differenceStats->Setup(config.DifferenceStats.value_or(DifferenceStats()));
    ClaimSingleSummonedHeroScreen::Config screen;
    screen.Title = config.TitleText;
    screen.OnHeroClaimed = [this, action = config.OnHeroClaimedAction] {
      CloseAndDoAction(action);
    };
    screen.OnBack = [this, action = config.OnBackButtonClickedAction] { CloseAndDoAction(action); };
    return screen;
  }
  void CloseAndDoAction(const std::function<void()>& action) {
    const auto kept = action;  // the screen may go with it
    Close();
    if (kept) kept();
  }

  Platform::Handle<ClaimSingleSummonedHeroScreen> _hero;
  Platform::Handle<DifferenceStatsHeroScreenBehaviour> _differenceStats;
};

const Platform::Registered<NextSummonButton, ClaimSingleSummonedHeroScreen,
                           SummonMultipleCardAnimationHelper, ClaimMultipleSummonedHeroesScreen,
                           SummonAnimationScreen, DifferenceStatsHeroScreenBehaviour,
                           PreviewSingleHeroPanel>
    registered;

}  // namespace

void Reveal(SummonAnimationScreenSetupConfig heroes) {
  const auto* const services = SceneObject::ServiceLocator();
  auto* const panels = services ? services->PanelsManager() : nullptr;
  if (!panels) return;
  const auto shown = panels->GetVisiblePanelByType(PanelType::SummonAnimation);
  auto* const screen = shown && shown->PanelBehaviour()
                           ? shown->PanelBehaviour()->Object().Get<SummonAnimationScreen>()
                           : nullptr;
  screen ? screen->AddNewRewards(heroes) : panels->Open(std::move(heroes), {});
}

}  // namespace Brannick::Ui
