#include <algorithm>
#include <optional>

#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/tables/formulas.h"
#include "data/tables/player/rewards.h"
#include "model/actions/player_actions.h"
#include "model/heroes/hero_instance.h"
#include "model/heroes/hero_template.h"
#include "model/items/item_template.h"
#include "model/items/items_inventory.h"
#include "model/records/rewards_popup_config.h"
#include "model/texts/localization.h"
#include "model/texts/string_formatter.h"
#include "net/requests/hero_requests.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/label.h"
#include "platform/ui/slider.h"
#include "screens/summons/summon_reveal.h"
#include "services/log/glog.h"
#include "ui/cards/items/item_card.h"
#include "ui/cards/screens.h"
#include "ui/toolkit/banners/quest_progress_notification_manager.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/switches/multi_switch.h"

// Popups that turn items into something else.
namespace Brannick::Ui {
namespace {

// Turns tokens into the gold or elixir that they are worth now.
class ExchangeIdleTokensPopup : public PanelOf<UseItemsPopupConfig> {
 public:
  ExchangeIdleTokensPopup() : PanelOf({.IsFullScreen = false}) {}

  void OnSliderChangeValue(float value) { SetupValues(static_cast<int32_t>(value)); }
  void OnChangeValue(int32_t step) { SetupValues(_currentValue + step); }
  void OnCtaButtonClicked() {
    if (!_shown || _currentValue <= 0) return;
    Send<Net::UseItemsRequest>(_shown->Data().Id(), _currentValue)
        .Then([this](const FlatBuffersNetworkResponse& answer) {
          Model::RewardsPopupConfig rewards;
          rewards.Title = Services().Localization()->Translate(_rewardsPopupTitle);
          Model::ShowRewards(Services(), answer, std::move(rewards));
          Close();
        });
  }
  void Describe(Platform::Fields& fields) override {
    PanelOf::Describe(fields);
    fields(FIELDS(_item, _name, _description, _value, _currency, _slider, _useSwitch,
                  _rewardsPopupTitle));
    fields.Call("OnSliderChangeValue", &ExchangeIdleTokensPopup::OnSliderChangeValue, _slider,
                "_onValueChanged");
    fields.Call("OnChangeValue", &ExchangeIdleTokensPopup::OnChangeValue);
    fields.Press("OnCtaButtonClicked", &ExchangeIdleTokensPopup::OnCtaButtonClicked);
  }

 protected:
  void Setup(UseItemsPopupConfig& config) override {
    _shown = config.Item;
    if (!_shown) {
      GLog::Warning("Can't initialize UseItemsPopup with given config");
      return Close();
    }
    _item->Setup(_shown);
    _name->SetText(_shown->ItemTemplate()->Name());
    _description->SetText(_shown->ItemTemplate()->Description());
    _outputPerMinute = FindOutputPerMinute();
    if (!_outputPerMinute) {
      GLog::Warning(
          "Resource is not present in IdleRewards, thus it's not possible to calculate its "
          "exchange value");
    }
    _slider->SetMaxValue(static_cast<float>(MaxValue()));
    SetupValues(MaxValue());
  }

 private:
  int32_t MaxValue() const { return static_cast<int32_t>(_shown->Data().Amount()); }
  void SetupValues(int32_t value) {
    if (!_shown) return;
    value = std::clamp(value, 0, MaxValue());
    _currentValue = value;
    _slider->SetValueSilently(static_cast<float>(_currentValue));
    _useSwitch->SetState(_currentValue > 0);
    _value->SetText({_currentValue, MaxValue()});
    const int64_t output =
        _outputPerMinute ? Tables::IdleTokensValue(*_outputPerMinute,
                                                   _shown->ItemTemplate()->Data().Param1(), value)
                         : 0;
    const auto currency = IsGold() ? Model::CurrencyType::Gold : Model::CurrencyType::Elixir;
    _currency->SetText(Services().StringFormatter()->FormatCurrencyAmount(output) + " " +
                       Model::StringFormatter::FormatCurrencyType(currency));
  }
  bool IsGold() const {
    return _shown->ItemTemplate()->Data().Type() == Tables::ItemType::IdleGold;
  }
  // Returns how much the player's idle chest yields per minute.
  std::optional<float> FindOutputPerMinute() const {
    Data::DataRoot& data = *Services().DataRoot();
    const auto type = IsGold() ? Tables::ItemType::Gold : Tables::ItemType::Elixir;
    const auto& idle = data.IdleRewards();
    for (size_t i = 0; i < idle.ResourceItemsId().size(); ++i) {
      const auto item = data.ItemsTemplates().GetOrDefault(idle.ResourceItemsId()[i], true);
      if (item->Data().Type() == type) return idle.ResourceItemsPerMin()[i];
    }
    return std::nullopt;
  }

  Platform::Handle<InventoryItemInstanceCardBehaviour> _item;
  Platform::Handle<Platform::Label> _name;
  Platform::Handle<Platform::Label> _description;
  Platform::Handle<TextSetter> _value;
  Platform::Handle<Platform::Label> _currency;
  Platform::Handle<Platform::Slider> _slider;
  Platform::Handle<MultiSwitch> _useSwitch;
  std::string _rewardsPopupTitle = "T_EXCHANGE_REWARDS_TITLE";  // a translation tag

  // Set at run time, not by layouts.
  ItemPointer _shown;
  int32_t _currentValue = 0;
  std::optional<float> _outputPerMinute;
};

// Turns shards into heroes: one, or up to ten at once.
class MergeHeroShardsPopup : public PanelOf<MergeHeroShardsPopupConfig> {
 public:
  enum class MergeAllSwitchState : int32_t { Disabled, All, X10 };

  MergeHeroShardsPopup() : PanelOf({.IsFullScreen = false}) {}

  void OnClickMerge() { MergeShards(std::min(1, MaxValue())); }
  void OnClickMergeAll() { MergeShards(std::min(kMaxAtOnce, MaxValue())); }
  void Describe(Platform::Fields& fields) override {
    PanelOf::Describe(fields);
    fields(FIELDS(_item, _name, _description, _required, _mergeSwitch, _mergeSeveralText,
                  _mergeAllSwitch));
    fields.Press("OnClickMerge", &MergeHeroShardsPopup::OnClickMerge);
    fields.Press("OnClickMergeAll", &MergeHeroShardsPopup::OnClickMergeAll);
  }

 protected:
  void Setup(MergeHeroShardsPopupConfig& config) override {
    if (!config.Item) {
      GLog::Warning("Can't initialize MergeHeroShards popup with given config");
      return Close();
    }
    _shown = config.Item;
    _waitingForResponse = false;
    Show();
  }

 private:
  static constexpr int32_t kMaxAtOnce = 10;

  uint32_t Required() const { return _shown->ItemTemplate()->Data().RequiredShardsAmount(); }
  int32_t MaxValue() const {
    return _shown && Required() != 0 ? static_cast<int32_t>(_shown->Data().Amount() / Required())
                                     : 0;
  }
  void Show() {
    _item->Setup(_shown);
    _name->SetText(_shown->ItemTemplate()->Name());
    _description->SetText(_shown->ItemTemplate()->Description());
    const int32_t merges = MaxValue();
    const std::string owned = std::to_string(_shown->Data().Amount());
    _required->SetText({merges > 0 ? "<color=#9BE27C>" + owned + "</color>" : owned, Required()});
    _mergeSwitch->SetState(merges > 0);
    _mergeSeveralText->SetText({std::min(merges, kMaxAtOnce)});
    _mergeAllSwitch->SetState(merges >= kMaxAtOnce ? MergeAllSwitchState::X10
                              : merges > 1         ? MergeAllSwitchState::All
                                                   : MergeAllSwitchState::Disabled);
  }

  void MergeShards(int32_t amount) {
    auto& inventory = Services().DataRoot()->CurrentPlayerItemsInventory();
    if (amount < 1 || _waitingForResponse || !inventory.Find(_shown->Data().Id())) return;
    _waitingForResponse = true;
    SetQuestBannersActive(false);
    Send<Net::MergeShardsRequest>(_shown->Data().Id(), amount)
        .Then([this](const FlatBuffersNetworkResponse& answer) { ShowHeroes(answer); })
        .Else([] { SetQuestBannersActive(true); })
        .Finally([this] { Refresh(); });
  }
  void ShowHeroes(const FlatBuffersNetworkResponse& answer) {
    SummonedHeroes merged = SummonedHeroes::From(answer);
    if (merged.Heroes.empty()) {
      SetQuestBannersActive(true);
      return GLog::Error("Summoned heroes collection has no elements in MergeHeroShards");
    }
    const bool areTrainers = std::ranges::all_of(merged.Heroes, [](const HeroPointer& hero) {
      return hero->Template()->Data().IsTrainer();
    });
    if (areTrainers) {
      SetQuestBannersActive(true);
      return Model::ShowRewards(Services(), answer);
    }
    SummonAnimationScreenSetupConfig reveal;
    reveal.RewardedHeroes = std::move(merged.Heroes);
    reveal.RewardedHeroOfTheMonth = merged.HeroOfTheMonth;
    Open(std::move(reveal));
  }
  void Refresh() {
    _waitingForResponse = false;
    _shown = Services().DataRoot()->CurrentPlayerItemsInventory().Find(_shown->Data().Id());
    _shown ? Show() : Close();
  }

  Platform::Handle<InventoryItemInstanceCardBehaviour> _item;
  Platform::Handle<Platform::Label> _name;
  Platform::Handle<Platform::Label> _description;
  Platform::Handle<TextSetter> _required;
  Platform::Handle<MultiSwitch> _mergeSwitch;
  Platform::Handle<MultiSwitch> _mergeAllSwitch;
  Platform::Handle<TextSetter> _mergeSeveralText;  // how many heroes the second button gives

  // Set at run time, not by layouts.
  ItemPointer _shown;
  bool _waitingForResponse = false;
};

const Platform::Registered<ExchangeIdleTokensPopup, MergeHeroShardsPopup> registered;

}  // namespace
}  // namespace Brannick::Ui
