#include "screens/heroes/collection_tab.h"

#include <algorithm>

#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/tables/static/heroes.h"
#include "framework/core/engine/ostrel_image.h"
#include "model/heroes/hero_class_names.h"
#include "model/heroes/hero_template.h"
#include "model/heroes/heroes_inventory.h"
#include "model/player/current_player_services.h"
#include "model/player/seen_badges.h"
#include "model/texts/language_manager.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/label.h"
#include "platform/ui/rect_transform.h"
#include "ui/cards/heroes/filter_tooltips.h"
#include "ui/cards/heroes/hero_card.h"
#include "ui/cards/screens.h"
#include "ui/toolkit/assets/show_file.h"
#include "ui/toolkit/badges/badge_actions.h"
#include "ui/toolkit/badges/collect_badge.h"
#include "ui/toolkit/heroes/hero_cards.h"
#include "ui/toolkit/looks/grey_out_on_enable_behaviour.h"
#include "ui/toolkit/looks/plate.h"
#include "ui/toolkit/scrolling/scroll_rect_ex.h"
#include "ui/toolkit/switches/multi_switches.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<CollectionTabGridCollectionSlot,
                           CollectionTabFilterGridCollectionExtension, CollectionTabSingleTierGrid,
                           CollectionTabGrids, CollectionTabBadge, CollectionTab>
    registered;
const Platform::Registered<CollectionTabGridCollection> collection("CollectionTabGridCollection");

using Heroes = CollectionTabGrids::Heroes;

bool IsNew(uint16_t hero) {
  const auto& services = SceneObject::Services();
  return services.SeenBadges() &&
         std::ranges::count(services.SeenBadges()->NewHeroesInCollection(), hero) > 0;
}

void ShowBadge(const Platform::Handle<CollectBadge>& badge, Base::Callback<bool()> isShown) {
  if (!badge) return;
  badge->Setup(
      CollectBadge::Config{.Events = SceneObject::Services().BadgeActions()->CollectionTabEvents(),
                           .ExclamationDelegate = std::move(isShown)});
}

void SortByColor(Heroes& heroes) {
  using Sorting = SortingStrategy<Model::HeroTemplate>;
  const auto color = [](const HeroTemplatePointer& hero) {
    return std::optional(hero->Data().Color());
  };
  const auto name = [](const HeroTemplatePointer& hero) { return std::optional(hero->Name()); };
  Sorting(color, Sorting::Direction::Ascending,
          std::make_shared<Sorting>(name, Sorting::Direction::Ascending))
      .Filter(heroes);
}

}  // namespace

void CollectionTabGridCollectionSlot::SetupItem(const ConfigPointer&, const ItemPointer& hero) {
  const auto& services = Services();
  if (!hero) return;
  _gridItem->Setup(hero, LevelDisplayModeForHeroTemplate::Max,
                   StarsDisplayModeForHeroTemplate::MaxStars);
  _name->SetText(hero->Name());
  const auto heroClass = services.DataRoot()->HeroesClassesNamesCache().Find(hero->Data().Class());
  _classImage->Object().SetActive(heroClass != nullptr);
  if (heroClass) {
    _classImage->LoadAssetAsync(*services.AssetsLoader(), heroClass->Data().IconFile());
  }
  const bool isOwned = CollectionTabGrids::IsOwned(*hero);
  isOwned ? _greyOutController->RevertGreyscale() : _greyOutController->ApplyGreyscale();
  _name->SetAlpha(isOwned ? 1 : 0.6F);
  constexpr int kUnknown = 5;  // 0 to 4 are the colours of owned heroes
  _frameColor->SetState(isOwned ? static_cast<int>(hero->Data().Color()) : kUnknown);
  ShowBadge(_badge, [id = hero->Data().Id()] { return IsNew(id); });
}

void CollectionTabGridCollectionSlot::ExecuteItemSelectedAction() {
  const ItemPointer hero = Item();
  const auto* const tab = Object().GetInParents<CollectionTab>();
  if (!hero || !tab) return;
  Services().SeenBadges()->SetHeroAsSeen(hero->Data().Id());
  tab->Grids().ShowPopup(hero);
}

void CollectionTabGridCollectionSlot::Describe(Platform::Fields& fields) {
  SelectableGridCollectionSlot::Describe(fields);
  fields(FIELDS(_gridItem, _name, _greyOutController, _badge, _frameColor, _classImage));
}

void CollectionTabFilterGridCollectionExtension::SetTooltip(CollectionTabFilterTooltip& tooltip) {
  _collectionTabFilterTooltip = &tooltip;
}

IFilterEventEmitter<Model::HeroTemplate>*
CollectionTabFilterGridCollectionExtension::FilterEventEmitter() {
  return _collectionTabFilterTooltip.Get();
}

IFilteringStrategyProvider<Model::HeroTemplate>*
CollectionTabFilterGridCollectionExtension::InitialFilteringStrategyProvider() {
  return _collectionTabFilterTooltip.Get();
}

void CollectionTabSingleTierGrid::Setup(CollectionTabGrids& owner, int stars) {
  _gridsParent = &owner;
  _stars = stars;
  _heroStars->Setup(stars);
  _collection->Get<CollectionTabFilterGridCollectionExtension>().SetTooltip(owner.FilterTooltip());
  _collection->AfterApplyItemsFilterEvent.Add({this, &CollectionTabSingleTierGrid::OnFiltered});
  Refresh();
}

void CollectionTabSingleTierGrid::Refresh() {
  if (_gridsParent) _collection->Setup(_gridsParent->GetHeroesOfTier(_stars));
}

void CollectionTabSingleTierGrid::OnFiltered(const Heroes& heroes) {
  _noHeroesSwitch->SetState(heroes.empty());
}

void CollectionTabSingleTierGrid::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_heroStars, _collection, _noHeroesSwitch));
}

void CollectionTabBadge::CustomAwake() {
  SceneObject::CustomAwake();
  ShowBadge(_badge, [] { return Services().BadgeActions()->IsAnyHeroNewInCollection(); });
}

void CollectionTabBadge::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_badge));
}

void CollectionTabGrids::Setup(const Heroes& heroes) {
  Services().DataRoot()->HeroesInventory().DataUpdatedEvent.SubscribeOnceAsWeak(
      {this, [this](const Ostrel::Core::EventArgs&) { _isStale = true; }});
  Services().LanguageManager()->LanguageChangedEvent.SubscribeOnceAsWeak(
      {this, &CollectionTabGrids::OnLanguageChanged});
  _allHeroes.clear();
  for (const HeroTemplatePointer& hero : heroes)
    _allHeroes[hero->Data().StarsMax()].push_back(hero);
  for (auto& [stars, tier] : _allHeroes) {
    SortByColor(tier);
    auto& grid = Copy(*_tier, &_gridsParent->Object());
    grid.Object().SetActive(true);
    grid.Setup(*this, stars);
    _grids.emplace_back(&grid);
  }
}

// Heroes of the same colour are sorted by name, and names depend on the language.
void CollectionTabGrids::OnLanguageChanged(const Ostrel::Core::EventArgs&) {
  for (auto& [stars, tier] : _allHeroes)
    SortByColor(tier);
  _isStale = true;
}

CollectionTabFilterTooltip& CollectionTabGrids::FilterTooltip() const {
  return *_filterTooltip;
}

void CollectionTabGrids::OnLateUpdate() {
  if (std::exchange(_isStale, false)) Refresh();
}

void CollectionTabGrids::Refresh() {
  for (const auto& grid : _grids)
    if (grid) grid->Refresh();
}

const Heroes& CollectionTabGrids::GetHeroesOfTier(int stars) const {
  static const Heroes kNone;
  const auto tier = _allHeroes.find(stars);
  return tier == _allHeroes.end() ? kNone : tier->second;
}

bool CollectionTabGrids::IsOwned(const Model::HeroTemplate& hero) {
  return Services().CurrentPlayer()->CollectionManager().IsInCollection(hero.Data().Id());
}

// The popup gets all visible heroes in their order, so that the player can page through them.
void CollectionTabGrids::ShowPopup(const HeroTemplatePointer& hero) const {
  ShowCollectionTabHeroesDetailsPopupConfig config;
  config.SelectedHero = hero;
  for (const auto& [stars, tier] : _allHeroes) {
    Heroes shown = tier;
    _filterTooltip->Strategy()->Filter(shown);
    config.Heroes.insert(config.Heroes.end(), shown.begin(), shown.end());
  }
  Open(std::move(config));
}

void CollectionTabGrids::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_gridsParent, _filterTooltip));
  fields.Template(FIELDS(_tier));
}

void CollectionTab::CustomAwake() {
  HeroesScreenTab::CustomAwake();
  _grid->FilterTooltip().Object().SetActive(false);
  _grid->FilterTooltip().Initialize();
  Setup();
}

void CollectionTab::Setup() {
  Heroes heroes;
  for (const auto& [id, hero] : Services().DataRoot()->HeroesTemplates().Data())
    if (hero->Data().InCollection()) heroes.push_back(hero);
  _grid->Setup(heroes);
}

void CollectionTab::Open() {
  _scrollRect->SetNormalizedPosition(1, Platform::Axis::Vertical);
}

void CollectionTab::OnSortButtonPressed() {
  _grid->FilterTooltip().ToggleActive();
}

void CollectionTab::Describe(Platform::Fields& fields) {
  HeroesScreenTab::Describe(fields);
  fields(FIELDS(_grid, _scrollRect));
}

}  // namespace Brannick::Ui
