#include <algorithm>
#include <cmath>
#include <map>

#include "app/contract/main_screen.h"
#include "app/contract/panel_instance.h"
#include "app/contract/screen_place.h"
#include "app/contract/service_locator.h"
#include "app/contract/tutorials.h"
#include "base/format.h"
#include "data/root/data_root.h"
#include "data/root/projected_server_time.h"
#include "data/tables/player/player.h"
#include "data/tables/player/server_state.h"
#include "framework/core/engine/ostrel_image.h"
#include "framework/core/threading/coroutine_runner.h"
#include "model/events/summon_event.h"
#include "model/heroes/hero_sounds.h"
#include "model/heroes/hero_template.h"
#include "model/items/currencies.h"
#include "model/items/loots.h"
#include "model/player/current_player.h"
#include "model/player/current_player_services.h"
#include "model/summons/summons.h"
#include "model/texts/localization.h"
#include "net/requests/hero_requests.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/label.h"
#include "screens/summons/summon_event_info.h"
#include "screens/summons/summon_reveal.h"
#include "scripting/host_type.h"
#include "services/log/glog.h"
#include "ui/cards/heroes/hero_card.h"
#include "ui/cards/heroes/hero_card_extensions.h"
#include "ui/cards/screens.h"
#include "ui/toolkit/badges/badge_actions.h"
#include "ui/toolkit/badges/collect_badge.h"
#include "ui/toolkit/currencies/currency_bar.h"
#include "ui/toolkit/heroes/hero_cards.h"
#include "ui/toolkit/heroes/hero_skeleton_graphic_loader.h"
#include "ui/toolkit/labels/generic_timer_behaviour.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/lists/grid_collection.h"
#include "ui/toolkit/popups/confirmation_popup.h"
#include "ui/toolkit/scrolling/scroll_rect_ex.h"
#include "ui/toolkit/scrolling/scroll_rect_snap.h"
#include "ui/toolkit/switches/multi_switch.h"
#include "ui/toolkit/tutorials/tutorial_tag.h"

namespace Brannick::Ui {
namespace {

using Model::SummonTimerType;
using Model::SummonType;
using SlotPointer = std::shared_ptr<Model::SummonSlotData>;

constexpr float Neighbours = 110;  // units of the heroes beside the middle one

Model::PlayerSummonsCollection& Summons() {
  return SceneObject::Services().CurrentPlayer()->SummonsCollection();
}

bool IsFreeNow() {
  return SceneObject::Services().DataRoot()->CurrentPlayer().Get().NextSummonDailyTs() <
         SceneObject::Services().ProjectedServerTime()->GetTimeSeconds();
}

void LoadPicture(const Platform::Handle<Ostrel::Vantic::OstrelImage>& image, uint64_t file) {
  auto* const assets = SceneObject::Services().AssetsLoader();
  if (!image) return;
  image->Object().SetActive(file != 0);
  if (file != 0 && assets) image->LoadAssetAsync(*assets, file);
}

// One way to summon heroes, on the tab.
class SummonCardInstanceBehaviour : public BasicGridCollectionSlot<Model::SummonSlotData> {
 public:
  SummonType Type() const { return Item()->Type(); }

  void OnCardSelected() {
    const SlotPointer& slot = Item();
    if (!slot) return GLog::Error("Summon card has a null SummonSlotData", this);
    if (slot->Type() == SummonType::Monthly) {
      PreviewHeroTemplateConfig preview;
      preview.Hero = slot->MonthlyHero();
      preview.TitleText = Services().Localization()->Translate(
          "T_MONTHLY_SUMMON_POSSIBLE_DRAWS", {int{IsHeroOfTheMonthAvailable()}, 1});
      return Open(std::move(preview));
    }
    if (slot->ExampleHeroes().empty()) {
      return GLog::Error("Summon slot does not have any example heroes assigned", this);
    }
    Open(SummonPreviewScreenSetupConfig{slot});
  }
  void OnPanelShow() {
    if (_eventInfo && Item()) _eventInfo->Setup(Item()->EventData());
  }

  void Describe(Platform::Fields& fields) override {
    BasicGridCollectionSlot::Describe(fields);
    fields(FIELDS(_cardBackGround, _summonTitle, _summonDescription, _badge, _eventInfo));
    fields.SwitchOf<SummonType>(FIELDS(_typeSwitch));
    fields(FIELDS(_monthlyHeroAvailableText, _freeMultiSwitch, _stars, _timer));
    fields.SwitchOf<SummonTimerType>(FIELDS(_timerLabelMultiSwitch));
    fields.Press("OnCardSelected", &SummonCardInstanceBehaviour::OnCardSelected);
  }

 protected:
  void SetupItem(const ConfigPointer&, const ItemPointer& slot) override {
    if (auto* const tag = Object().Get<TutorialTag>()) tag->SetupTag(std::to_string(slot->Id()));
    _typeSwitch->SetState(slot->Type());
    if (!slot->Title().empty()) _summonTitle->SetText(slot->Title());
    _summonDescription->SetText(slot->Description());
    const uint64_t banner = slot->Type() == SummonType::Monthly
                                ? slot->MonthlyHeroBackgroundFileId()
                            : slot->Type() == SummonType::Elemental ? slot->ElementalBannerFileId()
                                                                    : slot->Entity().BannerFile();
    LoadPicture(_cardBackGround, banner);
    const bool isMonthly = slot->Type() == SummonType::Monthly;
    _stars->Object().SetActive(isMonthly);
    if (isMonthly) _stars->Setup(static_cast<uint8_t>(slot->MonthlyStars()));
    _monthlyHeroAvailableText->Object().SetActive(isMonthly);
    _monthlyHeroAvailableText->SetText({int{IsHeroOfTheMonthAvailable()}, 1});
    SetupTimer();
    SetupBadge();
    OnPanelShow();
  }

 private:
  static bool IsHeroOfTheMonthAvailable() {
    return Services().DataRoot()->CurrentPlayer().Get().IsHeroOfTheMonthAvailable();
  }
  void SetupTimer() {
    const SummonTimerType type = Item()->TimerType();
    const bool isDaily = Type() == SummonType::Daily;
    _freeMultiSwitch->SetState(isDaily && type == SummonTimerType::Inactive);
    _timerLabelMultiSwitch->SetState(type);
    if (type == SummonTimerType::Inactive) return _timer->HideTimer();
    _timer->SetTimer(static_cast<double>(Item()->TimerEndValue()), {this, [this, isDaily] {
                                                                      if (!isDaily) return;
                                                                      Item()->UpdateTimerType();
                                                                      SetupTimer();
                                                                    }});
  }
  void SetupBadge() {
    const auto canSummon = [this] {
      const auto& badges = *Services().BadgeActions();
      return badges.HaveRequiredShardsToSummon(Type()) ||
             (Type() == SummonType::Daily && badges.IsDailySummonForFreeReady());
    };
    _badge->Setup(CollectBadge::Config{.Events = Services().BadgeActions()->SummonEvents(),
                                       .DoneDelegate = {this, canSummon}});
  }

  Platform::Handle<Ostrel::Vantic::OstrelImage> _cardBackGround;
  Platform::Handle<Platform::Label> _summonTitle;
  Platform::Handle<Platform::Label> _summonDescription;
  Platform::Handle<CollectBadge> _badge;
  Platform::Handle<SummonEventInfo> _eventInfo;
  Platform::Handle<MultiSwitch> _typeSwitch;
  Platform::Handle<TextSetter> _monthlyHeroAvailableText;
  Platform::Handle<MultiSwitch> _freeMultiSwitch;
  Platform::Handle<HeroStars> _stars;
  Platform::Handle<GenericTimerBehaviour> _timer;
  Platform::Handle<MultiSwitch> _timerLabelMultiSwitch;
};
using SummonCardGridCollection = ShortCollectionOf<SummonCardInstanceBehaviour>;

// The main screen's tab: a banner for each summon.
class SummonScreenPanel : public MainScreenTab {
 public:
  void ReSpawnSlots() {
    if (!ServiceLocator()) return;
    auto slots = Summons().AllSummons();
    const auto isSame = [](const SlotPointer& a, const SlotPointer& b) { return a->IsSameAs(*b); };
    if (std::ranges::equal(slots, _shown, isSame)) return;
    _shown = slots;
    _cards->Setup(std::move(slots));
  }
  void OnMainScreenShown() override {
    for (auto* const card : Cards())
      card->OnPanelShow();
  }
  std::vector<SummonCardInstanceBehaviour*> Cards() const {
    return _cards->Object().GetAllBelow<SummonCardInstanceBehaviour>();
  }
  // For tutorials.
  void ScrollTo(float position) { _scroll->SetNormalizedPosition({0, position}); }
  void SetScrollEnabled(bool isEnabled) {
    _isScrollEnabled = isEnabled;
    _scrollValue = _scroll->NormalizedPosition();
  }
  void OnScrollValueChanged(Platform::Vector2) {
    const auto* const tutorials = ServiceLocator() ? Services().TutorialManager() : nullptr;
    if (_isScrollEnabled || !tutorials || !tutorials->IsAnyTutorialActive()) return;
    _scroll->SetNormalizedPosition(_scrollValue);
  }

  void Describe(Platform::Fields& fields) override {
    MainScreenTab::Describe(fields);
    fields(FIELDS(_cards, _scroll));
    fields.Call("ScrollTo", &SummonScreenPanel::ScrollTo);
    fields.Call("SetScrollEnabled", &SummonScreenPanel::SetScrollEnabled);
    fields.Call("OnScrollValueChanged", &SummonScreenPanel::OnScrollValueChanged, _scroll,
                "_onPositionChanged");
  }

 protected:
  void CustomOnEnable() override {
    MainScreenTab::CustomOnEnable();
    if (!ServiceLocator()) return;
    Summons().DataUpdatedEvent.SubscribeOnceAsWeak({this, [this](const auto&) { ReSpawnSlots(); }});
    ReSpawnSlots();
  }

 private:
  Platform::Handle<SummonCardGridCollection> _cards;
  Platform::Handle<ScrollRectEx> _scroll;

  // At run time.
  std::vector<SlotPointer> _shown;
  bool _isScrollEnabled = true;
  Platform::Vector2 _scrollValue;  // where a tutorial holds it
};
const Scripting::HostType<SummonScreenPanel> scriptedTab =
    Scripting::HostType<SummonScreenPanel>("Brannick.Vantic",
                                           "Brannick.Vantic.UI.General.SummonScreenPanel")
        .Method("ScrollTo", &SummonScreenPanel::ScrollTo)
        .Method("SetScrollEnabled", &SummonScreenPanel::SetScrollEnabled);

// Leads quests straight into a summon.
class SummonScreenNavigator : public QuestPlaceNavigator {
 public:
  void NavigateTo(Tables::QuestPlace place) override {
    const auto type = place == Tables::QuestPlace::SummonDaily  ? SummonType::Daily
                      : place == Tables::QuestPlace::SummonEpic ? SummonType::Epic
                                                                : SummonType::None;
    if (type == SummonType::None) return LogNotSupportedQuestPlace(place);
    for (auto* const card : Object().Get<SummonScreenPanel>()->Cards()) {
      if (card->Type() == type) return card->OnCardSelected();
    }
  }
};

// A hero whom a summon may bring, in the row of all of them.
struct SummonScreenHeroSlot {
  HeroTemplatePointer Hero;
  int32_t Index = 0;
};
class SummonScreenHeroCardBehaviour : public BasicGridCollectionSlot<SummonScreenHeroSlot> {
 public:
  void OnTapped() {
    if (const auto tell = _onTapped) tell(Item()->Index);
  }
  void SetOnTapped(std::function<void(int32_t)> onTapped) { _onTapped = std::move(onTapped); }
  // The one in the middle is in the light.
  void SetChosen(bool isChosen) { _chosenSwitch->SetState(isChosen); }
  int32_t Index() const { return Item() ? Item()->Index : -1; }
  void Describe(Platform::Fields& fields) override {
    BasicGridCollectionSlot::Describe(fields);
    fields(FIELDS(_skeleton, _heroImage, _chosenSwitch));
    fields.Press("OnTapped", &SummonScreenHeroCardBehaviour::OnTapped);
  }

 protected:
  void SetupItem(const ConfigPointer&, const ItemPointer& item) override {
    _skeleton->LoadHero(item->Hero->Data().Id(), _heroImage.Get());
  }

 private:
  Platform::Handle<HeroSkeletonGraphicLoader> _skeleton;
  Platform::Handle<Ostrel::Vantic::OstrelImage> _heroImage;
  Platform::Handle<MultiSwitch> _chosenSwitch;

  // At run time.
  std::function<void(int32_t)> _onTapped;
};
using SummonHeroesGridCollection = CollectionOf<SummonScreenHeroCardBehaviour>;

// How likely heroes of so many stars are.
class StarChancesEntry : public SceneObject {
 public:
  void Setup(uint8_t stars, float chance) {
    _stars->Setup(stars);
    _chancesText->SetText({chance});
  }
  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields(FIELDS(_stars, _chancesText));
  }

 private:
  Platform::Handle<HeroStars> _stars;
  Platform::Handle<TextSetter> _chancesText;
};
class StarChancesTooltip : public SceneObject {
 public:
  using Chances = std::map<uint8_t, double>;
  static constexpr uint8_t HERO_OF_THE_MONTH_STARS = 5;

  // In parts of 1; they are shown so that they make a hundred percent.
  void Show(const Chances& chances, float bonusChance) {
    std::vector<std::pair<uint8_t, double>> percents;
    double sum = 0;
    for (const auto& [stars, chance] : chances) {
      if (std::abs(chance) < 1e-9) continue;
      percents.emplace_back(stars, std::nearbyint(chance * 1000) / 10);
      sum += percents.back().second;
    }
    if (percents.empty()) return;
    percents.front().second = std::nearbyint((percents.front().second + 100 - sum) * 10) / 10;
    _activeSwitch->SetState(true);
    for (size_t i = 0; i < _entries.size(); ++i) {
      _entries[i]->Object().SetActive(i < percents.size());
      if (i >= percents.size()) continue;
      _entries[i]->Setup(percents[i].first, static_cast<float>(percents[i].second));
    }
    _bonusDrawEntry->Setup(HERO_OF_THE_MONTH_STARS, bonusChance);
    _bonusDrawSwitch->SetState(bonusChance != 0);
  }
  void Close() { _activeSwitch->SetState(false); }

  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields(FIELDS(_activeSwitch, _entries, _bonusDrawEntry, _bonusDrawSwitch));
    fields.Press("Close", &StarChancesTooltip::Close);
  }

 private:
  Platform::Handle<MultiSwitch> _activeSwitch;
  std::vector<Platform::Handle<StarChancesEntry>> _entries;
  Platform::Handle<StarChancesEntry> _bonusDrawEntry;
  Platform::Handle<MultiSwitch> _bonusDrawSwitch;
};

// Whom a summon can give, and what it costs.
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

  void OnSummonButtonTap() { OnSummonButtonTapInternal(_singleType, true); }
  void OnMultiSummonButtonTap() { OnSummonButtonTapInternal(_multiType, true); }
  void OnHintButtonClick();
  void OnClickAddGems() { Open(NavigateToGemsShopSectionConfig()); }
  void Close() override {
    SpeakOf(nullptr);
    PanelOf::Close();
  }

  void Describe(Platform::Fields& fields) override;

  std::function<void()> TutorialOnStartAnimation;

 protected:
  void CustomAwake() override;
  void Setup(SummonPreviewScreenSetupConfig& config) override;
  void CustomOnDisable() override {
    SpeakOf(nullptr);
    PanelOf::CustomOnDisable();
  }

 private:
  // What one of the buttons asks for.
  struct Offer {
    uint16_t ItemId = 0;
    uint32_t Price = 0;
    int32_t Size = 1;
  };
  Offer OfferOf(SummonButtonType type) const;
  const Tables::StaticSummonEntity& Entity() const { return _slot->Entity(); }
  bool HasEnoughCurrency(const Offer& offer) const {
    return offer.ItemId != 0 &&
           Services().Currencies()->HasEnoughCurrency(offer.Price, CurrencyOf(offer));
  }
  static Model::CurrencyType CurrencyOf(const Offer& offer) {
    return Services().Currencies()->GetCurrencyType(offer.ItemId);
  }
  std::string TagOf(SummonButtonType type) const;

  void SetupButtons();
  void ShowButton(SummonButtonType type, const Platform::Handle<TextSetter>& text,
                  const Platform::Handle<MultiSwitch>& look);
  void SetupCurrenciesBars();
  void OnSummonButtonTapInternal(SummonButtonType type, bool showPopupOnUsingGems);
  void ShowConfirmationOnSummonWithGems(const Offer& offer, SummonButtonType type);
  void RequestSummon(const Offer& offer);
  void HandleRewardUpdate();
  NextSummonButton::Config GetButtonData();

  void OnTapped(int32_t index);
  void SetSelectedHero(int32_t index);
  void SpeakOf(const HeroTemplatePointer& hero);

  Platform::Handle<Platform::Label> _header;
  Platform::Handle<Platform::Label> _description;
  Platform::Handle<SummonHeroesGridCollection> _heroes;
  Platform::Handle<HeroInstanceCardBehaviour> _stats;
  Platform::Handle<StarChancesTooltip> _starChances;
  Platform::Handle<SummonEventInfoAnimated> _eventInfo;
  Platform::Handle<CurrencyBar> _mainCurrencyBar;
  Platform::Handle<CurrencyBar> _secondCurrencyBar;
  Platform::Handle<TextSetter> _summonText;
  Platform::Handle<TextSetter> _multiSummonText;
  Platform::Handle<MultiSwitch> _summonButtonStateSwitch;
  Platform::Handle<MultiSwitch> _summonX10ButtonStateSwitch;

  // At run time.
  SlotPointer _slot;
  int32_t _currentHeroIndex = -1;
  std::optional<Model::HeroSounds> _voice;
  SummonButtonType _singleType = SummonButtonType::Currency1;
  SummonButtonType _multiType = SummonButtonType::Currency1X10;
  SummonButtonType _usedButtonType = SummonButtonType::Currency1;
  bool _scrollsUsed = false;
  int32_t _previousAmount = 0;
  Platform::RoutineHandle _untilFree;
};

void SummonPreviewScreen::CustomAwake() {
  PanelOf::CustomAwake();
  Services().DataRoot()->DataUpdatedEvent.SubscribeOnceAsWeak({this,
                                                               [this](const auto&) {
                                                                 if (_slot) SetupButtons();
                                                               }},
                                                              true);
  _heroes->Grid()
      ->ShowPages(Neighbours)
      .TargetIndexChangedEvent.Add(
          {this, [this](int) { SetSelectedHero(_heroes->Grid()->GetCurrentElementIndex()); }});
  _heroes->SetupGridItemEvent.Add({this, [this](const auto&, auto& slot, int) {
                                     auto& hero = static_cast<SummonScreenHeroCardBehaviour&>(slot);
                                     hero.SetChosen(hero.Index() == _currentHeroIndex);
                                     hero.SetOnTapped([this](int32_t index) { OnTapped(index); });
                                   }});
}

void SummonPreviewScreen::OnTapped(int32_t index) {
  if (index != _currentHeroIndex) return _heroes->Grid()->Snap(index, false);
  PreviewHeroTemplateConfig preview;
  preview.Hero = _slot->ExampleHeroes()[index];
  Open(std::move(preview));
}

void SummonPreviewScreen::Setup(SummonPreviewScreenSetupConfig& config) {
  if (!config.Data || config.Data->ExampleHeroes().empty()) return Close();
  _slot = config.Data;
  _scrollsUsed = false;
  _header->SetText(_slot->Title());
  _description->SetText(_slot->Description());
  SummonHeroesGridCollection::Items heroes;
  for (const auto& hero : _slot->ExampleHeroes()) {
    heroes.push_back(std::make_shared<SummonScreenHeroSlot>(
        SummonScreenHeroSlot{hero, static_cast<int32_t>(heroes.size())}));
  }
  _heroes->Setup(std::move(heroes));
  _heroes->Grid()->Snap(0, true);
  _currentHeroIndex = -1;
  SetSelectedHero(0);
  SetupButtons();
  SetupCurrenciesBars();
  _starChances->Close();
  _eventInfo->Setup(_slot->EventData());
}

void SummonPreviewScreen::SetSelectedHero(int32_t index) {
  if (!_slot || std::exchange(_currentHeroIndex, index) == index) return;
  const auto& heroes = _slot->ExampleHeroes();
  if (index < 0 || static_cast<size_t>(index) >= heroes.size()) return;
  for (auto* const hero : _heroes->Object().GetAllBelow<SummonScreenHeroCardBehaviour>())
    hero->SetChosen(hero->Index() == index);
  _stats->Setup(heroes[index], LevelDisplayModeForHeroTemplate::First,
                StarsDisplayModeForHeroTemplate::MinStars);
  SpeakOf(heroes[index]);
}

// One at a time.
void SummonPreviewScreen::SpeakOf(const HeroTemplatePointer& hero) {
  auto* const audio = ServiceLocator() ? Services().AudioManager() : nullptr;
  if (!audio) return;
  if (_voice) _voice->StopHeroCardVoiceOver(*audio);
  _voice.reset();
  if (!hero) return;
  _voice.emplace(*Services().DataRoot(), hero->Data().Id(), uint16_t{0});
  _voice->PlayHeroCardVoiceOver(*audio);
}

SummonPreviewScreen::Offer SummonPreviewScreen::OfferOf(SummonButtonType type) const {
  const auto& row = Entity();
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

std::string SummonPreviewScreen::TagOf(SummonButtonType type) const {
  std::string name(Base::EnumName(_slot->Type()));
  std::ranges::transform(name, name.begin(), [](char c) { return c >= 'a' ? c - 'a' + 'A' : c; });
  const bool isShards =
      type == SummonButtonType::Currency2 || type == SummonButtonType::Currency2X10;
  const bool isMulti = OfferOf(type).Size == 10;
  return std::string(isMulti ? "B_MULTI_SUMMON_" : "B_SUMMON_") + (isShards ? "SHARDS_" : "") +
         name + "_BUTTON";
}

// The free summon first, then what the player has of the second currency.
void SummonPreviewScreen::SetupButtons() {
  const bool hasSecond = HasEnoughCurrency(OfferOf(SummonButtonType::Currency2));
  const bool isDaily = _slot->Type() == SummonType::Daily;
  _singleType = isDaily && IsFreeNow() ? SummonButtonType::Free
                : hasSecond && (isDaily || _slot->Type() == SummonType::Epic)
                    ? SummonButtonType::Currency2
                    : SummonButtonType::Currency1;
  _multiType = HasEnoughCurrency(OfferOf(SummonButtonType::Currency2X10))
                   ? SummonButtonType::Currency2X10
                   : SummonButtonType::Currency1X10;
  ShowButton(_singleType, _summonText, _summonButtonStateSwitch);
  std::exchange(_untilFree, {}).Stop();
  if (isDaily && _singleType != SummonButtonType::Free && Services().CoroutineRunner()) {
    _untilFree = Services().CoroutineRunner()->ScheduleWithTimestamp(
        [this] { SetupButtons(); },
        Services().DataRoot()->CurrentPlayer().Get().NextSummonDailyTs() + 1,
        Services().ProjectedServerTime(), this);
  }
  ShowButton(_multiType, _multiSummonText, _summonX10ButtonStateSwitch);
}

void SummonPreviewScreen::ShowButton(SummonButtonType type,
                                     const Platform::Handle<TextSetter>& text,
                                     const Platform::Handle<MultiSwitch>& look) {
  const Offer offer = OfferOf(type);
  const bool isFree = type == SummonButtonType::Free;
  // Gems lead to the shop; tokens that are missing can't be had here.
  const bool isDull =
      !isFree && !HasEnoughCurrency(offer) && CurrencyOf(offer) != Model::CurrencyType::Gems;
  look->SetState(isFree ? 1 : isDull ? 2 : 0);
  if (isFree) {
    text->Setup("B_SUMMON_FREE", "Free");
    return text->SetTextNoParams();
  }
  const std::string price = PriceText(CurrencyOf(offer), offer.Price);
  text->Setup(TagOf(type), offer.Size == 10 ? "{0}× {1}" : "{0}");
  text->SetText(offer.Size == 10 ? TextSetter::Parameters{10, price}
                                 : TextSetter::Parameters{price});
}

void SummonPreviewScreen::SetupCurrenciesBars() {
  using Model::CurrencyType;
  CurrencyType main = CurrencyOf(OfferOf(SummonButtonType::Currency1));
  CurrencyType second = CurrencyOf(OfferOf(SummonButtonType::Currency2));
  if (second == CurrencyType::Gems) std::swap(main, second);
  for (const auto& [bar, type] :
       {std::pair{&_mainCurrencyBar, main}, std::pair{&_secondCurrencyBar, second}}) {
    (*bar)->Object().SetActive(type != CurrencyType::Unknown);
    if (type != CurrencyType::Unknown) (*bar)->SetCurrencyType(type);
  }
}

void SummonPreviewScreen::OnSummonButtonTapInternal(SummonButtonType type,
                                                    bool showPopupOnUsingGems) {
  if (!_slot || !ServiceLocator()) return;
  _usedButtonType = type;
  const Offer offer = OfferOf(type);
  if (type == SummonButtonType::Free ? !IsFreeNow() : !HasEnoughCurrency(offer)) {
    if (type != SummonButtonType::Free) Toast("T_NOT_ENOUGH_CURRENCY");
    return;
  }
  if (!Summons().CheckIsSlotDataValid(*_slot)) {
    return Open(MainScreenTabToOpenSetupConfig{MainScreenType::Summon});
  }
  const bool isPaidWithGems =
      type != SummonButtonType::Free && CurrencyOf(offer) == Model::CurrencyType::Gems;
  if (showPopupOnUsingGems && isPaidWithGems && _scrollsUsed && offer.Size == _previousAmount) {
    return ShowConfirmationOnSummonWithGems(offer, type);
  }
  _scrollsUsed = !isPaidWithGems;
  _previousAmount = offer.Size;
  RequestSummon(offer);
}

void SummonPreviewScreen::ShowConfirmationOnSummonWithGems(const Offer& offer,
                                                           SummonButtonType type) {
  Model::Localization& texts = *Services().Localization();
  ConfirmationPopup::Config question;
  question.Text = texts.Translate("T_SUMMON_GEMS_CONFIRMATION");
  question.LeftButtonText = texts.Translate("T_SUMMON_GEMS_CONFIRMATION_ACCEPT", {offer.Price});
  question.LeftButtonColor = ConfirmationPopup::ButtonColor::Green;
  question.RightButtonText = texts.Translate("B_CANCEL");
  question.RightButtonColor = ConfirmationPopup::ButtonColor::Blue;
  question.ResultCallback = {this, [this, type](ConfirmationPopup::Result result) {
                               if (result == ConfirmationPopup::Result::LeftButtonClicked) {
                                 OnSummonButtonTapInternal(type, false);
                               }
                             }};
  Open(std::move(question));
}

void SummonPreviewScreen::RequestSummon(const Offer& offer) {
  Net::SummonHeroRequest::Arguments summon;
  summon.SummonId = _slot->Id();
  summon.SummonSize = offer.Size;
  summon.CurrencyId = offer.ItemId;
  const auto& event = _slot->EventData();
  if (event && event->IsActive(Services().ProjectedServerTime())) summon.EventId = event->Id();
  Data::DataRoot& data = *Services().DataRoot();
  if (_slot->Type() == SummonType::Elemental) {
    summon.ExpectedColor = Base::EnumText(data.CurrentPlayer().Get().SummonColor());
  }
  if (_slot->Type() == SummonType::Monthly) {
    summon.ExpectedHeroMonthId = data.WorldState().HeroOfTheMonthId();
  }
  ShowQuestBanners(false);
  Send<Net::SummonHeroRequest>(summon)
      .Then([this] { HandleRewardUpdate(); })
      .Else([this](const FlatBuffersNetworkResponse& answer) {
        ShowQuestBanners(true);
        if (answer.AlertType() == Tables::AlertType::EventEnded) {
          Open(MainScreenTabToOpenSetupConfig{MainScreenType::Summon});
        }
      });
}

void SummonPreviewScreen::HandleRewardUpdate() {
  SummonedHeroes summoned = SummonedHeroes::FromLastAnswer();
  if (summoned.Heroes.empty()) {
    ShowQuestBanners(true);
    return GLog::Error("Summoned heroes collection has no elements");
  }
  SummonAnimationScreenSetupConfig reveal;
  reveal.RewardedHeroes = std::move(summoned.Heroes);
  reveal.RewardedHeroOfTheMonth = summoned.HeroOfTheMonth;
  reveal.SummonPreviewScreenConfig = SummonPreviewScreenSetupConfig{_slot};
  reveal.Next = GetButtonData();
  reveal.OnClose = [self = Platform::Handle(this)] {
    if (self && self->_eventInfo) self->_eventInfo->StartAnimation();
  };
  Reveal(std::move(reveal));
  if (const auto tell = TutorialOnStartAnimation) tell();
}

NextSummonButton::Config SummonPreviewScreen::GetButtonData() {
  using enum SummonButtonType;
  const auto has = [this](SummonButtonType type) { return HasEnoughCurrency(OfferOf(type)); };
  SummonButtonType next = _usedButtonType;
  if (next == Free || next == Currency2) next = has(Currency2) ? Currency2 : Currency1;
  if (next == Currency2X10 && !has(Currency2X10)) next = Currency1X10;
  const Offer offer = OfferOf(next);
  return {.Active = has(next),
          .OnClick =
              [self = Platform::Handle(this), next] {
                if (self) self->OnSummonButtonTapInternal(next, true);
              },
          .TranslationTag = TagOf(next) + "_NEXT",
          .TextFormat = offer.Size == 10 ? "{0}× {1}" : "{0}",
          .IsMultiSummon = offer.Size == 10,
          .Currency = CurrencyOf(offer),
          .Price = offer.Price};
}

void SummonPreviewScreen::OnHintButtonClick() {
  if (!_slot) return;
  const auto loot = Services().DataRoot()->Loots().Find(_slot->PossibleLootId());
  if (!loot) return;
  StarChancesTooltip::Chances chances;
  for (const auto& row : loot->Data().Collection()) {
    const auto hero = Services().DataRoot()->HeroesTemplates().GetOrDefault(row.HeroId(), true);
    chances[hero->Data().StarsMin()] += row.Chance();
  }
  _starChances->Show(chances, Entity().HeroOfTheMonthChance());
}

void SummonPreviewScreen::Describe(Platform::Fields& fields) {
  PanelOf::Describe(fields);
  fields(FIELDS(_header, _description, _heroes, _stats, _starChances, _eventInfo, _mainCurrencyBar,
                _secondCurrencyBar, _summonText, _multiSummonText, _summonButtonStateSwitch,
                _summonX10ButtonStateSwitch));
  fields.Press("OnSummonButtonTap", &SummonPreviewScreen::OnSummonButtonTap);
  fields.Press("OnMultiSummonButtonTap", &SummonPreviewScreen::OnMultiSummonButtonTap);
  fields.Press("OnHintButtonClick", &SummonPreviewScreen::OnHintButtonClick);
  fields.Press("OnClickAddGems", &SummonPreviewScreen::OnClickAddGems);
}

const Platform::Registered<SummonCardInstanceBehaviour, SummonScreenPanel, SummonScreenNavigator,
                           SummonScreenHeroCardBehaviour, StarChancesEntry, StarChancesTooltip,
                           SummonPreviewScreen>
    registered;
const Platform::Registered<SummonCardGridCollection> cards("SummonCardGridCollection");
const Platform::Registered<SummonHeroesGridCollection> heroes("SummonHeroesGridCollection");
const PlacedOn<SummonScreenPanel> placed("SummonTab");

}  // namespace
}  // namespace Brannick::Ui
