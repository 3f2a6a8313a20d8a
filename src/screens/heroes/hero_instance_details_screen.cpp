#include "screens/heroes/hero_instance_details_screen.h"

#include <algorithm>

#include "app/contract/audio.h"
#include "app/contract/panel_instance.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/root/local_data_manager.h"
#include "model/heroes/hero_instance.h"
#include "model/heroes/hero_sounds.h"
#include "model/heroes/hero_template.h"
#include "model/heroes/heroes_inventory.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "ui/cards/heroes/hero_card.h"
#include "ui/cards/upwards.h"
#include "ui/toolkit/badges/badge_actions.h"
#include "ui/toolkit/badges/collect_badge.h"
#include "ui/toolkit/heroes/hero_sounds_behaviours.h"
#include "ui/toolkit/scrolling/scroll_rect_ex.h"
#include "ui/toolkit/scrolling/scroll_rect_snap.h"
#include "ui/toolkit/switches/multi_switches.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<HeroInstanceGridItem, HeroInstanceDetailsScreen,
                           CollectionTabDetailsGridItem, ShowCollectionTabHeroesDetailsPopup,
                           ShowHeroTemplatePopup>
    registered;
const Platform::Registered<HeroInstanceGridCollection> heroes("HeroInstanceGridCollection");
const Platform::Registered<CollectionTabDetailsGridCollection> templates(
    "CollectionTabDetailsGridCollection");

constexpr float kNeighbours = 40;  // visible width of the neighbouring cards, in canvas units

void StopLastVoice() {
  const auto& services = SceneObject::Services();
  const uint64_t last = std::exchange(services.LocalData()->LastHeroCardSoundPlayed, 0);
  if (last != 0) services.AudioManager()->StopSound(last);
}

}  // namespace

void HeroInstanceGridItem::SetupItem(const ConfigPointer&, const ItemPointer& item) {
  if (_heroSlot && _heroSlot->SpawnedHeroInstanceCard == _heroCard) {
    _heroSlot->SpawnedHeroInstanceCard = nullptr;
  }
  if (auto* const sounds = _heroCard->HeroAdditionalSounds()) sounds->SetEnabled(item->IsHeard);
  _heroCard->Setup(item->HeroInstance, HeroLockedStateVisibility::EnabledAlways);
  const bool isOwned = item->HeroInstance->InstanceId().has_value();
  _heroCard->ShowButtons(isOwned, isOwned);
  item->SpawnedHeroInstanceCard = _heroCard;
  _heroSlot = item;
}

void HeroInstanceGridItem::Describe(Platform::Fields& fields) {
  BasicGridCollectionSlot::Describe(fields);
  fields(FIELDS(_heroCard));
}

void HeroInstanceDetailsScreen::Setup(HeroInstanceDetailsConfig& config) {
  StopLastVoice();
  _selectedHero = config.SelectedHero;
  _selectedHeroIndex = 0;
  _selectedSlot = nullptr;
  _spoken = nullptr;
  if (!_scrollRectSnap) {
    _scrollRectSnap = &_heroes->Grid()->ShowPages(kNeighbours);
    _scrollRectSnap->TargetIndexChangedEvent.Add(
        {this, &HeroInstanceDetailsScreen::OnTargetIndexChanged});
  }
  Services().DataRoot()->HeroesInventory().DataUpdatedEvent.SubscribeOnceAsWeak(
      {this, [this](const Ostrel::Core::EventArgs&) { _isStale = true; }}, true);
  Refresh();
}

// Updates only once per frame, because one answer of the server changes many heroes.
void HeroInstanceDetailsScreen::OnLateUpdate() {
  if (std::exchange(_isStale, false)) Refresh();
  PlayHeroCardVoice();
  if (!_heroesInstances.empty()) return;
  // Closes the screen if no hero is left, but not while a popup is above it.
  const auto top = Services().PanelsManager()->GetTopMostPanel();
  if (top && top->PanelBehaviour() == this) Close();
}

void HeroInstanceDetailsScreen::Refresh() {
  const HeroInstanceDetailsConfig& config = OpenedWith();
  const auto& owned = Services().DataRoot()->HeroesInventory().Data();
  std::vector<HeroPointer> heroes;
  if (config.UsePlayerHeroes) {
    for (const auto& [id, hero] : owned)
      heroes.push_back(hero);
  } else {
    heroes = config.Heroes;
    std::erase_if(heroes, [&](const HeroPointer& hero) {  // the player no longer has him
      return hero->InstanceId() && !owned.Find(*hero->InstanceId());
    });
  }
  if (config.FilteringStrategy) config.FilteringStrategy->Filter(heroes);
  const bool isHeard = _selectedSlot && _selectedSlot->IsHeard;
  _heroesInstances.clear();
  for (const HeroPointer& hero : heroes) {
    _heroesInstances.push_back(std::make_shared<HeroInstanceDetailsSlot>());
    _heroesInstances.back()->HeroInstance = hero;
    _heroesInstances.back()->IsHeard = isHeard && hero == _selectedHero;
  }
  _heroes->Setup(_heroesInstances);
  if (_heroesInstances.empty()) return;
  // If the selected hero is gone, his neighbour is shown.
  const int index = IndexOfSelected();
  const int nearest =
      std::clamp(_selectedHeroIndex, 0, static_cast<int>(_heroesInstances.size()) - 1);
  const int shown = index < 0 ? nearest : index;
  _heroes->Grid()->Snap(shown, true);
  Select(shown);
}

int HeroInstanceDetailsScreen::IndexOfSelected() const {
  const auto page = std::ranges::find(_heroesInstances, _selectedHero,
                                      [](const Slot& slot) { return slot->HeroInstance; });
  return page == _heroesInstances.end() ? -1 : static_cast<int>(page - _heroesInstances.begin());
}

HeroPointer HeroInstanceDetailsScreen::GetHeroInstanceAtIndex(int index) const {
  const bool isThere = index >= 0 && std::cmp_less(index, _heroesInstances.size());
  return isThere ? _heroesInstances[static_cast<size_t>(index)]->HeroInstance : nullptr;
}

void HeroInstanceDetailsScreen::OnTargetIndexChanged(int index) {
  Select(index);
}

// Stores the hero in the configuration, so that the player finds him again when he returns.
void HeroInstanceDetailsScreen::Select(int index) {
  const HeroPointer hero = GetHeroInstanceAtIndex(index);
  if (!hero) return;
  if (hero != _spoken) StopHeroCardVoice();
  _selectedSlot = _heroesInstances[static_cast<size_t>(index)];
  _selectedHero = hero;
  _selectedHeroIndex = index;
  OpenedWith().SelectedHero = hero;
  _lvlUpPromoteSwitch->SetState(hero->IsMaxLevel() || !OpenedWith().ShowLevelUpButton);
  if (_canAscendSwitch) _canAscendSwitch->SetState(hero->IsPossibleAscendCandidate(false));
  _ascendBadge->Setup(
      CollectBadge::Config{.Events = Services().BadgeActions()->HeroesEvents(),
                           .ExclamationDelegate = [hero] { return hero->CanBeAscended(); }});
  SelectedHeroChangedEventArgs args;
  args.SelectedHero = hero;
  SelectedHeroChangedEvent.Invoke(args);
}

// Plays the voice of each selected hero once, as soon as his page has a card.
void HeroInstanceDetailsScreen::PlayHeroCardVoice() {
  if (!_selectedSlot || _spoken == _selectedHero) return;
  auto* const card = _selectedSlot->SpawnedHeroInstanceCard.Get();
  if (!card) return;
  _spoken = _selectedHero;
  _selectedSlot->IsHeard = true;
  const Model::HeroSounds* const sounds = card->Sounds();
  if (sounds) sounds->PlayHeroCardVoiceOver(*Services().AudioManager());
  Services().LocalData()->LastHeroCardSoundPlayed = sounds ? sounds->HeroCardSoundFile() : 0;
  if (auto* const additional = card->HeroAdditionalSounds()) additional->SetEnabled(true);
}

void HeroInstanceDetailsScreen::StopHeroCardVoice() {
  if (!_selectedSlot) return;
  _selectedSlot->IsHeard = false;
  auto* const card = _selectedSlot->SpawnedHeroInstanceCard.Get();
  if (!card) return;
  if (const auto* const sounds = card->Sounds())
    sounds->StopHeroCardVoiceOver(*Services().AudioManager());
  if (auto* const additional = card->HeroAdditionalSounds()) additional->SetEnabled(false);
}

bool HeroInstanceDetailsScreen::IsHeroesScrollIdle() const {
  return !(_scrollRectSnap && _scrollRectSnap->IsLerping()) &&
         !_heroes->Grid()->Scroll().IsBeingDragged();
}

void HeroInstanceDetailsScreen::SetHeroesScrollingEnabled(bool isEnabled) const {
  _heroes->Grid()->Scroll().SetEnabled(isEnabled);
}

void HeroInstanceDetailsScreen::OnClickAscend() {
  if (_selectedHero) Open(AscendScreenPanelSetupConfig{.MainHero = _selectedHero});
}

void HeroInstanceDetailsScreen::OnClickLevelUp() {
  OpenHeroesInUpgradeMode();
}

void HeroInstanceDetailsScreen::Close() {
  StopHeroCardVoice();
  PanelBehaviour::Close();
}

void HeroInstanceDetailsScreen::OnPanelHide() {
  StopHeroCardVoice();
  PanelBehaviour::OnPanelHide();
}

void HeroInstanceDetailsScreen::Describe(Platform::Fields& fields) {
  PanelBehaviour::Describe(fields);
  fields(FIELDS(_heroes, _lvlUpPromoteSwitch, _ascendBadge));
  fields.Optional(FIELDS(_canAscendSwitch));
  fields.Press("OnClickAscend", &HeroInstanceDetailsScreen::OnClickAscend);
  fields.Press("OnClickLevelUp", &HeroInstanceDetailsScreen::OnClickLevelUp);
}

void CollectionTabDetailsGridItem::SetupItem(const ConfigPointer&, const ItemPointer& hero) {
  _heroCard->Setup(hero, LevelDisplayModeForHeroTemplate::Max,
                   StarsDisplayModeForHeroTemplate::MaxStars);
  _heroCard->ShowButtons(false, false);
}

void CollectionTabDetailsGridItem::Describe(Platform::Fields& fields) {
  BasicGridCollectionSlot::Describe(fields);
  fields(FIELDS(_heroCard));
}

void ShowCollectionTabHeroesDetailsPopup::Setup(ShowCollectionTabHeroesDetailsPopupConfig& config) {
  StopLastVoice();
  ScrollRectSnap& pages = _heroes->Grid()->ShowPages(kNeighbours);
  const decltype(pages.TargetIndexChangedEvent)::Handler changed(
      this, &ShowCollectionTabHeroesDetailsPopup::OnTargetIndexChanged);
  pages.TargetIndexChangedEvent.Remove(changed);
  _heroes->Setup(config.Heroes);
  const auto selected = std::ranges::find(config.Heroes, config.SelectedHero);
  if (selected != config.Heroes.end()) {
    _heroes->Grid()->Snap(static_cast<int>(selected - config.Heroes.begin()), true);
  }
  pages.TargetIndexChangedEvent.Add(changed);
}

HeroTemplatePointer ShowCollectionTabHeroesDetailsPopup::GetHeroTemplateAtIndex(int index) const {
  return _heroes->GetItemAtIndex(index);
}

// Stores the hero in the configuration, so that the player finds him again when he returns.
void ShowCollectionTabHeroesDetailsPopup::OnTargetIndexChanged(int index) {
  if (const auto hero = GetHeroTemplateAtIndex(index)) OpenedWith().SelectedHero = hero;
}

void ShowCollectionTabHeroesDetailsPopup::Describe(Platform::Fields& fields) {
  PanelBehaviour::Describe(fields);
  fields(FIELDS(_heroes));
}

void ShowHeroTemplatePopup::Setup(ShowHeroTemplatePopupConfig& config) {
  _heroCard->Setup(config.HeroTemplate, config.LevelDisplayMode, config.StarsDisplayMode);
  _heroCard->ShowButtons(false, false);
  if (config.PlayVo && _heroCard->Sounds()) {
    _heroCard->Sounds()->PlayHeroCardVoiceOver(*Services().AudioManager());
  }
}

void ShowHeroTemplatePopup::Close() {
  if (_heroCard->Sounds()) _heroCard->Sounds()->StopHeroCardVoiceOver(*Services().AudioManager());
  PanelBehaviour::Close();
}

void ShowHeroTemplatePopup::Describe(Platform::Fields& fields) {
  PanelBehaviour::Describe(fields);
  fields(FIELDS(_heroCard));
}

}  // namespace Brannick::Ui
