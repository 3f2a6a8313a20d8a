#include "screens/summons/summon_reveal.h"

#include <algorithm>

#include "app/contract/main_screen.h"
#include "app/contract/panel_instance.h"
#include "app/contract/service_locator.h"
#include "app/contract/sounds.h"
#include "data/root/data_root.h"
#include "data/tables/player/rewards.h"
#include "data/tables/player/server_state.h"
#include "model/heroes/hero_instance.h"
#include "model/heroes/hero_template.h"
#include "model/heroes/heroes_inventory.h"
#include "model/player/current_player_services.h"
#include "model/summons/summons.h"
#include "platform/animation/animator.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "scripting/host_type.h"
#include "ui/toolkit/animations/fade_behaviour.h"
#include "ui/toolkit/assets/safe_asset_loader.h"
#include "ui/toolkit/assets/show_file.h"
#include "ui/toolkit/audio/play_audio.h"
#include "ui/toolkit/banners/quest_progress_notification_manager.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {

SummonedHeroes SummonedHeroes::From(const FlatBuffersNetworkResponse& answer) {
  Data::DataRoot& data = *SceneObject::Services().DataRoot();
  SummonedHeroes summoned;
  if (!answer.WasTypeUpdated<Tables::Rewards>()) return summoned;
  for (const auto& reward : data.Rewards().Collection()) {
    const HeroPointer hero = data.HeroesInventory().Find(reward.HeroRefId());
    if (!hero) continue;
    const bool isOfTheMonth = hero->Template()->Data().Id() == data.WorldState().HeroOfTheMonthId();
    if (isOfTheMonth && !summoned.HeroOfTheMonth) {
      summoned.HeroOfTheMonth = hero;
    } else {
      summoned.Heroes.push_back(hero);
    }
  }
  if (summoned.Heroes.empty() && summoned.HeroOfTheMonth) {
    summoned.Heroes.push_back(std::exchange(summoned.HeroOfTheMonth, nullptr));
  }
  return summoned;
}

namespace {

// Reveals new heroes like presents. If there are several, the best are shown one by one before the
// others.
class SummonAnimationScreen : public PanelOf<SummonAnimationScreenSetupConfig> {
 public:
  SummonAnimationScreen() : PanelOf({.IsFullScreen = false, .AllowBackAction = false}) {}

  // Also called when another summon follows at once.
  void AddNewRewards(const SummonAnimationScreenSetupConfig& config);

  // Called by a tap anywhere on the screen.
  void OnClick();
  // The next three functions are called by the animation.
  void OnAnimatorWentToWaitState();
  void OnStarsShown() const;
  void ClaimHeroes();

  const Platform::Handle<ClaimSingleSummonedHeroScreen>& ClaimSingleHeroScreen() const {
    return _claimSingleHeroScreen;
  }
  void Describe(Platform::Fields& fields) override;

 protected:
  void Setup(SummonAnimationScreenSetupConfig& config) override { AddNewRewards(config); }

 private:
  enum class OnClickAction : uint8_t { SkipAnimation, ClaimHeroes, Nothing };

  bool IsSingleSummon() const { return _rewardedHeroes.size() == 1; }
  bool ShowSingleSummon() const {
    return IsSingleSummon() || _showSingleSummonHeroesInMultipleMode;
  }
  // Returns the hero who is being revealed. Only meaningful if ShowSingleSummon returns true.
  const HeroPointer& RevealedHero() const {
    return _showSingleSummonHeroesInMultipleMode ? _heroesForSingleSummonWithEnoughStars.back()
                                                 : _rewardedHeroes.front();
  }
  std::optional<NextSummonButton::Config> NextSummon(bool isLast) const;
  void SetShowSelectedHeroesOnSingleScreen();
  void StartAnimation(bool isHeroOfTheMonth);
  void SkipCardAnimation();
  void ClickCardToClaimHeroes();
  void ShowClaimSingleHeroScreen(const HeroPointer& hero);
  void ShowClaimMultipleHeroesScreen(bool skipInAnimation);
  void ShowPreviewSingleHeroScreen(const HeroPointer& hero) const;
  void OnClaimSingleHero();
  void HandleHeroesClaimed();
  void Leave();

  Platform::Handle<ClaimSingleSummonedHeroScreen> _claimSingleHeroScreen;
  Platform::Handle<ClaimMultipleSummonedHeroesScreen> _claimMultipleHeroesScreen;
  Platform::Handle<Platform::Animator> _animator;
  Platform::Handle<MultiSwitch> _heroStarsBroadcast;
  Platform::Handle<MultiSwitch> _heroColorBroadcast;
  Platform::Handle<MultiSwitch> _isBonusDrawSwitch;
  Platform::Handle<MultiSwitch> _cardReadyToBeClaimedAmbientSwitch;
  Platform::Handle<FadeBehaviour> _tapToClaimText;
  Platform::Handle<Platform::GameObject> _hiddenCard;
  Platform::Handle<SafeAssetLoader> _figure;  // loaded before the card opens
  Platform::Handle<PlayAudio> _singleSummonAudio;
  Platform::Handle<PlayAudio> _multiSummonAudio;
  int32_t _dontSkipAnimationForHeroWithStars = 5;
  int32_t _showSingleSummonScreenForHeroWithMinStars = 5;

  // Set at run time, not by layouts.
  std::vector<HeroPointer> _rewardedHeroes;
  std::vector<HeroPointer> _heroesForSingleSummonWithEnoughStars;  // revealed from last to first
  bool _showSingleSummonHeroesInMultipleMode = false;
  HeroPointer _rewardedHeroOfTheMonth;
  std::optional<SummonPreviewScreenSetupConfig> _configToGoToAfterClaim;
  std::optional<NextSummonButton::Config> _nextSummonButtonData;
  Base::Callback<void()> _onCloseAction;
  OnClickAction _currentOnClickAction = OnClickAction::SkipAnimation;
};

void SummonAnimationScreen::AddNewRewards(const SummonAnimationScreenSetupConfig& config) {
  _rewardedHeroes = config.RewardedHeroes;
  std::erase(_rewardedHeroes, nullptr);
  for (const HeroPointer& hero : _rewardedHeroes)
    PreloadFile(hero->Template()->Data().AvatarFile());
  _rewardedHeroOfTheMonth = config.RewardedHeroOfTheMonth;
  _configToGoToAfterClaim = config.SummonPreviewScreenConfig;
  _nextSummonButtonData = config.NextSummonButton;
  _onCloseAction = config.OnClose;
  SetShowSelectedHeroesOnSingleScreen();
  if (_rewardedHeroes.empty()) return HandleHeroesClaimed();
  StartAnimation(false);
  if (!IsSingleSummon() || !_rewardedHeroes.front()->Template()->Data().IsTrainer()) return;
  SkipCardAnimation();
  ShowClaimSingleHeroScreen(_rewardedHeroes.front());
}

void SummonAnimationScreen::SetShowSelectedHeroesOnSingleScreen() {
  _heroesForSingleSummonWithEnoughStars.clear();
  for (const HeroPointer& hero : _rewardedHeroes) {
    if (hero->Stars() >= _showSingleSummonScreenForHeroWithMinStars &&
        !hero->Template()->Data().IsTrainer()) {
      _heroesForSingleSummonWithEnoughStars.push_back(hero);
    }
  }
  _showSingleSummonHeroesInMultipleMode =
      _rewardedHeroes.size() > 1 && !_heroesForSingleSummonWithEnoughStars.empty();
}

void SummonAnimationScreen::StartAnimation(bool isHeroOfTheMonth) {
  _claimSingleHeroScreen->Object().SetActive(false);
  _claimMultipleHeroesScreen->Object().SetActive(false);
  if (_hiddenCard) _hiddenCard->SetActive(true);
  _cardReadyToBeClaimedAmbientSwitch->SetState(false);
  _isBonusDrawSwitch->SetState(isHeroOfTheMonth);
  const bool isSingle = ShowSingleSummon();
  _heroStarsBroadcast->SetState(isSingle ? RevealedHero()->Stars() : 0);
  if (isSingle) {
    const auto& hero = RevealedHero()->Template()->Data();
    _heroColorBroadcast->SetState(hero.Color());
    _figure->Load(hero.BodyFile(), {});
    for (const uint64_t voice : RevealedHero()->Template()->GetAllSoundFiles())
      PreloadFile(voice);  // the figure only appears when its voices are loaded
  }
  _currentOnClickAction = OnClickAction::SkipAnimation;
  _animator->Rebind();
  _animator->SetBool("IsSingleSummon", isSingle);
  const auto& sound = isSingle ? _singleSummonAudio : _multiSummonAudio;
  if (sound) sound->Play();
}

void SummonAnimationScreen::SkipCardAnimation() {
  if (_singleSummonAudio) _singleSummonAudio->Stop();
  if (_multiSummonAudio) _multiSummonAudio->Stop();
  _currentOnClickAction = OnClickAction::Nothing;  // until the card waits for a tap
  _animator->SetTrigger("GoToWait");
}

void SummonAnimationScreen::OnClick() {
  if (_currentOnClickAction == OnClickAction::ClaimHeroes) return ClickCardToClaimHeroes();
  // The animation of the best heroes can't be skipped.
  const bool canSkip = _currentOnClickAction == OnClickAction::SkipAnimation && IsSingleSummon() &&
                       _rewardedHeroes.front()->Stars() < _dontSkipAnimationForHeroWithStars;
  if (canSkip) SkipCardAnimation();
}

void SummonAnimationScreen::OnAnimatorWentToWaitState() {
  // A trainer hero is shown at once, without a tap on the card.
  if (_claimSingleHeroScreen->Object().IsActive()) return;
  _cardReadyToBeClaimedAmbientSwitch->SetState(true);
  _currentOnClickAction = OnClickAction::ClaimHeroes;
  _tapToClaimText->FadeIn();
}

void SummonAnimationScreen::ClickCardToClaimHeroes() {
  _currentOnClickAction = OnClickAction::Nothing;
  _tapToClaimText->FadeOut();
  _cardReadyToBeClaimedAmbientSwitch->SetState(false);
  _animator->SetTrigger("GoToClaim");
}

// Plays the sound of the stars, which show how good the hero is before his face is visible.
void SummonAnimationScreen::OnStarsShown() const {
  PlaySound(RevealedHero()->Stars() >= 5 ? Sounds::Rare : Sounds::Star);
}

void SummonAnimationScreen::ClaimHeroes() {
  if (ShowSingleSummon()) return ShowClaimSingleHeroScreen(RevealedHero());
  ShowClaimMultipleHeroesScreen(false);
}

// The button only appears with the last heroes. Otherwise the player would miss the others.
std::optional<NextSummonButton::Config> SummonAnimationScreen::NextSummon(bool isLast) const {
  auto next = _nextSummonButtonData;
  if (next) next->Visible = isLast;
  return next;
}

void SummonAnimationScreen::ShowClaimSingleHeroScreen(const HeroPointer& hero) {
  if (_rewardedHeroOfTheMonth && !_showSingleSummonHeroesInMultipleMode) {
    _nextSummonButtonData.reset();
  }
  ClaimSingleSummonedHeroScreen::Config config;
  config.ClaimButtonState = true;
  config.PlayHeroVoiceOver = true;
  config.OnHeroClaimed = config.OnBack = [this] { OnClaimSingleHero(); };
  config.NextSummon = NextSummon(!_showSingleSummonHeroesInMultipleMode);
  if (_hiddenCard) _hiddenCard->SetActive(false);
  _claimSingleHeroScreen->Object().SetActive(true);
  _claimSingleHeroScreen->Setup(hero, std::move(config));
}

void SummonAnimationScreen::ShowClaimMultipleHeroesScreen(bool skipInAnimation) {
  ClaimMultipleSummonedHeroesScreen::Config config;
  config.SkipFlipAnimations = skipInAnimation;
  config.OnClaimed = [this] { HandleHeroesClaimed(); };
  config.OnHeroSelected = [this](const HeroPointer& hero) { ShowPreviewSingleHeroScreen(hero); };
  config.NextSummon = NextSummon(!_rewardedHeroOfTheMonth);
  _heroStarsBroadcast->SetState(0);
  _claimMultipleHeroesScreen->Object().SetActive(true);
  _claimMultipleHeroesScreen->Setup(_rewardedHeroes, std::move(config));
}

void SummonAnimationScreen::ShowPreviewSingleHeroScreen(const HeroPointer& hero) const {
  PreviewHeroInstanceConfig preview;
  preview.Hero = hero;
  preview.PlayHeroVoiceOver = true;
  Open(std::move(preview));
}

void SummonAnimationScreen::OnClaimSingleHero() {
  _claimSingleHeroScreen->Object().SetActive(false);
  HandleHeroesClaimed();
}

void SummonAnimationScreen::HandleHeroesClaimed() {
  if (_showSingleSummonHeroesInMultipleMode) {
    _heroesForSingleSummonWithEnoughStars.pop_back();
    if (!_heroesForSingleSummonWithEnoughStars.empty()) return StartAnimation(false);
    _showSingleSummonHeroesInMultipleMode = false;
    return ShowClaimMultipleHeroesScreen(true);
  }
  if (_rewardedHeroOfTheMonth) {
    _rewardedHeroes = {std::exchange(_rewardedHeroOfTheMonth, nullptr)};
    return StartAnimation(true);
  }
  Leave();
}

void SummonAnimationScreen::Leave() {
  const auto onLeft = [onClose = _onCloseAction](const PanelInstance*) {
    if (onClose) onClose();
    SetQuestBannersActive(true);
  };
  const bool isSummonGone = _configToGoToAfterClaim && _configToGoToAfterClaim->Data &&
                            !Services().CurrentPlayer()->SummonsCollection().CheckIsSlotDataValid(
                                *_configToGoToAfterClaim->Data);
  if (!isSummonGone) return PanelOf::Close(onLeft);
  Open(MainScreenTabToOpenSetupConfig{MainScreenType::Summon}, {.OnLoaded = onLeft});
}

void SummonAnimationScreen::Describe(Platform::Fields& fields) {
  PanelOf::Describe(fields);
  fields(FIELDS(_claimSingleHeroScreen, _claimMultipleHeroesScreen, _heroStarsBroadcast,
                _isBonusDrawSwitch, _cardReadyToBeClaimedAmbientSwitch, _tapToClaimText,
                _dontSkipAnimationForHeroWithStars, _showSingleSummonScreenForHeroWithMinStars,
                _heroColorBroadcast, _animator));
  fields.SameObject(FIELDS(_figure));
  fields.Optional(FIELDS(_hiddenCard, _singleSummonAudio, _multiSummonAudio));
  fields.Press("OnClick", &SummonAnimationScreen::OnClick);
  fields.Call("NotifyOnAnimatorWentToWaitState", &SummonAnimationScreen::OnAnimatorWentToWaitState);
  fields.Call("OnStarsShown", &SummonAnimationScreen::OnStarsShown);
  fields.Call("ShowClaimHeroesScreen", &SummonAnimationScreen::ClaimHeroes);
  fields.Cue({.On = Platform::AnimationCue::Cause::Enabling,
              .Events = {"NotifyOnAnimatorWentToWaitState"}});
  fields.Cue({.Trigger = "GoToWait", .Events = {"NotifyOnAnimatorWentToWaitState"}});
  fields.Cue({.Trigger = "GoToClaim", .Events = {"ShowClaimHeroesScreen"}});
}

const Platform::Registered<SummonAnimationScreen> registered;
const Scripting::HostType<SummonAnimationScreen> scripted =
    Scripting::HostType<SummonAnimationScreen>("Brannick.Vantic",
                                               "Brannick.Vantic.UI.General.SummonAnimationScreen")
        .Property("ClaimSingleHeroScreen", &SummonAnimationScreen::ClaimSingleHeroScreen);
const Scripting::HostType<ClaimSingleSummonedHeroScreen> scriptedClaim =
    Scripting::HostType<ClaimSingleSummonedHeroScreen>(
        "Brannick.Vantic", "Brannick.Vantic.UI.General.ClaimSingleSummonedHeroScreen")
        .Property(
            "TutorialActionOnClaim",
            [](ClaimSingleSummonedHeroScreen& screen) {
              return bool{screen.TutorialActionOnClaim};
            },
            [](ClaimSingleSummonedHeroScreen& screen, Base::Callback<void()> action) {
              screen.TutorialActionOnClaim = std::move(action);
            });

}  // namespace

void Reveal(SummonAnimationScreenSetupConfig heroes, Base::Callback<void()> onOpened) {
  auto* const panels = SceneObject::Services().PanelsManager();
  if (!panels) return;
  const auto shown = panels->GetVisiblePanelByType(PanelType::SummonAnimation);
  auto* const screen = shown && shown->PanelBehaviour()
                           ? shown->PanelBehaviour()->Object().Get<SummonAnimationScreen>()
                           : nullptr;
  if (screen) return screen->AddNewRewards(heroes);
  panels->Open(std::move(heroes), {.OnLoaded = [onOpened = std::move(onOpened)](const auto*) {
                 if (onOpened) onOpened();
               }});
}

}  // namespace Brannick::Ui
