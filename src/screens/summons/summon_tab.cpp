#include <algorithm>

#include "app/contract/main_screen.h"
#include "app/contract/screen_place.h"
#include "app/contract/service_locator.h"
#include "app/contract/tutorial_state.h"
#include "data/root/data_root.h"
#include "data/tables/player/player.h"
#include "framework/core/engine/ostrel_image.h"
#include "model/heroes/hero_template.h"
#include "model/player/current_player.h"
#include "model/player/current_player_services.h"
#include "model/summons/summons.h"
#include "model/texts/language_manager.h"
#include "model/texts/localization.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/label.h"
#include "platform/ui/rect_transform.h"
#include "screens/summons/summon_event_info.h"
#include "scripting/host_type.h"
#include "services/log/glog.h"
#include "ui/cards/screens.h"
#include "ui/toolkit/assets/show_file.h"
#include "ui/toolkit/badges/badge_actions.h"
#include "ui/toolkit/badges/collect_badge.h"
#include "ui/toolkit/heroes/hero_cards.h"
#include "ui/toolkit/labels/generic_timer_behaviour.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/scrolling/scroll_rect_ex.h"
#include "ui/toolkit/switches/multi_switch.h"
#include "ui/toolkit/tutorials/tutorial_tag.h"

// The tab of the main screen with a card for each summon.
namespace Brannick::Ui {
namespace {

using Model::SummonTimerType;
using Model::SummonType;
using SlotPointer = std::shared_ptr<Model::SummonSlotData>;

// Counts down to the next free summon, or until a summon gives other heroes.
class TimerBehaviour : public SceneObject {
 public:
  void SetupTimer(SummonTimerType type, int64_t endTime, Base::Callback<void()> onEnded) {
    _timerLabelMultiSwitch->SetState(type);
    if (type == SummonTimerType::Inactive) return _timer->HideTimer();
    _timer->SetTimer(static_cast<double>(endTime), std::move(onEnded));
  }
  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields(FIELDS(_timer, _timerLabelMultiSwitch));
  }

 private:
  Platform::Handle<MultiSwitch> _timerLabelMultiSwitch;
  Platform::Handle<GenericTimerBehaviour> _timer;
};

class SummonScreenPanel;

// The card of one summon.
class SummonCardInstanceBehaviour : public SceneObject {
 public:
  void Setup(const SlotPointer& data, SummonScreenPanel* summonScreen);
  SummonType Type() const { return _data->Type(); }
  bool HasSameData(const SlotPointer& data) const {
    return _data && data ? _data->IsSameAs(*data) : _data == data;
  }
  void OnCardSelected();
  void OnPanelShow() { _eventInfo->Setup(_data->EventData()); }
  void SetupTexts();
  void Describe(Platform::Fields& fields) override;

 private:
  void SetupBanner(uint64_t file);
  void SetupElementalPart();
  void SetupMonthlyPart();
  void SetupTimer();
  void SetupBadge();
  void ShowAvailability();
  void OnCountdownCompleted();

  Platform::Handle<Ostrel::Vantic::OstrelImage> _cardBackGround;
  Platform::Handle<Platform::Label> _summonTitle;
  Platform::Handle<Platform::Label> _summonDescription;
  Platform::Handle<CollectBadge> _badge;
  Platform::Handle<SummonEventInfo> _eventInfo;
  Platform::Handle<MultiSwitch> _elementalSummonBroadcast;
  Platform::Handle<MultiSwitch> _monthlyHeroRoot;
  Platform::Handle<TextSetter> _monthlyHeroAvailableText;
  Platform::Handle<MultiSwitch> _freeMultiSwitch;
  Platform::Handle<HeroStars> _stars;
  Platform::Handle<TimerBehaviour> _timer;

  // Set at run time, not by layouts.
  SlotPointer _data;
  Platform::Handle<SummonScreenPanel> _summonScreen;
};
using Cards = std::vector<Platform::Handle<SummonCardInstanceBehaviour>>;

// Opens a summon for quests that lead there.
class SummonScreenNavigator : public QuestPlaceNavigator {
 public:
  void Setup(const Cards& cards) {
    _dailySummonOpeningAction = OpeningOf(cards, SummonType::Daily);
    _epicSummonOpeningAction = OpeningOf(cards, SummonType::Epic);
  }
  void NavigateTo(Tables::QuestPlace place) override {
    const bool isDaily = place == Tables::QuestPlace::SummonDaily;
    if (!isDaily && place != Tables::QuestPlace::SummonEpic) {
      return LogNotSupportedQuestPlace(place);
    }
    const auto open = isDaily ? _dailySummonOpeningAction : _epicSummonOpeningAction;
    if (open) open();
  }

 private:
  static Base::Callback<void()> OpeningOf(const Cards& cards, SummonType type) {
    const auto found = std::ranges::find_if(
        cards, [type](const auto& each) { return each && each->Type() == type; });
    if (found == cards.end()) return {};
    return [card = *found] {
      if (card) card->OnCardSelected();
    };
  }

  // Set at run time, not by layouts.
  Base::Callback<void()> _dailySummonOpeningAction;
  Base::Callback<void()> _epicSummonOpeningAction;
};

class SummonScreenPanel : public MainScreenTab {
 public:
  void ReSpawnSlots() {
    const auto slots = Services().CurrentPlayer()->SummonsCollection().AllSummons();
    if (IsSameData(slots)) {
      // Updates the texts, because the server may have sent the same data in another language.
      for (const auto& card : _instantiatedCards)
        card->SetupTexts();
      return;
    }
    ClearSlots();
    for (const SlotPointer& slot : slots) {
      auto& card = Copy(*_card, &_cardsParent->Object());
      card.Object().SetActive(true);
      card.Setup(slot, this);
      _instantiatedCards.emplace_back(&card);
    }
    _navigator->Setup(_instantiatedCards);
  }
  void OnMainScreenShown() override {
    for (const auto& card : _instantiatedCards)
      card->OnPanelShow();
  }

  static bool IsHeroOfTheMonthAvailable() {
    return Services().DataRoot()->CurrentPlayer().Get().IsHeroOfTheMonthAvailable();
  }
  void ShowHeroPreview(const HeroTemplatePointer& hero) const {
    PreviewHeroTemplateConfig preview;
    preview.Hero = hero;
    preview.TitleText = Services().Localization()->Translate("T_MONTHLY_SUMMON_POSSIBLE_DRAWS",
                                                             {int{IsHeroOfTheMonthAvailable()}, 1});
    Open(std::move(preview));
  }

  // This function and the next one are for tutorials.
  void ScrollTo(float position) { _scroll->SetNormalizedPosition({0, position}); }
  void SetScrollEnabled(bool isEnabled) {
    _scrollEnabled = isEnabled;
    _scrollValue = _scroll->NormalizedPosition();
  }
  void OnScrollValueChanged(Platform::Vector2) {
    if (_scrollEnabled || !IsTutorialActive(Services())) return;
    _scroll->SetNormalizedPosition(_scrollValue);
  }

  void Describe(Platform::Fields& fields) override {
    MainScreenTab::Describe(fields);
    fields(FIELDS(_scroll));
    fields.Template(FIELDS(_card));
    fields.Rows(FIELDS(_cardsParent));
    fields.SameObject(FIELDS(_navigator));
    fields.Call("ScrollTo", &SummonScreenPanel::ScrollTo);
    fields.Call("SetScrollEnabled", &SummonScreenPanel::SetScrollEnabled);
    fields.Call("OnScrollValueChanged", &SummonScreenPanel::OnScrollValueChanged, _scroll,
                "_onPositionChanged");
  }

 protected:
  void CustomOnEnable() override {
    MainScreenTab::CustomOnEnable();
    Services().CurrentPlayer()->SummonsCollection().DataUpdatedEvent.SubscribeOnceAsWeak(
        {this, [this](const auto&) { ReSpawnSlots(); }});
    const auto translate = [this](const auto&) {
      ClearSlots();
      ReSpawnSlots();
    };
    Services().LanguageManager()->LanguageChangedEvent.SubscribeOnceAsWeak({this, translate});
    ReSpawnSlots();
  }

 private:
  bool IsSameData(const std::vector<SlotPointer>& slots) const {
    return std::ranges::equal(
        _instantiatedCards, slots,
        [](const auto& card, const SlotPointer& slot) { return card->HasSameData(slot); });
  }
  void ClearSlots() {
    for (const auto& card : std::exchange(_instantiatedCards, {}))
      Destroy(&card->Object());
  }

  Platform::Handle<ScrollRectEx> _scroll;
  Platform::Handle<SummonCardInstanceBehaviour> _card;     // copied for each summon
  Platform::Handle<Platform::RectTransform> _cardsParent;  // the parent of the copies
  Platform::Handle<SummonScreenNavigator> _navigator;

  // Set at run time, not by layouts.
  Cards _instantiatedCards;
  bool _scrollEnabled = true;
  Platform::Vector2 _scrollValue;  // where a tutorial holds the list
};

void SummonCardInstanceBehaviour::Setup(const SlotPointer& data, SummonScreenPanel* summonScreen) {
  _data = data;
  _summonScreen = summonScreen;
  if (auto* const tag = Object().Get<TutorialTag>()) tag->SetupTag(std::to_string(data->Id()));
  SetupTexts();
  Services().LanguageManager()->LanguageChangedEvent.SubscribeOnceAsWeak(
      {this, [this](const auto&) { SetupTexts(); }});
  SetupBanner(data->Entity().BannerFile());
  SetupElementalPart();
  SetupMonthlyPart();
  SetupTimer();
  SetupBadge();
  OnPanelShow();
}

void SummonCardInstanceBehaviour::SetupTexts() {
  const std::string title = _data->Title();
  const std::string description = _data->Description();
  if (!title.empty()) _summonTitle->SetText(title);
  if (!description.empty()) _summonDescription->SetText(description);
}

void SummonCardInstanceBehaviour::SetupBanner(uint64_t file) {
  _cardBackGround->Object().SetActive(file != 0);
  ShowFile(*_cardBackGround, file);
}

void SummonCardInstanceBehaviour::SetupElementalPart() {
  const bool isElemental = Type() == SummonType::Elemental;
  _elementalSummonBroadcast->SetState(isElemental ? _data->ElementalSummonColor()
                                                  : Tables::HeroColor::None);
  if (isElemental) SetupBanner(_data->ElementalBannerFileId());
}

// Loads the hero's figure and voice in advance, so that a tap on his card shows him at once.
void PreloadHero(const Model::HeroTemplate& hero) {
  PreloadFile(hero.Data().BodyFile());
  for (const uint64_t sound : hero.GetAllSoundFiles())
    PreloadFile(sound);
}

void SummonCardInstanceBehaviour::SetupMonthlyPart() {
  const bool isMonthly = Type() == SummonType::Monthly;
  _monthlyHeroRoot->SetState(isMonthly);
  if (!isMonthly) return;
  SetupBanner(_data->MonthlyHeroBackgroundFileId());
  _stars->Setup(static_cast<uint8_t>(_data->MonthlyStars()));
  if (_data->MonthlyHero()) PreloadHero(*_data->MonthlyHero());
  ShowAvailability();
  Services().DataRoot()->CurrentPlayer().CurrentPlayerStateChangedEvent.SubscribeOnceAsWeak(
      {this, [this](const auto&) { ShowAvailability(); }});
}

void SummonCardInstanceBehaviour::ShowAvailability() {
  _monthlyHeroAvailableText->SetText({int{SummonScreenPanel::IsHeroOfTheMonthAvailable()}, 1});
}

void SummonCardInstanceBehaviour::SetupTimer() {
  const SummonTimerType type = _data->TimerType();
  // While no summon is free, state 2 shows a picture of friends in place of the button.
  _freeMultiSwitch->SetState(Type() != SummonType::Daily         ? 0
                             : type == SummonTimerType::Inactive ? 1
                                                                 : 2);
  _timer->SetupTimer(type, _data->TimerEndValue(),
                     {this, &SummonCardInstanceBehaviour::OnCountdownCompleted});
}

// Updates the card of the daily summon. The cards of other summons change when the server sends new
// data.
void SummonCardInstanceBehaviour::OnCountdownCompleted() {
  if (Type() == SummonType::Daily) SetupTimer();
}

void SummonCardInstanceBehaviour::SetupBadge() {
  const auto canSummon = [this] {
    const auto& badges = *Services().BadgeActions();
    return badges.HaveRequiredShardsToSummon(Type()) ||
           (Type() == SummonType::Daily && badges.IsDailySummonForFreeReady());
  };
  _badge->Setup(CollectBadge::Config{.Events = Services().BadgeActions()->SummonEvents(),
                                     .DoneDelegate = {this, canSummon}});
}

void SummonCardInstanceBehaviour::OnCardSelected() {
  if (!_data) return GLog::Error("Summon card has a null SummonSlotData", this);
  if (Type() == SummonType::Monthly) return _summonScreen->ShowHeroPreview(_data->MonthlyHero());
  if (_data->ExampleHeroes().empty()) {
    return GLog::Error("Summon slot does not have any example heroes assigned", this);
  }
  Open(SummonPreviewScreenSetupConfig{_data});
}

void SummonCardInstanceBehaviour::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_cardBackGround, _summonTitle, _summonDescription, _badge, _eventInfo,
                _elementalSummonBroadcast, _monthlyHeroRoot, _monthlyHeroAvailableText,
                _freeMultiSwitch, _stars, _timer));
  fields.Press("OnCardSelected", &SummonCardInstanceBehaviour::OnCardSelected);
}

const Platform::Registered<TimerBehaviour, SummonCardInstanceBehaviour, SummonScreenNavigator,
                           SummonScreenPanel>
    registered;
const PlacedOn<SummonScreenPanel> placed("SummonTab");
const Scripting::HostType<SummonScreenPanel> scriptedTab =
    Scripting::HostType<SummonScreenPanel>("Brannick.Vantic",
                                           "Brannick.Vantic.UI.General.SummonScreenPanel")
        .Method("ScrollTo", &SummonScreenPanel::ScrollTo)
        .Method("SetScrollEnabled", &SummonScreenPanel::SetScrollEnabled);

}  // namespace
}  // namespace Brannick::Ui
