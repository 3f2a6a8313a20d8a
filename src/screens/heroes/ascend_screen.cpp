#include "screens/heroes/ascend_screen.h"

#include <algorithm>
#include <tuple>

#include "app/contract/input_blocker.h"
#include "app/contract/panels_manager.h"
#include "app/contract/service_locator.h"
#include "base/liveness.h"
#include "base/text.h"
#include "data/root/data_root.h"
#include "data/root/projected_server_time.h"
#include "data/tables/player/player.h"
#include "model/heroes/ascend_auto_fill.h"
#include "model/heroes/hero_ascend_rules.h"
#include "model/heroes/hero_instance.h"
#include "model/heroes/hero_template.h"
#include "model/heroes/heroes_inventory.h"
#include "model/heroes/heroes_teams.h"
#include "model/player/current_player.h"
#include "model/records/rewards_popup_config.h"
#include "model/texts/localization.h"
#include "net/requests/hero_requests.h"
#include "platform/animation/tween.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/rect_transform.h"
#include "screens/heroes/ascend_comparison.h"
#include "screens/heroes/auto_ascend_popup.h"
#include "ui/cards/flights/idle_rewards_animation_manager.h"
#include "ui/toolkit/banners/quest_progress_notification_manager.h"
#include "ui/toolkit/lists/hero_filters.h"
#include "ui/toolkit/lists/virtual_grid_layout_group.h"
#include "ui/toolkit/scrolling/scroll_rect_ex.h"
#include "ui/toolkit/switches/multi_switches.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<AscendScreen> registered;

constexpr int kManyStars = 6;

// Whether the player owns the hero and may ascend him. Trainers can't be ascended.
bool IsCandidate(const HeroPointer& hero, bool includeMaxStars) {
  return hero && hero->IsPossibleAscendCandidate(includeMaxStars) && hero->InstanceId() &&
         !hero->Template()->Data().IsTrainer();
}

// A hero's name. Names are compared alphabetically.
struct HeroName {
  std::string Text;
  bool operator==(const HeroName&) const = default;
  auto operator<=>(const HeroName& other) const {
    return Base::CompareNames(Text, other.Text) <=> 0;
  }
};

Model::HeroAscendRulesCache& Rules() {
  return SceneObject::Services().DataRoot()->HeroAscendRulesCache();
}

bool IsInUse(const HeroPointer& hero) {
  return SceneObject::Services().DataRoot()->HeroesTeams().IsPartOfAnyTeam(hero);
}

// An ascension that the server hasn't answered yet. It blocks all input until `End` is called.
class Ascension : public Base::Living {
 public:
  Ascension() {
    if (auto* const blocker = Blocker())
      blocker->Block(InputBlockReason::WaitingForAnimation, *this);
  }
  void End() const {
    if (auto* const blocker = Blocker()) blocker->Unblock(*this);
  }

 private:
  static IInputBlocker* Blocker() {
    return SceneObject::Services().PanelsManager()->InputBlocker();
  }
};

}  // namespace

void AscendScreen::CustomAwake() {
  PanelBehaviour::CustomAwake();
  const auto stale = [this](const Ostrel::Core::EventArgs&) { _isStale = true; };
  Services().DataRoot()->HeroesInventory().DataUpdatedEvent.SubscribeOnceAsWeak({this, stale},
                                                                                true);
  _filter->SelectedFiltersChangedEvent.SubscribeOnceAsWeak({this, stale}, true);
  auto& selection = _grid->Get<HeroSlotSelectableGridCollectionExtension>();
  selection.SetMultipleSelection(true);
  selection.SelectedSlotChangedEvent.Add({this, &AscendScreen::OnSelected});
  _grid->SetupGridItemEvent.Add({this, &AscendScreen::OnCardShown});
}

// Ends the effect if another screen opens while it plays, because it would otherwise never end.
void AscendScreen::CustomOnDisable() {
  if (_isAnimating) {
    SetQuestBannersActive(true);
    _ascendEffect->SetAnimationEnded(true);
  }
  PanelBehaviour::CustomOnDisable();
}

void AscendScreen::OnCardShown(const HeroSlotPointer& item, GridCollectionSlot<HeroSlot>& slot,
                               int) const {
  const auto* marks = slot.Object().GetInChildren<MainCardSelectedBehaviour>(true);
  if (!marks) marks = &Copy(*_cardMarks, &slot.Object());
  marks->Object().SetActive(true);
  for (auto* const widget : marks->Object().GetAll<AscendCardWidget>())
    widget->OnHeroChanged(item);
}

void AscendScreen::Setup(AscendScreenPanelSetupConfig& config) {
  _filter->Spawn();
  _filter->SetSelectedItems({std::make_shared<ColorFilterConfig>()});  // all colours
  Restart(config.MainHero);
}

void AscendScreen::Restart(const HeroPointer& mainHero) {
  _slots.clear();
  if (IsCandidate(mainHero, false)) _slots[0] = mainHero;
  SetupHeroes();
  UpdateSlots();
}

// Updates the screen after changes of the heroes or the filter, but not while the effect is shown.
void AscendScreen::OnLateUpdate() {
  if (_isAnimating || !std::exchange(_isStale, false)) return;
  auto& heroes = Services().DataRoot()->HeroesInventory();
  std::erase_if(_slots, [&](const auto& slot) {
    return !heroes.Contains(slot.second->InstanceId().value_or(0));
  });
  if (!HeroAt(0)) _slots.clear();
  SetupHeroes();
  UpdateSlots();
}

HeroPointer AscendScreen::HeroAt(uint32_t slotNumber) const {
  const auto slot = _slots.find(slotNumber);
  return slot == _slots.end() ? nullptr : slot->second;
}

bool AscendScreen::IsChosen(const HeroPointer& hero) const {
  return std::ranges::any_of(_slots, [&](const auto& slot) { return slot.second == hero; });
}

uint32_t AscendScreen::SlotsCount() const {
  return static_cast<uint32_t>(Rules().GetSlotsCount(HeroAt(0).get()));
}

// First come heroes with more than kManyStars stars. Then come those who can be ascended now, the
// fewest stars first, and then all others, the most stars first.
std::vector<HeroPointer> AscendScreen::SortHeroes() const {
  const HeroPointer mainHero = HeroAt(0);
  std::vector<HeroPointer> heroes;
  for (const auto& [id, hero] : Services().DataRoot()->HeroesInventory().Data())
    if (IsCandidate(hero, mainHero != nullptr) || Rules().CanBeUsed(mainHero.get(), hero.get())) {
      heroes.push_back(hero);
    }
  const auto place = [](const HeroPointer& hero) {
    const bool isNow = hero->CanBeAscended();
    return std::tuple(hero->Stars() <= kManyStars, !isNow, isNow ? hero->Stars() : -hero->Stars(),
                      -hero->SkillLevel(), HeroName{hero->Template()->Name()}, hero->Power());
  };
  using Placed = std::pair<decltype(place(heroes.front())), HeroPointer>;
  std::vector<Placed> placed;
  placed.reserve(heroes.size());
  for (const HeroPointer& hero : heroes)
    placed.emplace_back(place(hero), hero);
  std::ranges::stable_sort(placed, {}, &Placed::first);
  std::ranges::transform(placed, heroes.begin(), &Placed::second);
  return heroes;
}

void AscendScreen::SetupHeroes() {
  const auto all = SortHeroes();
  ColorFilter::Heroes shown;
  for (const HeroPointer& hero : all)
    shown.push_back(std::dynamic_pointer_cast<Model::HeroInstance>(hero));
  _filter->ApplyFilters(shown);
  _heroSlots = HeroSlots(shown);
  using SlotConfig = HeroSlotSelectableGridCollectionSlot::SelectableConfig;
  const auto config = std::make_shared<SlotConfig>();
  config->CanSelectionStateChange = {this, [this](const auto& slot, SelectedState state) {
                                       return CanSelectionStateChange(slot, state);
                                     }};
  _grid->Setup({config}, _heroSlots);
  constexpr int kNone = 1;
  constexpr int kAllFiltered = 2;
  _noHeroesSwitch->SetState(!_heroSlots.empty() ? 0 : all.empty() ? kNone : kAllFiltered);
}

void AscendScreen::UpdateSlots() {
  SlotsUpdatedEvent.Invoke({});
  std::vector<HeroSlotPointer> chosen;
  for (const HeroSlotPointer& slot : _heroSlots)
    if (IsChosen(slot->HeroInstance)) chosen.push_back(slot);
  _grid->Get<HeroSlotSelectableGridCollectionExtension>().SetSelectedItems(std::move(chosen));
  _button->SetState(ValidateSlots());
  _autoButton->SetState(!Services().DataRoot()->AscendAutoFill().GetPossibilities().empty());
}

bool AscendScreen::ValidateSlots() const {
  const uint32_t count = SlotsCount();
  if (!HeroAt(0) || count == 0) return false;
  for (uint32_t i = 1; i < count; ++i)
    if (!HeroAt(i)) return false;
  return true;
}

bool AscendScreen::CanSelectionStateChange(const HeroSlotPointer& slot, SelectedState state) const {
  if (_isAnimating || slot->IsEmpty()) return false;
  const HeroPointer& hero = slot->HeroInstance;
  if (state == SelectedState::Selected) return true;
  if (Fits(hero)) return true;
  if (hero->IsLocked() && Rules().CanBeUsed(HeroAt(0).get(), hero.get())) {
    Toast("T_ALERT_HERO_IS_LOCKED");
  }
  return false;
}

// Any hero can be the main hero. All others must be unlocked and fit a free slot.
bool AscendScreen::Fits(const HeroPointer& hero) const {
  return !HeroAt(0) || (!hero->IsLocked() && FindPlace(hero));
}

std::optional<uint32_t> AscendScreen::FindPlace(const HeroPointer& hero) const {
  const HeroPointer mainHero = HeroAt(0);
  if (!mainHero) return 0;
  const auto rule = Rules().GetPromoRuleByQuality(static_cast<uint16_t>(mainHero->Stars() + 1));
  for (uint32_t i = 1; rule && i < SlotsCount(); ++i)
    if (!HeroAt(i) && rule->CanBeUsedInSlot(mainHero.get(), hero.get(), static_cast<int32_t>(i))) {
      return i;
    }
  return std::nullopt;
}

void AscendScreen::OnSelected(const HeroSlotPointer& slot, bool isSelected) {
  const HeroPointer hero = slot->HeroInstance;
  const HeroPointer mainHero = HeroAt(0);
  if (!isSelected) {
    std::erase_if(_slots, [&](const auto& each) { return each.second == hero; });
    if (hero == mainHero) _slots.clear();
  } else if (const auto place = FindPlace(hero)) {
    _slots[*place] = hero;
  }
  // The main hero determines which other heroes can be given up.
  if (HeroAt(0) != mainHero) SetupHeroes();
  UpdateSlots();
}

std::vector<HeroPointer> AscendScreen::Required() const {
  std::vector<HeroPointer> required;
  for (uint32_t i = 1; i < SlotsCount(); ++i)
    if (HeroAt(i)) required.push_back(HeroAt(i));
  return required;
}

void AscendScreen::OnClickAscend() {
  if (!ValidateSlots()) return Toast("T_ALERT_ASCEND_FILL_SLOTS");
  const auto required = Required();
  const bool isInUse = std::ranges::any_of(required, IsInUse);
  const bool isTrained =
      std::ranges::any_of(required, [](const auto& hero) { return hero->SkillLevel() > 1; });
  if (!isInUse && !isTrained) return ShowPreview();
  Model::Localization& texts = *Services().Localization();
  ConfirmationPopup::Config question;
  question.Text =
      texts.Translate(isInUse && isTrained ? "T_PROMOTE_ALERT_HERO_IS_IN_USE_AND_HAS_UPGRADED_SKILL"
                      : isInUse            ? "T_PROMOTE_ALERT_HERO_IS_IN_USE"
                                           : "T_PROMOTE_ALERT_HERO_HAS_UPGRADED_SKILL");
  question.LeftButtonText = texts.Translate("T_CONFIRMATION_POPUP_DEFAULT_BUTTON_YES");
  question.RightButtonText = texts.Translate("T_CONFIRMATION_POPUP_DEFAULT_BUTTON_NO");
  question.ResultCallback = ConfirmationPopup::IfLeft({this, &AscendScreen::ShowPreview});
  Open(std::move(question));
}

void AscendScreen::ShowPreview() {
  _ascendPopup->Show(HeroAt(0), Required(), {this, [this] { AscendInternal(); }});
}

void AscendScreen::AscendInternal() {
  if (_isAnimating || !ValidateSlots()) return;
  const auto idAt = [&](uint32_t slot) {
    return HeroAt(slot) ? HeroAt(slot)->InstanceId().value_or(0) : 0;
  };
  _isAnimating = true;
  _rewards.clear();
  SetQuestBannersActive(false);
  _ascendEffect->Setup(HeroAt(0), {this, [this] {
                                     _isAnimating = false;
                                     Restart();
                                     if (_rewards.empty()) return SetQuestBannersActive(true);
                                     Model::RewardsPopupConfig rewards;
                                     rewards.Rewards = _rewards;
                                     rewards.UseServerRewards = false;
                                     rewards.OnRewardsClaimed = [] { SetQuestBannersActive(true); };
                                     Open(std::move(rewards));
                                   }});
  // A handle, because this screen may be gone when the server answers. Even then, the callbacks
  // below unblock the input and show the quest banners again.
  const Platform::Handle self = this;
  const auto ascension = std::make_shared<Ascension>();
  const auto onRefused = [self] {
    SetQuestBannersActive(true);
    if (!self) return;
    self->_isAnimating = false;
    self->_ascendEffect->Cancel();
    self->_isStale = true;
  };
  Brannick::Send<Net::HeroAscendRequest>(
      Services(), &Services(),
      Net::HeroAscendRequest::Arguments{.HeroId = idAt(0),
                                        .ComponentHero1Id = idAt(1),
                                        .ComponentHero2Id = idAt(2),
                                        .AscendId = AutoAscendPopup::MakeAscendId()})
      .Finally([ascension] { ascension->End(); })
      .Then([self, onRefused, hero = HeroAt(0),
             stars = HeroAt(0)->Stars()](const FlatBuffersNetworkResponse& answer) {
        // A refusal may also contain the hero, with unchanged stars.
        if (answer.AlertType() && hero->Stars() <= stars) return onRefused();
        if (!self) return SetQuestBannersActive(true);
        // Copies the rewards, because other answers may replace them before the ascension has been
        // shown.
        self->_rewards = IdleRewardsAnimationManager::GetRewards(answer);
        self->_ascendEffect->SetWaitingForResponse(false);
      })
      .Else(onRefused);
}

void AscendScreen::OnClickAuto() {
  Open(AutoAscendPopupConfig{.OnAscend = {this, [this] { Restart(); }}});
}

void AscendScreen::OnClickEmptySlot() {
  if (!HeroAt(0) || _isAnimating) return;
  const auto find = [&](bool isLocked) {
    return std::ranges::find_if(_heroSlots, [&](const HeroSlotPointer& slot) {
      const HeroPointer& hero = slot->HeroInstance;
      return !IsChosen(hero) && FindPlace(hero) && hero->IsLocked() == isLocked;
    });
  };
  auto shown = find(false);
  // Chooses a locked hero if there is no other. A tap on him tells the player that he is locked.
  if (shown == _heroSlots.end()) shown = find(true);
  if (shown != _heroSlots.end()) StartRoutine(ShowHero(*shown));
}

// Scrolls to the hero's card, which then jumps.
Platform::Routine AscendScreen::ShowHero(HeroSlotPointer slot) {
  constexpr float kSeconds = 0.25F;
  ScrollRectEx& scroll = _grid->Grid()->Scroll();
  const Platform::GridShape shape = _grid->Grid()->VirtualGrid().Shape();
  const auto place = std::ranges::find(_heroSlots, slot) - _heroSlots.begin();
  const float width = scroll.Content()->Width();
  const int rowsAbove = shape.RowsWithin(width, static_cast<int>(place) + 1) - 1;
  const float above = static_cast<float>(rowsAbove) * (shape.CellSize.Y + shape.Spacing.Y);
  const float mostAbove = scroll.Content()->Height() - scroll.Viewport().Height();
  const float position = mostAbove > 0 ? 1 - std::min(above / mostAbove, 1.0F) : 1;
  Platform::Tween::Property(
      scroll,
      [](const ScrollRectEx& from) { return from.NormalizedPosition(Platform::Axis::Vertical); },
      [](ScrollRectEx& to, float value) {
        to.SetNormalizedPosition(value, Platform::Axis::Vertical);
      },
      position, kSeconds);
  co_await Platform::WaitSeconds(kSeconds);
  co_await Platform::NextFrame();
  AscendBumpEventArgs args;
  args.HeroId = slot->HeroInstance->InstanceId().value_or(0);
  BumpEvent.Invoke(args);
}

void AscendScreen::OnSystemBackButtonPressed() {
  if (!AcceptsSystemBackButton()) return;
  if (_ascendPopup->IsActive()) return _ascendPopup->Hide();
  if (!_isAnimating) return PanelBehaviour::OnSystemBackButtonPressed();
  if (_ascendEffect->CanContinue()) _ascendEffect->OnClickContinue();
}

void AscendScreen::Describe(Platform::Fields& fields) {
  PanelBehaviour::Describe(fields);
  fields(FIELDS(_mainHero, _requirements, _filter, _grid, _button, _autoButton));
  fields.Template(FIELDS(_cardMarks));
  fields(FIELDS(_noHeroesSwitch, _ascendPopup, _ascendEffect));
  fields.Press("OnClickAscend", &AscendScreen::OnClickAscend);
  fields.Press("OnClickAuto", &AscendScreen::OnClickAuto);
  fields.Press("OnClickEmptySlot", &AscendScreen::OnClickEmptySlot);
}

}  // namespace Brannick::Ui
