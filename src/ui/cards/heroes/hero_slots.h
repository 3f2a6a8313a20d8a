#pragma once

#include <memory>
#include <optional>

#include "base/callback.h"
#include "platform/scene/handle.h"
#include "platform/scene/scene_event.h"
#include "ui/cards/heroes/hero_display_modes.h"
#include "ui/toolkit/lists/filter_extension.h"
#include "ui/toolkit/lists/grid_collection.h"
#include "ui/toolkit/lists/selection.h"
#include "ui/toolkit/lists/template_spawner.h"

namespace Ostrel::Vantic {
class OstrelImage;
}
namespace Brannick::Model {
class IHeroInstance;
}

namespace Brannick::Ui {

class GreyOutOnEnableBehaviour;
class HeroesTeamEditor;
class HeroInstanceCardBehaviour;
class HeroInstanceFilterTooltip;
class MultiSwitch;
class PlayAudio;

using HeroPointer = std::shared_ptr<Model::IHeroInstance>;

// The position of a hero among the heroes of one summon.
struct SummonHeroSlotData {
  int32_t Index = 0;
  bool SkipInAnimation = false;
};

// An entry in a list of heroes, with what its card needs to know about the list.
class HeroSlot {
 public:
  using BonusTest = Base::Callback<bool(const HeroPointer& hero, bool isSelected)>;

  HeroPointer HeroInstance;  // null for an empty slot
  // If set, the card marks heroes who are in the edited team.
  Platform::Handle<HeroesTeamEditor> TeamEditor;
  int32_t TeamNumber = 0;  // the team whose heroes count as in use; below 1 means any team
  std::optional<SummonHeroSlotData> SummonData;
  std::optional<uint64_t> EventId;  // a fight event that may exclude the hero
  // Returns whether the card is highlighted. Called when the hero is selected or deselected.
  BonusTest GetSameColorBonusVisibility;
  // Returns whether the hero can be selected now. His card is darkened if he can't, or if he is in
  // the team already. If this is null, cards are never darkened.
  Base::Callback<bool(const HeroPointer& hero)> CanBeChosen;

  bool IsEmpty() const { return HeroInstance == nullptr; }
};
using HeroSlotPointer = std::shared_ptr<HeroSlot>;

// Greys out and locks the card of a hero who may not fight in an event.
class HeroEventLock : public SceneObject {
 public:
  void Setup(const HeroPointer& hero, std::optional<uint64_t> eventId);
  void OnClick();
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<MultiSwitch> _switch;
  Platform::Handle<GreyOutOnEnableBehaviour> _greyOut;

  // Set at run time, not by layouts.
  bool _isAllowed = false;
};

// Shows a HeroSlot as a card.
class HeroSlotGridItem : public TemplateSpawnerConfigurableItem {
 public:
  enum class CardStarsAnimation : int32_t { StarsNormal, Stars4, Stars5, Stars3 };
  friend constexpr auto EnumNames(CardStarsAnimation) {
    using enum CardStarsAnimation;
    return std::to_array<Base::EnumEntry>(
        {{StarsNormal, "StarsNormal"}, {Stars4, "Stars4"}, {Stars5, "Stars5"}, {Stars3, "Stars3"}});
  }

  void OnItemSpawned(const OnSpawnedMessageParams& parameters) override;
  void Setup(const HeroSlot& slot);
  MultiSwitch* SlotHighlightedSwitch() const { return _slotHighlightedSwitch.Get(); }
  HeroInstanceCardBehaviour* Card() const;
  const std::optional<SummonHeroSlotData>& SummonData() const { return _summonData; }
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<MultiSwitch> _slotNotEmptySwitch;
  Platform::Handle<MultiSwitch> _slotHighlightedSwitch;
  Platform::Handle<MultiSwitch> _cardAnimatorState;
  Platform::Handle<MultiSwitch> _colorBroadcast;
  Platform::Handle<HeroInstanceCardBehaviour> _heroCard;
  HeroLockedStateVisibility _enableLockedState = HeroLockedStateVisibility::EnabledAlways;
  Platform::Handle<HeroEventLock> _heroEventLock;
  Platform::SceneEvent<> _onSlotSpawned;

  // Set at run time, not by layouts.
  std::optional<SummonHeroSlotData> _summonData;
};

class HeroSlotSelectableGridCollectionSlot : public SelectableGridCollectionSlot<HeroSlot> {
 public:
  void SetIsSelected(SelectedState state) override;
  void ExecuteItemSelectedAction() override;
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetupItem(const ConfigPointer& config, const ItemPointer& item) override;

 private:
  Platform::Handle<PlayAudio> _selectedSound;
  Platform::Handle<HeroSlotGridItem> _gridItem;
  Platform::Handle<MultiSwitch> _darkSwitch;
};
using HeroSlotGridCollectionSlot = HeroSlotSelectableGridCollectionSlot;

// A list of heroes:
//
//   _heroes->Setup({HeroSlots(heroes)});
using HeroSlotGridCollection = CollectionOf<HeroSlotSelectableGridCollectionSlot>;
using HeroSlotSelectableGridCollectionExtension = SelectableGridCollectionExtension<HeroSlot>;

// Sorts and filters a list of heroes by the player's selection in the tooltip.
class HeroSlotFilterGridCollectionExtension : public FilterGridCollectionExtension<HeroSlot>,
                                              private IFilteringStrategyProvider<HeroSlot> {
 public:
  // Must be called before the list's first setup, unless the layout sets the tooltip.
  void SetTooltip(HeroInstanceFilterTooltip& tooltip);
  void Describe(Platform::Fields& fields) override;

 protected:
  void InitializeInternal() override;
  IFilterEventEmitter<HeroSlot>* FilterEventEmitter() override { return _filterEventEmitter.get(); }
  IFilteringStrategyProvider<HeroSlot>* InitialFilteringStrategyProvider() override { return this; }

 private:
  StrategyPointer<HeroSlot> Strategy() override;

  Platform::Handle<HeroInstanceFilterTooltip> _heroInstanceFilterTooltip;

  // Set at run time, not by layouts.
  std::shared_ptr<IFilterEventEmitter<HeroSlot>> _filterEventEmitter;
};

// Returns a slot for each hero.
template <class Heroes>
std::vector<HeroSlotPointer> HeroSlots(const Heroes& heroes) {
  std::vector<HeroSlotPointer> slots;
  for (const auto& hero : heroes) {
    slots.push_back(std::make_shared<HeroSlot>());
    slots.back()->HeroInstance = hero;
  }
  return slots;
}

// A slot that only shows a hero's picture.
struct HeroCardDetailsSlot {
  uint64_t ResultHeroId = 0;  // the file id of the hero's picture, not a hero's id
};
class HeroCardSlotBehaviour : public SceneObject {
 public:
  void Setup(uint64_t fileId);
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Ostrel::Vantic::OstrelImage> _image;
};
class HeroCardGridSlotItem : public TemplateSpawnerConfigurableItem {
 public:
  void OnItemSpawned(const OnSpawnedMessageParams& parameters) override;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<HeroCardSlotBehaviour> _itemCard;
};
class HeroCardCollectionSlot : public BasicGridCollectionSlot<HeroCardDetailsSlot> {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetupItem(const ConfigPointer& config, const ItemPointer& item) override;

 private:
  Platform::Handle<HeroCardSlotBehaviour> _itemCard;
};
using HeroCardGridCollection = CollectionOf<HeroCardCollectionSlot>;

}  // namespace Brannick::Ui
