#pragma once

#include <map>
#include <memory>
#include <vector>

#include "platform/scene/handle.h"
#include "screens/heroes/heroes_screen_tab.h"
#include "ui/toolkit/lists/filter_extension.h"
#include "ui/toolkit/lists/selection.h"

namespace Ostrel::Vantic {
class OstrelImage;
}
namespace Platform {
class Label;
}
namespace Brannick::Model {
class HeroTemplate;
}

namespace Brannick::Ui {

class CollectBadge;
class CollectionTabFilterTooltip;
class CollectionTabGrids;
class CollectionTabSingleTierGrid;
class GreyOutOnEnableBehaviour;
class HeroInstanceCardBehaviour;
class HeroStars;
class MultiSwitch;
class ScrollRectEx;

using HeroTemplatePointer = std::shared_ptr<Model::HeroTemplate>;

// A hero of the collection, who is grey until the player has had him.
class CollectionTabGridCollectionSlot : public SelectableGridCollectionSlot<Model::HeroTemplate> {
 public:
  void ExecuteItemSelectedAction() override;
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetupItem(const ConfigPointer& config, const ItemPointer& item) override;

 private:
  Platform::Handle<HeroInstanceCardBehaviour> _gridItem;
  Platform::Handle<Platform::Label> _name;
  Platform::Handle<GreyOutOnEnableBehaviour> _greyOutController;
  Platform::Handle<CollectBadge> _badge;
  Platform::Handle<MultiSwitch> _frameColor;
  Platform::Handle<Ostrel::Vantic::OstrelImage> _classImage;
};
using CollectionTabGridCollection = ShortCollectionOf<CollectionTabGridCollectionSlot>;

// Filters the collection by the player's choice in the tooltip.
class CollectionTabFilterGridCollectionExtension
    : public FilterGridCollectionExtension<Model::HeroTemplate> {
 public:
  // Must be called before the list's first setup.
  void SetTooltip(CollectionTabFilterTooltip& tooltip);

 protected:
  IFilterEventEmitter<Model::HeroTemplate>* FilterEventEmitter() override;
  IFilteringStrategyProvider<Model::HeroTemplate>* InitialFilteringStrategyProvider() override;

 private:
  Platform::Handle<CollectionTabFilterTooltip> _collectionTabFilterTooltip;
};

// The heroes with the same maximum number of stars.
class CollectionTabSingleTierGrid : public SceneObject {
 public:
  using Heroes = std::vector<HeroTemplatePointer>;

  void Setup(CollectionTabGrids& owner, int stars);
  void Refresh();
  void Describe(Platform::Fields& fields) override;

 private:
  void OnFiltered(const Heroes& heroes);

  Platform::Handle<HeroStars> _heroStars;
  Platform::Handle<CollectionTabGridCollection> _collection;
  Platform::Handle<MultiSwitch> _noHeroesSwitch;

  // Set at run time, not by layouts.
  int _stars = 0;
  Platform::Handle<CollectionTabGrids> _gridsParent;
};

// All heroes of the collection, those with the most stars on top.
class CollectionTabGrids : public SceneObject {
 public:
  using Heroes = std::vector<HeroTemplatePointer>;

  void Setup(const Heroes& heroes);
  void Refresh();
  const Heroes& GetHeroesOfTier(int stars) const;
  static bool IsOwned(const Model::HeroTemplate& hero);
  void ShowPopup(const HeroTemplatePointer& hero) const;
  CollectionTabFilterTooltip& FilterTooltip() const;
  void OnLateUpdate() override;
  void Describe(Platform::Fields& fields) override;

 private:
  void OnLanguageChanged(const Ostrel::Core::EventArgs&);

  Platform::Handle<Platform::RectTransform> _gridsParent;
  Platform::Handle<CollectionTabSingleTierGrid> _tier;  // copied for each tier
  Platform::Handle<CollectionTabFilterTooltip> _filterTooltip;

  // Set at run time, not by layouts.
  std::map<int, Heroes, std::greater<>> _allHeroes;
  std::vector<Platform::Handle<CollectionTabSingleTierGrid>> _grids;
  bool _isStale = false;
};

// Shows that there are heroes in the collection that the player hasn't looked at yet. It belongs to
// the tab's button, because the tab isn't active until it is opened for the first time.
class CollectionTabBadge : public SceneObject {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  Platform::Handle<CollectBadge> _badge;
};

class CollectionTab : public HeroesScreenTab {
 public:
  CollectionTabGrids& Grids() const { return *_grid; }
  void Open() override;
  void OnSortButtonPressed() override;
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  void Setup();

  Platform::Handle<CollectionTabGrids> _grid;
  Platform::Handle<ScrollRectEx> _scrollRect;
};

}  // namespace Brannick::Ui
