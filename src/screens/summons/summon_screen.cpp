#include <algorithm>
#include <array>

#include "app/contract/main_screen.h"
#include "app/contract/panel_instance.h"
#include "app/contract/service_locator.h"
#include "base/format.h"
#include "base/text.h"
#include "battle/setup/skills/skills.h"
#include "data/root/data_root.h"
#include "data/root/projected_server_time.h"
#include "data/tables/player/player.h"
#include "data/tables/player/server_state.h"
#include "framework/core/engine/ostrel_image.h"
#include "model/events/summon_event.h"
#include "model/heroes/hero_sounds.h"
#include "model/heroes/hero_template.h"
#include "model/items/currencies.h"
#include "model/items/loots.h"
#include "model/player/current_player.h"
#include "model/player/current_player_services.h"
#include "model/summons/summons.h"
#include "model/texts/localization.h"
#include "model/texts/string_formatter.h"
#include "net/requests/hero_requests.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/label.h"
#include "platform/ui/rect_transform.h"
#include "screens/summons/star_chances.h"
#include "screens/summons/summon_event_info.h"
#include "screens/summons/summon_reveal.h"
#include "scripting/host_type.h"
#include "services/log/glog.h"
#include "ui/cards/heroes/hero_card.h"
#include "ui/cards/screens.h"
#include "ui/cards/tooltips/tooltip_openers.h"
#include "ui/toolkit/badges/badge_actions.h"
#include "ui/toolkit/badges/collect_badge.h"
#include "ui/toolkit/banners/quest_progress_notification_manager.h"
#include "ui/toolkit/currencies/currency_bar.h"
#include "ui/toolkit/currencies/price.h"
#include "ui/toolkit/heroes/hero_skeleton_graphic_loader.h"
#include "ui/toolkit/heroes/hero_sounds_behaviours.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/lists/grid_collection.h"
#include "ui/toolkit/popups/confirmation_popup.h"
#include "ui/toolkit/screen/follow_tables.h"
#include "ui/toolkit/scrolling/scroll_rect_snap.h"
#include "ui/toolkit/switches/multi_switch.h"

// The screen of a summon, with the heroes that it can give and its price.
namespace Brannick::Ui {
namespace {

using Model::CurrencyType;
using Model::SummonType;

// One of the heroes whom the summon may give. The screen shows them in a row.
class SummonScreenHeroCardBehaviour;
struct SummonScreenHeroSlot {
  HeroTemplatePointer Hero;
  int32_t Index = 0;
  bool PlayVo = false;  // plays his voice once a card shows him
  Platform::Handle<SummonScreenHeroCardBehaviour> HeroCard;
};
using HeroSlotPointer = std::shared_ptr<SummonScreenHeroSlot>;

class SummonScreenHeroCardBehaviour : public SceneObject {
 public:
  void Setup(const HeroSlotPointer& slot) {
    if (_slot && _slot->HeroCard.Get() == this) _slot->HeroCard = nullptr;
    _slot = slot;
    slot->HeroCard = this;
    _skeleton->LoadHero(slot->Hero->Data().Id(), _heroImage.Get());
    _soundsLoader->Load(slot->Hero->Data().Id());
    if (std::exchange(slot->PlayVo, false)) PlayHeroVoiceOver(true);
  }
  void PlayHeroVoiceOver(bool play) const {
    auto* const audio = Services().AudioManager();
    const Model::HeroSounds& sounds = _soundsLoader->Sounds();
    play ? sounds.PlayHeroCardVoiceOver(*audio) : sounds.StopHeroCardVoiceOver(*audio);
  }
  void SetEnabledHeroAdditionalSounds(bool play) const { _additionalSounds->SetEnabled(play); }
  // Highlights the hero in the middle.
  void SetChosen(bool isChosen) const { _chosenSwitch->SetState(isChosen); }

  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields(FIELDS(_heroImage, _skeleton, _soundsLoader, _additionalSounds, _chosenSwitch));
  }

 private:
  Platform::Handle<Ostrel::Vantic::OstrelImage> _heroImage;
  Platform::Handle<HeroSkeletonGraphicLoader> _skeleton;
  Platform::Handle<HeroSoundsLoader> _soundsLoader;
  Platform::Handle<HeroAdditionalSounds> _additionalSounds;
  Platform::Handle<MultiSwitch> _chosenSwitch;

  // Set at run time, not by layouts.
  HeroSlotPointer _slot;
};

class SummonPreviewScreen;
class SummonScreenHeroSlotGridCollectionSlot
    : public BasicGridCollectionSlot<SummonScreenHeroSlot> {
 public:
  void OnSlotSelected();
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetupItem(const ConfigPointer& config, const ItemPointer& item) override;

 private:
  Platform::Handle<SummonPreviewScreen> _gridOwner;
  Platform::Handle<SummonScreenHeroCardBehaviour> _gridItem;
};
using SummonScreenHeroSlotGridCollection = CollectionOf<SummonScreenHeroSlotGridCollectionSlot>;

class SummonPreviewScreen : public PanelOf<SummonPreviewScreenSetupConfig> {
 public:
  enum class SummonButtonType : int32_t { Currency1, Free, Currency2, Currency2X10, Currency1X10 };
  friend constexpr auto EnumNames(SummonButtonType) {
    using enum SummonButtonType;
    return std::to_array<Base::EnumEntry>({{Currency1, "Currency1"},
                                           {Free, "Free"},
                                           {Currency2, "Currency2"},
                                           {Currency2X10, "Currency2X10"},
                                           {Currency1X10, "Currency1X10"}});
  }

  SummonPreviewScreen() : PanelOf() {}

  void OnSummonButtonTap() { OnSummonButtonTapInternal(SummonButtonType::Currency1, true); }
  void OnFreeSummonButtonTap() { OnSummonButtonTapInternal(SummonButtonType::Free, true); }
  void OnShardsSummonButtonTap() { OnSummonButtonTapInternal(SummonButtonType::Currency2, true); }
  void OnShardsSummonX10ButtonTap() {
    OnSummonButtonTapInternal(SummonButtonType::Currency2X10, true);
  }
  void OnMultiSummonButtonTap() { OnSummonButtonTapInternal(SummonButtonType::Currency1X10, true); }
  void OnHintButtonClick();
  void OnClickAddGems() { Open(NavigateToGemsShopSectionConfig()); }

  int32_t CurrentHeroIndex() const { return _currentHeroIndex; }
  // Called by a tap on a hero. Only the one in the middle reacts.
  void OnSelectedSlot(const SummonScreenHeroSlot& slot);

  void Describe(Platform::Fields& fields) override;

  Base::Callback<void()> TutorialOnStartAnimation;

 protected:
  void CustomAwake() override;
  void CustomOnDisable() override;
  void Setup(SummonPreviewScreenSetupConfig& config) override;
  void OnSystemBackButtonPressed() override {
    if (!_eventInfo->IsAnimating()) PanelOf::OnSystemBackButtonPressed();
  }

 private:
  // The price of a button, and how many heroes it summons.
  struct Offer {
    uint16_t ItemId = 0;  // 0 for the free summon
    uint32_t Price = 0;
    int32_t Size = 1;
  };
  const Model::SummonSlotData& Slot() const { return *_latestConfig.Data; }
  Offer OfferOf(SummonButtonType type) const;
  static CurrencyType CurrencyOf(const Offer& offer) {
    return Services().Currencies()->GetCurrencyType(offer.ItemId);
  }
  bool HasEnoughCurrency(const Offer& offer, bool showAlert = false) const;
  static bool IsPaidWithGems(const Offer& offer) {
    return offer.ItemId != 0 && CurrencyOf(offer) == CurrencyType::Gems;
  }
  static bool CanSummonForFree();

  void HandleDataUpdateEvent();
  void SetupButtons();
  void ShowPrice(TextSetter& text, SummonButtonType type) const;
  bool TakesTokens() const;
  void SetupBadge(CollectBadge& badge, SummonButtonType type);
  std::string TagOf(SummonButtonType type) const;
  void SetupCurrenciesBars();

  void OnSummonButtonTapInternal(SummonButtonType type, bool showPopupOnUsingGems);
  void CheckIfSummonIsAvailable() const;
  bool ShouldShowConfirmationPopup(const Offer& offer) const {
    return IsPaidWithGems(offer) && _scrollsUsed && offer.Size == _previousAmount;
  }
  void ShowConfirmationOnSummonWithGems(const Offer& offer, SummonButtonType type);
  static void CloseReveal();
  void RequestSummon(const Offer& offer);
  static void HandleRewardUpdate(const Platform::Handle<SummonPreviewScreen>& self,
                                 const FlatBuffersNetworkResponse& answer);
  void PrepareNextSummon(SummonAnimationScreenSetupConfig& reveal);
  void HandleAlertUpdate(const FlatBuffersNetworkResponse& answer);
  NextSummonButton::Config GetButtonData();

  void SetupGrid();
  void HandleHeroSnapIndexChanged(int index);
  void SetSelectedHero(int32_t index, bool instant);
  const SummonScreenHeroCardBehaviour* CardOf(int32_t index) const;
  void PlayHeroVoiceOver(int32_t index, bool play);
  void SetHeroAdditionalSoundsEnabled(int32_t index, bool play) const;
  void UpdateDisplayedStats(int32_t index);
  void SetupSkillIcon(const Model::HeroTemplate& hero);

  Platform::Handle<Platform::Label> _header;
  Platform::Handle<Platform::Label> _description;
  Platform::Handle<SummonScreenHeroSlotGridCollection> _heroes;
  float _visiblePart = 0.4142F;  // visible fraction of each neighbouring hero
  Platform::Handle<HeroInstanceCardBehaviour> _stats;
  Platform::Handle<TooltipWithMessageOpener> _skillIconTooltip;
  Platform::Handle<StarChancesTooltip> _starChances;
  Platform::Handle<SummonEventInfoAnimated> _eventInfo;
  Platform::Handle<CurrencyBar> _mainCurrencyBar;
  Platform::Handle<CurrencyBar> _secondCurrencyBar;
  Platform::Handle<MultiSwitch> _addGemsSwitch;
  Platform::Handle<TextSetter> _summonText;
  Platform::Handle<TextSetter> _multiSummonText;
  Platform::Handle<TextSetter> _summonShardsText;
  Platform::Handle<TextSetter> _summonShardsX10Text;
  // The states of this switch are the first three SummonButtonTypes.
  Platform::Handle<MultiSwitch> _summonButtonStateSwitch;
  Platform::Handle<MultiSwitch> _summonX10ButtonStateSwitch;  // on if its price is in `Currency2`
  Platform::Handle<MultiSwitch> _summonBrightSwitch;
  Platform::Handle<MultiSwitch> _summonX10BrightSwitch;
  Platform::Handle<CollectBadge> _summonBadge;
  Platform::Handle<CollectBadge> _summonX10Badge;

  // Set at run time, not by layouts.
  SummonPreviewScreenSetupConfig _latestConfig;
  std::vector<HeroSlotPointer> _possibleHeroes;
  int32_t _currentHeroIndex = -1;
  SummonButtonType _usedButtonType = SummonButtonType::Currency1;
  bool _scrollsUsed = false;  // whether the last summon was paid with something other than gems
  int32_t _previousAmount = 0;
  std::vector<HeroPointer> _newHeroes;  // collected until the reveal screen closes
};

void SummonPreviewScreen::CustomAwake() {
  PanelOf::CustomAwake();
  FollowTables<>(*this, &SummonPreviewScreen::HandleDataUpdateEvent, true);
  SetupGrid();
}

void SummonPreviewScreen::HandleDataUpdateEvent() {
  if (_latestConfig.Data) SetupButtons();
}

void SummonPreviewScreen::CustomOnDisable() {
  PlayHeroVoiceOver(_currentHeroIndex, false);
  SetHeroAdditionalSoundsEnabled(_currentHeroIndex, false);
  PanelOf::CustomOnDisable();
}

void SummonPreviewScreen::Setup(SummonPreviewScreenSetupConfig& config) {
  if (!config.Data || config.Data->ExampleHeroes().empty()) return Close();
  _latestConfig = config;
  _scrollsUsed = false;
  _possibleHeroes.clear();
  for (const auto& hero : Slot().ExampleHeroes()) {
    _possibleHeroes.push_back(std::make_shared<SummonScreenHeroSlot>(
        SummonScreenHeroSlot{.Hero = hero, .Index = static_cast<int32_t>(_possibleHeroes.size())}));
  }
  _header->SetText(Slot().Title());
  _description->SetText(Slot().Description());
  _currentHeroIndex = -1;
  _heroes->Setup(_possibleHeroes);
  SetupButtons();
  SetupBadge(*_summonBadge, SummonButtonType::Currency1);
  SetupBadge(*_summonX10Badge, SummonButtonType::Currency1X10);
  SetupCurrenciesBars();
  SetSelectedHero(0, true);
  _starChances->Close();
  _eventInfo->Setup(Slot().EventData());
}

// Functions for the row of heroes.

void SummonPreviewScreen::SetupGrid() {
  const float view = _heroes->Object().Transform().AsRectangle()->Width();
  ScrollRectSnap& snap = _heroes->Grid()->ShowPages(view * _visiblePart / (1 + 2 * _visiblePart));
  snap.TargetIndexChangedEvent.Add({this, &SummonPreviewScreen::HandleHeroSnapIndexChanged});
}

void SummonPreviewScreen::HandleHeroSnapIndexChanged(int) {
  const int32_t index = _heroes->Grid()->GetCurrentElementIndex();
  if (index != _currentHeroIndex) SetSelectedHero(index, false);
}

void SummonPreviewScreen::SetSelectedHero(int32_t index, bool instant) {
  if (index < 0 || index >= std::ssize(_possibleHeroes)) return;
  PlayHeroVoiceOver(_currentHeroIndex, false);
  SetHeroAdditionalSoundsEnabled(_currentHeroIndex, false);
  _currentHeroIndex = index;
  _heroes->Grid()->Snap(index, instant);
  for (const HeroSlotPointer& slot : _possibleHeroes) {
    if (const auto* const card = CardOf(slot->Index)) card->SetChosen(slot->Index == index);
  }
  PlayHeroVoiceOver(index, true);
  SetHeroAdditionalSoundsEnabled(index, true);
  UpdateDisplayedStats(index);
}

// Null while the hero is out of view.
const SummonScreenHeroCardBehaviour* SummonPreviewScreen::CardOf(int32_t index) const {
  const bool isThere = index >= 0 && index < std::ssize(_possibleHeroes);
  return isThere ? _possibleHeroes[index]->HeroCard.Get() : nullptr;
}

void SummonPreviewScreen::PlayHeroVoiceOver(int32_t index, bool play) {
  if (const auto* const card = CardOf(index)) return card->PlayHeroVoiceOver(play);
  if (index >= 0 && index < std::ssize(_possibleHeroes)) _possibleHeroes[index]->PlayVo = play;
}

void SummonPreviewScreen::SetHeroAdditionalSoundsEnabled(int32_t index, bool play) const {
  if (const auto* const card = CardOf(index)) card->SetEnabledHeroAdditionalSounds(play);
}

void SummonPreviewScreen::UpdateDisplayedStats(int32_t index) {
  const HeroTemplatePointer& hero = _possibleHeroes[index]->Hero;
  _stats->Setup(hero, LevelDisplayModeForHeroTemplate::First,
                StarsDisplayModeForHeroTemplate::MinStars);
  SetupSkillIcon(*hero);
}

void SummonPreviewScreen::SetupSkillIcon(const Model::HeroTemplate& hero) {
  const uint16_t maxLevel = hero.Data().MaxSkillLevel();
  const auto skill = Services().DataRoot()->SkillsCache().GetSkillForHeroSkillLevel(hero, maxLevel);
  if (!skill) return;
  const uint32_t attack = hero.TryGetHeroStats({hero.Data().StarsMin(), 1}, 1).Attack;
  _skillIconTooltip->SetCustomText(Services().StringFormatter()->FormatSkillDescription(
      5, std::array{skill->GetDescription({1, maxLevel}, attack)}));
}

void SummonPreviewScreen::OnSelectedSlot(const SummonScreenHeroSlot& slot) {
  if (slot.Index != _currentHeroIndex) return;
  PreviewHeroTemplateConfig preview;
  preview.Hero = slot.Hero;
  Open(std::move(preview));
}

void SummonScreenHeroSlotGridCollectionSlot::SetupItem(const ConfigPointer&,
                                                       const ItemPointer& item) {
  _gridItem->Setup(item);
  _gridItem->SetChosen(_gridOwner && _gridOwner->CurrentHeroIndex() == item->Index);
}

void SummonScreenHeroSlotGridCollectionSlot::OnSlotSelected() {
  if (_gridOwner && Item()) _gridOwner->OnSelectedSlot(*Item());
}

void SummonScreenHeroSlotGridCollectionSlot::Describe(Platform::Fields& fields) {
  BasicGridCollectionSlot::Describe(fields);
  fields(FIELDS(_gridItem));
  fields.Above(FIELDS(_gridOwner));
  fields.Press("OnSlotSelected", &SummonScreenHeroSlotGridCollectionSlot::OnSlotSelected);
}

// Functions for the buttons and their prices.

SummonPreviewScreen::Offer SummonPreviewScreen::OfferOf(SummonButtonType type) const {
  const auto& row = Slot().Entity();
  switch (type) {
    case SummonButtonType::Free:
      return {};
    case SummonButtonType::Currency2:
      return {row.Currency2ItemId(), row.Currency2Price(), 1};
    case SummonButtonType::Currency2X10:
      return {row.Currency2ItemId(), row.Currency2Pricex10(), 10};
    case SummonButtonType::Currency1X10:
      return {row.Currency1ItemId(), row.Currency1Pricex10(), 10};
    default:
      return {row.Currency1ItemId(), row.Currency1Price(), 1};
  }
}

bool SummonPreviewScreen::HasEnoughCurrency(const Offer& offer, bool showAlert) const {
  if (offer.ItemId == 0) return false;
  const Price price{offer.Price, CurrencyOf(offer)};
  return showAlert ? CanPay(price, "T_NOT_ENOUGH_CURRENCY") : CanPay(price);
}

bool SummonPreviewScreen::CanSummonForFree() {
  return Services().DataRoot()->CurrentPlayer().Get().NextSummonDailyTs() <
         Services().ProjectedServerTime()->GetTimeSeconds();
}

std::string SummonPreviewScreen::TagOf(SummonButtonType type) const {
  const bool isShards =
      type == SummonButtonType::Currency2 || type == SummonButtonType::Currency2X10;
  return std::string(OfferOf(type).Size == 10 ? "B_MULTI_SUMMON_" : "B_SUMMON_") +
         (isShards ? "SHARDS_" : "") + Base::ToUpper(Base::EnumName(Slot().Type())) + "_BUTTON";
}

void SummonPreviewScreen::ShowPrice(TextSetter& text, SummonButtonType type) const {
  const Offer offer = OfferOf(type);
  const std::string price =
      Services().StringFormatter()->FormatPrice(CurrencyOf(offer), offer.Price);
  text.Setup(TagOf(type), offer.Size == 10 ? "{0} {1}" : "{0}");
  text.SetText(offer.Size == 10 ? TextSetter::Parameters{10, price}
                                : TextSetter::Parameters{price});
}

void SummonPreviewScreen::SetupButtons() {
  using enum SummonButtonType;
  const SummonType summon = Slot().Type();
  const bool isFree = summon == SummonType::Daily && CanSummonForFree();
  const bool takesSecond = summon == SummonType::Daily || summon == SummonType::Epic;
  _summonButtonStateSwitch->SetState(isFree ? Free
                                     : takesSecond && HasEnoughCurrency(OfferOf(Currency2))
                                         ? Currency2
                                         : Currency1);
  _summonX10ButtonStateSwitch->SetState(HasEnoughCurrency(OfferOf(Currency2X10)));
  ShowPrice(*_summonText, Currency1);
  ShowPrice(*_multiSummonText, Currency1X10);
  if (Slot().Entity().Currency2ItemId() != 0) {
    ShowPrice(*_summonShardsText, Currency2);
    ShowPrice(*_summonShardsX10Text, Currency2X10);
  }
  _summonBrightSwitch->SetState(!TakesTokens() || HasEnoughCurrency(OfferOf(Currency1)));
  _summonX10BrightSwitch->SetState(!TakesTokens() || HasEnoughCurrency(OfferOf(Currency1X10)));
}

bool SummonPreviewScreen::TakesTokens() const {
  const CurrencyType currency = CurrencyOf(OfferOf(SummonButtonType::Currency1));
  return currency == CurrencyType::DailySummonToken || currency == CurrencyType::EpicSummonToken ||
         currency == CurrencyType::ElementalSummonToken;
}

void SummonPreviewScreen::SetupBadge(CollectBadge& badge, SummonButtonType type) {
  const auto hasTokens = [this, type] { return TakesTokens() && HasEnoughCurrency(OfferOf(type)); };
  badge.Setup(CollectBadge::Config{.Events = Services().BadgeActions()->ItemsEvents(),
                                   .DoneDelegate = {this, hasTokens}});
}

void SummonPreviewScreen::SetupCurrenciesBars() {
  CurrencyType main = CurrencyOf(OfferOf(SummonButtonType::Currency1));
  CurrencyType second = CurrencyOf(OfferOf(SummonButtonType::Currency2));
  // Gems always go into the main bar, beside the button to the shop. If there is only one currency
  // and it isn't gems, it goes into the second bar.
  if (second == CurrencyType::Gems) std::swap(main, second);
  if (main != CurrencyType::Gems && second == CurrencyType::Unknown) std::swap(main, second);
  for (const auto& [bar, type] :
       {std::pair{&_mainCurrencyBar, main}, std::pair{&_secondCurrencyBar, second}}) {
    (*bar)->Object().SetActive(type != CurrencyType::Unknown);
    if (type != CurrencyType::Unknown) (*bar)->SetCurrencyType(type);
  }
  _addGemsSwitch->SetState(main == CurrencyType::Gems);
}

// Functions that summon heroes.

void SummonPreviewScreen::OnSummonButtonTapInternal(SummonButtonType type,
                                                    bool showPopupOnUsingGems) {
  if (!_latestConfig.Data) return;
  _usedButtonType = type;
  const Offer offer = OfferOf(type);
  if (type == SummonButtonType::Free) {
    if (!CanSummonForFree()) return;
    GLog::Info(Base::Format("[TRACE] Daily summon Ts: {0}, Now: {1}",
                            Services().DataRoot()->CurrentPlayer().Get().NextSummonDailyTs(),
                            Services().ProjectedServerTime()->GetTimeSeconds()));
  } else if (!HasEnoughCurrency(offer, true)) {
    return;
  }
  CheckIfSummonIsAvailable();
  if (showPopupOnUsingGems && ShouldShowConfirmationPopup(offer)) {
    return ShowConfirmationOnSummonWithGems(offer, type);
  }
  _scrollsUsed = !IsPaidWithGems(offer);
  _previousAmount = offer.Size;
  RequestSummon(offer);
}

// If the shown summon is no longer available, opens the list of summons. The caller still sends the
// request, because the server knows whether the summon is still valid.
void SummonPreviewScreen::CheckIfSummonIsAvailable() const {
  if (Services().CurrentPlayer()->SummonsCollection().CheckIsSlotDataValid(Slot())) return;
  // The reveal screen normally shows the quest banners again, but it closes together with this
  // screen.
  SetQuestBannersActive(true);
  Open(MainScreenTabToOpenSetupConfig{MainScreenType::Summon});
}

void SummonPreviewScreen::ShowConfirmationOnSummonWithGems(const Offer& offer,
                                                           SummonButtonType type) {
  Model::Localization& texts = *Services().Localization();
  ConfirmationPopup::Config question;
  question.Text = texts.Translate("T_SUMMON_GEMS_CONFIRMATION");
  question.LeftButtonText =
      texts.Translate("T_SUMMON_GEMS_CONFIRMATION_ACCEPT",
                      {Services().StringFormatter()->FormatPrice(CurrencyOf(offer), offer.Price)});
  question.LeftButtonColor = ConfirmationPopup::ButtonColor::Green;
  question.RightButtonText = texts.Translate("B_CANCEL");
  question.RightButtonColor = ConfirmationPopup::ButtonColor::Blue;
  question.ResultCallback = {this, [this, type](ConfirmationPopup::Result result) {
                               if (result == ConfirmationPopup::Result::LeftButtonClicked) {
                                 return OnSummonButtonTapInternal(type, false);
                               }
                               CloseReveal();
                             }};
  Open(std::move(question));
}

// Closes the reveal of the last summon, as if the player had accepted the heroes.
void SummonPreviewScreen::CloseReveal() {
  const auto reveal = Services().PanelsManager()->GetVisiblePanelByType(PanelType::SummonAnimation);
  if (reveal) reveal->PanelBehaviour()->Close();
  SetQuestBannersActive(true);
}

void SummonPreviewScreen::RequestSummon(const Offer& offer) {
  Net::SummonHeroRequest::Arguments summon;
  summon.SummonId = Slot().Id();
  summon.SummonSize = offer.Size;
  summon.CurrencyId = offer.ItemId;
  const auto& event = Slot().EventData();
  if (event && event->IsActive(Services().ProjectedServerTime())) summon.EventId = event->Id();
  if (Slot().Type() == SummonType::Elemental) {
    summon.ExpectedColor = Base::EnumText(Slot().ElementalSummonColor());
  }
  if (Slot().Type() == SummonType::Monthly) {
    summon.ExpectedHeroMonthId = Services().DataRoot()->WorldState().HeroOfTheMonthId();
  }
  SetQuestBannersActive(false);
  // This screen may be gone when the server answers. The new heroes are shown all the same.
  const Platform::Handle self = this;
  Brannick::Send<Net::SummonHeroRequest>(Services(), &Services(), summon)
      .Then([self](const FlatBuffersNetworkResponse& answer) { HandleRewardUpdate(self, answer); })
      .Else([self](const FlatBuffersNetworkResponse& answer) {
        SetQuestBannersActive(true);
        if (self) self->HandleAlertUpdate(answer);
      });
}

// An alert has already told the player the reason.
void SummonPreviewScreen::HandleAlertUpdate(const FlatBuffersNetworkResponse& answer) {
  if (answer.AlertType() == Tables::AlertType::EventEnded) {
    Open(MainScreenTabToOpenSetupConfig{MainScreenType::Summon});
  }
}

void SummonPreviewScreen::HandleRewardUpdate(const Platform::Handle<SummonPreviewScreen>& self,
                                             const FlatBuffersNetworkResponse& answer) {
  SummonedHeroes summoned = SummonedHeroes::From(answer);
  if (summoned.Heroes.empty()) {
    SetQuestBannersActive(true);
    return GLog::Error("Summoned heroes collection has no elements");
  }
  SummonAnimationScreenSetupConfig reveal;
  reveal.RewardedHeroes = std::move(summoned.Heroes);
  reveal.RewardedHeroOfTheMonth = summoned.HeroOfTheMonth;
  if (self) self->PrepareNextSummon(reveal);
  Reveal(std::move(reveal), self ? self->TutorialOnStartAnimation : nullptr);
}

void SummonPreviewScreen::PrepareNextSummon(SummonAnimationScreenSetupConfig& reveal) {
  PlayHeroVoiceOver(_currentHeroIndex, false);
  std::ranges::copy(reveal.RewardedHeroes, std::back_inserter(_newHeroes));
  reveal.SummonPreviewScreenConfig = _latestConfig;
  reveal.NextSummonButton = GetButtonData();
  reveal.OnClose = {this, [this] {
                      const auto heroes = std::exchange(_newHeroes, {});
                      if (_eventInfo) _eventInfo->StartAnimation(heroes);
                    }};
}

NextSummonButton::Config SummonPreviewScreen::GetButtonData() {
  using enum SummonButtonType;
  const auto has = [this](SummonButtonType type) { return HasEnoughCurrency(OfferOf(type)); };
  SummonButtonType next = _usedButtonType;
  if (next == Free || next == Currency2) next = has(Currency2) ? Currency2 : Currency1;
  if (next == Currency2X10 && !has(Currency2X10)) next = Currency1X10;
  const Offer offer = OfferOf(next);
  return {.Active = has(next),
          .OnClick = {this, [this, next] { OnSummonButtonTapInternal(next, true); }},
          .TranslationTag = TagOf(next) + "_NEXT",
          .TextFormat = offer.Size == 10 ? "{0} {1}" : "{0}",
          .IsMultiSummon = offer.Size == 10,
          .Currency = CurrencyOf(offer),
          .Price = offer.Price};
}

void SummonPreviewScreen::OnHintButtonClick() {
  if (!_latestConfig.Data) return;
  const auto loot = Services().DataRoot()->Loots().Find(Slot().PossibleLootId());
  if (!loot) return;
  StarChancesTooltip::Chances chances;
  for (const auto& row : loot->Data().Collection()) {
    const auto hero = Services().DataRoot()->HeroesTemplates().GetOrDefault(row.HeroId(), true);
    chances[hero->Data().StarsMin()] += row.Chance();
  }
  _starChances->Show(chances, Slot().Entity().HeroOfTheMonthChance());
}

void SummonPreviewScreen::Describe(Platform::Fields& fields) {
  PanelOf::Describe(fields);
  fields(FIELDS(_header, _description, _heroes, _visiblePart, _stats, _skillIconTooltip,
                _starChances, _eventInfo, _mainCurrencyBar, _secondCurrencyBar, _addGemsSwitch,
                _summonText, _multiSummonText, _summonShardsText, _summonShardsX10Text,
                _summonButtonStateSwitch, _summonX10ButtonStateSwitch, _summonBrightSwitch,
                _summonX10BrightSwitch, _summonBadge, _summonX10Badge));
  fields.Press("OnSummonButtonTap", &SummonPreviewScreen::OnSummonButtonTap);
  fields.Press("OnFreeSummonButtonTap", &SummonPreviewScreen::OnFreeSummonButtonTap);
  fields.Press("OnShardsSummonButtonTap", &SummonPreviewScreen::OnShardsSummonButtonTap);
  fields.Press("OnMultiSummonButtonTap", &SummonPreviewScreen::OnMultiSummonButtonTap);
  fields.Press("OnShardsSummonX10ButtonTap", &SummonPreviewScreen::OnShardsSummonX10ButtonTap);
  fields.Press("OnHintButtonClick", &SummonPreviewScreen::OnHintButtonClick);
  fields.Press("OnClickAddGems", &SummonPreviewScreen::OnClickAddGems);
}

const Platform::Registered<SummonScreenHeroCardBehaviour, SummonScreenHeroSlotGridCollectionSlot,
                           SummonPreviewScreen>
    registered;
const Platform::Registered<SummonScreenHeroSlotGridCollection> heroes(
    "SummonScreenHeroSlotGridCollection");
const Scripting::HostType<SummonPreviewScreen> scripted =
    Scripting::HostType<SummonPreviewScreen>("Brannick.Vantic",
                                             "Brannick.Vantic.UI.General.SummonPreviewScreen")
        .Property(
            "TutorialOnStartAnimation",
            [](SummonPreviewScreen& screen) { return bool{screen.TutorialOnStartAnimation}; },
            [](SummonPreviewScreen& screen, Base::Callback<void()> action) {
              screen.TutorialOnStartAnimation = std::move(action);
            });

}  // namespace
}  // namespace Brannick::Ui
