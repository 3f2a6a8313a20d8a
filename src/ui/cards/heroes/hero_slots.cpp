/*
 * Fills the cells of hero lists from HeroSlot entries, and picture cells from HeroCardDetailsSlot
 * entries. An entry reaches its cell in one of two ways: a template spawner calls OnItemSpawned
 * with the entry as its custom parameter, or a grid collection calls SetupItem. For heroes both
 * ways meet in HeroSlotGridItem::Setup, which passes the hero to the card and to the event lock.
 * Cells can be set up again with another entry, so switches and greying are also reset when they
 * don't apply. Selection and filtering work on slots, and HeroOf turns a slot into the hero that
 * the tooltip's filters understand.
 */
#include "ui/cards/heroes/hero_slots.h"

#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "framework/core/engine/ostrel_image.h"
#include "model/events/events.h"
#include "model/events/fight_events.h"
#include "model/heroes/hero_interface.h"
#include "model/heroes/hero_template.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/button.h"
#include "services/log/glog.h"
#include "ui/cards/heroes/filter_tooltips.h"
#include "ui/cards/heroes/hero_card.h"
#include "ui/cards/teams/heroes_team_editor.h"
#include "ui/toolkit/audio/play_audio.h"
#include "ui/toolkit/looks/grey_out_on_enable_behaviour.h"
#include "ui/toolkit/switches/multi_switches.h"
#include "ui/toolkit/tutorials/tutorial_tag.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<HeroEventLock, HeroSlotGridItem, HeroSlotSelectableGridCollectionSlot,
                           HeroSlotFilterGridCollectionExtension, HeroCardSlotBehaviour,
                           HeroCardGridSlotItem, HeroCardCollectionSlot>
    registered;
// The collection types here and below are aliases of template instances, so their names are passed
// as text.
const Platform::Registered<HeroSlotGridCollection> heroes("HeroSlotGridCollection");
const Platform::Registered<HeroSlotSelectableGridCollectionExtension> selection(
    "HeroSlotSelectableGridCollectionExtension");
const Platform::Registered<HeroCardGridCollection> pictures("HeroCardGridCollection");

// A null slot and an empty slot both give a null hero, so the filter adapters can't tell them
// apart.
HeroPointer HeroOf(const HeroSlotPointer& slot) {
  return slot ? slot->HeroInstance : nullptr;
}

}  // namespace

void HeroEventLock::Setup(const HeroPointer& hero, std::optional<uint64_t> eventId) {
  const auto event = eventId ? Services().DataRoot()->EventsCache().GetEvent(*eventId) : nullptr;
  const auto fight = Model::DataOf<Model::FightEventDataBase>(event);
  _isAllowed = fight && fight->IsBattleHeroAllowed(hero.get());
  // Without an event nothing is locked, although _isAllowed is then false. An event that yields no
  // fight data locks the hero.
  const bool isLocked = event && !_isAllowed;
  // The card may still be grey from the hero that it showed before, so the grey must also be
  // removed.
  isLocked ? _greyOut->ApplyGreyscale() : _greyOut->RevertGreyscale();
  _switch->SetState(isLocked);
}

void HeroEventLock::OnClick() {
  if (!_isAllowed) Toast("T_EVENT_HERO_NOT_ALLOWED");
}

void HeroEventLock::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.SameObject(FIELDS(_switch));
  fields(FIELDS(_greyOut));
  fields.Press("OnClick", &HeroEventLock::OnClick);
}

// _onSlotSpawned is raised on this path but not when a grid calls Setup directly.
void HeroSlotGridItem::OnItemSpawned(const OnSpawnedMessageParams& parameters) {
  if (const auto slot = parameters.CustomParameter.As<HeroSlot>()) {
    Setup(*slot);
    return _onSlotSpawned();
  }
  GLog::Warning("Cannot set hero grid item: hero slot is null", this);
  if (_slotNotEmptySwitch) _slotNotEmptySwitch->SetState(false);
}

void HeroSlotGridItem::Setup(const HeroSlot& slot) {
  if (_slotNotEmptySwitch) _slotNotEmptySwitch->SetState(!slot.IsEmpty());
  if (auto* const button = Object().Get<Platform::Button>()) {
    button->SetInteractable(!slot.IsEmpty());
  }
  // Copied before the early return, so that an empty slot also replaces the summon data of the
  // previous one.
  _summonData = slot.SummonData;
  if (slot.IsEmpty()) {
    // A call without an event removes the lock and the grey that the previous hero may have left.
    // The code after the return dereferences the hero, so an empty slot must not get there.
    if (_heroEventLock) _heroEventLock->Setup(nullptr, {});
    return;
  }
  const HeroPointer& hero = slot.HeroInstance;
  _heroCard->SetTeamNumber(slot.TeamNumber);
  _heroCard->SetTeamEditor(slot.TeamEditor.Get());
  _heroCard->Setup(hero, _enableLockedState, static_cast<bool>(slot.TeamEditor));
  if (_heroEventLock) _heroEventLock->Setup(hero, slot.EventId);
  // The tutorial tag is on this slot and not on the card, because the slot receives the taps.
  if (auto* const tag = Object().Get<TutorialTag>()) {
    // The id is that of the template, so two heroes of the same kind share a tag. Id 1207 gives
    // "_1207".
    tag->SetupTag("_" + std::to_string(hero->Template()->Data().Id()));
  }
  if (_cardAnimatorState) {
    using enum CardStarsAnimation;
    // The star count can't be cast to the enum: 4 stars map to Stars4, whose value is 1, and 3
    // stars to Stars3, whose value is 3. Other counts, such as 2 or 6, give StarsNormal.
    const uint8_t stars = hero->Stars();
    _cardAnimatorState->SetState(stars == 3   ? Stars3
                                 : stars == 4 ? Stars4
                                 : stars == 5 ? Stars5
                                              : StarsNormal);
  }
  if (_colorBroadcast) _colorBroadcast->SetState(hero->Template()->Data().Color());
}

HeroInstanceCardBehaviour* HeroSlotGridItem::Card() const {
  return _heroCard.Get();
}

void HeroSlotGridItem::Describe(Platform::Fields& fields) {
  TemplateSpawnerConfigurableItem::Describe(fields);
  fields(FIELDS(_heroCard, _slotNotEmptySwitch, _enableLockedState, _onSlotSpawned));
  // Code that uses these four checks them for null first, so a layout may leave them out.
  fields.Optional(
      FIELDS(_slotHighlightedSwitch, _cardAnimatorState, _colorBroadcast, _heroEventLock));
}

// The item is dereferenced unchecked, so it must not be null, though its hero may be.
void HeroSlotSelectableGridCollectionSlot::SetupItem(const ConfigPointer&,
                                                     const ItemPointer& item) {
  _gridItem->Setup(*item);
}

void HeroSlotSelectableGridCollectionSlot::SetIsSelected(SelectedState state) {
  SelectableGridCollectionSlot::SetIsSelected(state);
  const ItemPointer& slot = Item();
  if (_darkSwitch) {
    const bool isAsked = slot && !slot->IsEmpty() && slot->CanBeChosen;
    // A selected hero is dark if his TeamNumber is above 0: 2 darkens him, 0 doesn't. A hero who
    // isn't selected is dark if CanBeChosen returns false for him.
    const bool isChosen = state == SelectedState::Selected;
    // Also darkens heroes who are already in the team, because the screen shows them elsewhere.
    _darkSwitch->SetState(
        isAsked && (isChosen ? slot->TeamNumber > 0 : !slot->CanBeChosen(slot->HeroInstance)));
  }
  auto* const highlight = _gridItem->SlotHighlightedSwitch();
  if (!highlight) return;
  // Unlike the darkening above, this doesn't test for an empty slot, so the callback must accept a
  // null hero. Without a callback the highlight is switched off.
  highlight->SetState(
      slot && slot->GetSameColorBonusVisibility &&
      slot->GetSameColorBonusVisibility(slot->HeroInstance, state == SelectedState::Selected));
}

void HeroSlotSelectableGridCollectionSlot::ExecuteItemSelectedAction() {
  SelectableGridCollectionSlot::ExecuteItemSelectedAction();
  if (_selectedSound) _selectedSound->Play();
}

void HeroSlotSelectableGridCollectionSlot::Describe(Platform::Fields& fields) {
  SelectableGridCollectionSlot::Describe(fields);
  fields.SameObject(FIELDS(_gridItem));
  fields.Optional(FIELDS(_selectedSound, _darkSwitch));
}

// InitializeInternal builds the event emitter from this handle. A tooltip set afterwards would
// reach Strategy() but not the emitter.
void HeroSlotFilterGridCollectionExtension::SetTooltip(HeroInstanceFilterTooltip& tooltip) {
  _heroInstanceFilterTooltip = &tooltip;
}

void HeroSlotFilterGridCollectionExtension::InitializeInternal() {
  if (_heroInstanceFilterTooltip) {
    _filterEventEmitter =
        std::make_shared<FilterEventEmitterAdapter<HeroSlot, Model::IHeroInstance>>(
            HeroOf, *_heroInstanceFilterTooltip);
  }
  // Runs after the emitter is created, so that FilterEventEmitter() already returns it if the base
  // class asks during its own initialization. Without a tooltip it returns null.
  FilterGridCollectionExtension::InitializeInternal();
}

// The tooltip combines everything that is selected in it into one strategy, including what is
// selected at first.
StrategyPointer<HeroSlot> HeroSlotFilterGridCollectionExtension::Strategy() {
  if (!_heroInstanceFilterTooltip) return nullptr;
  return std::make_shared<FilteringStrategyAdapter<HeroSlot, Model::IHeroInstance>>(
      HeroOf, _heroInstanceFilterTooltip->Strategy());
}

void HeroSlotFilterGridCollectionExtension::Describe(Platform::Fields& fields) {
  FilterGridCollectionExtension::Describe(fields);
  fields.Optional(FIELDS(_heroInstanceFilterTooltip));
}

void HeroCardSlotBehaviour::Setup(uint64_t fileId) {
  _image->LoadAssetAsync(*Services().AssetsLoader(), fileId);
}

void HeroCardSlotBehaviour::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.SameObject(FIELDS(_image));
}

// A missing slot leaves the picture as it was and is logged.
void HeroCardGridSlotItem::OnItemSpawned(const OnSpawnedMessageParams& parameters) {
  if (const auto slot = parameters.CustomParameter.As<HeroCardDetailsSlot>()) {
    return _itemCard->Setup(slot->ResultHeroId);
  }
  GLog::Warning("Cannot set hero card grid slot: HeroCardDetailsSlot is null", this);
}

void HeroCardGridSlotItem::Describe(Platform::Fields& fields) {
  TemplateSpawnerConfigurableItem::Describe(fields);
  fields(FIELDS(_itemCard));
}

void HeroCardCollectionSlot::SetupItem(const ConfigPointer&, const ItemPointer& item) {
  _itemCard->Setup(item->ResultHeroId);
}

void HeroCardCollectionSlot::Describe(Platform::Fields& fields) {
  BasicGridCollectionSlot::Describe(fields);
  fields(FIELDS(_itemCard));
}

}  // namespace Brannick::Ui
