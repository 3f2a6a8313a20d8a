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

// A page with one hero. Its card may be reused for other pages.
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

  // Set at run time, not by layouts.
  ItemPointer _heroSlot;
};
using HeroInstanceGridCollection = CollectionOf<HeroInstanceGridItem>;

struct SelectedHeroChangedEventArgs : Ostrel::Core::EventArgs {
  HeroPointer SelectedHero;
};

// Shows a hero in detail, with the other heroes of a list to his left and right.
class HeroInstanceDetailsScreen : public PanelOf<HeroInstanceDetailsConfig> {
 public:
  using Slot = std::shared_ptr<HeroInstanceDetailsSlot>;

  void Refresh();
  // Null if the index is outside of the list.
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

  // Set at run time, not by layouts.
  Platform::Handle<ScrollRectSnap> _scrollRectSnap;
  std::vector<Slot> _heroesInstances;
  HeroPointer _selectedHero;
  Slot _selectedSlot;
  int _selectedHeroIndex = 0;
  HeroPointer _spoken;  // the hero whose voice was played last
  bool _isStale = false;
};

// A page with one kind of hero.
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

// Shows one kind of hero. The configuration says whether his voice is played.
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
