#pragma once

#include <memory>
#include <vector>

#include "app/contract/panel_behaviour.h"
#include "framework/core/events/weak_event.h"
#include "platform/scene/handle.h"
#include "ui/cards/screens.h"
#include "ui/toolkit/lists/grid_collection.h"

namespace Brannick::Ui {

class CollectBadge;
class LargeHeroCard;
class MultiSwitch;
class ScrollRectSnap;

// One page. The cards that show pages are used again for others.
struct HeroInstanceDetailsSlot {
  HeroPointer HeroInstance;
  Platform::Handle<LargeHeroCard> SpawnedHeroInstanceCard;
  bool IsHeard = false;
};

class HeroInstanceGridItem : public BasicGridCollectionSlot<HeroInstanceDetailsSlot> {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetupItem(const ConfigPointer& config, const ItemPointer& item) override;

 private:
  Platform::Handle<LargeHeroCard> _heroCard;

  // At run time.
  ItemPointer _heroSlot;
};
using HeroInstanceGridCollection = CollectionOf<HeroInstanceGridItem>;

struct SelectedHeroChangedEventArgs : Ostrel::Core::EventArgs {
  HeroPointer SelectedHero;
};

// A hero in full, and the others of a list to the left and the right of him.
class HeroInstanceDetailsScreen : public PanelOf<HeroInstanceDetailsConfig> {
 public:
  using Slot = std::shared_ptr<HeroInstanceDetailsSlot>;

  void Refresh();
  // Null outside of the list.
  HeroPointer GetHeroInstanceAtIndex(int index) const;
  bool IsHeroesScrollIdle() const;
  void SetHeroesScrollingEnabled(bool isEnabled) const;
  void OnClickAscend();
  void OnClickLevelUp();
  void Close() override;
  void OnPanelHide() override;
  void OnLateUpdate() override;
  void Describe(Platform::Fields& fields) override;

  Ostrel::Core::BevitorWeakEvent<SelectedHeroChangedEventArgs> SelectedHeroChangedEvent;

 protected:
  void Setup(HeroInstanceDetailsConfig& config) override;

 private:
  int IndexOfSelected() const;
  void OnTargetIndexChanged(int index);
  void Select(int index);
  void PlayHeroCardVoice();
  void StopHeroCardVoice();

  Platform::Handle<HeroInstanceGridCollection> _heroes;
  Platform::Handle<MultiSwitch> _lvlUpPromoteSwitch;
  Platform::Handle<MultiSwitch> _canAscendSwitch;
  Platform::Handle<CollectBadge> _ascendBadge;

  // At run time.
  Platform::Handle<ScrollRectSnap> _scrollRectSnap;
  std::vector<Slot> _heroesInstances;
  HeroPointer _selectedHero;
  Slot _selectedSlot;
  int _selectedHeroIndex = 0;
  HeroPointer _spoken;  // whom the player has heard last
  bool _isStale = false;
};

// Kinds of heroes, page by page.
class CollectionTabDetailsGridItem : public BasicGridCollectionSlot<Model::HeroTemplate> {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetupItem(const ConfigPointer& config, const ItemPointer& item) override;

 private:
  Platform::Handle<LargeHeroCard> _heroCard;
};
using CollectionTabDetailsGridCollection = CollectionOf<CollectionTabDetailsGridItem>;

class ShowCollectionTabHeroesDetailsPopup
    : public PanelOf<ShowCollectionTabHeroesDetailsPopupConfig> {
 public:
  HeroTemplatePointer GetHeroTemplateAtIndex(int index) const;
  void Describe(Platform::Fields& fields) override;

 protected:
  void Setup(ShowCollectionTabHeroesDetailsPopupConfig& config) override;

 private:
  void OnTargetIndexChanged(int index);

  Platform::Handle<CollectionTabDetailsGridCollection> _heroes;
};

// One kind of hero, with his voice if that is wanted.
class ShowHeroTemplatePopup : public PanelOf<ShowHeroTemplatePopupConfig> {
 public:
  ShowHeroTemplatePopup() : PanelOf({.IsFullScreen = false}) {}
  void Close() override;
  void Describe(Platform::Fields& fields) override;

 protected:
  void Setup(ShowHeroTemplatePopupConfig& config) override;

 private:
  Platform::Handle<LargeHeroCard> _heroCard;
};

}  // namespace Brannick::Ui
