/*
 * Shows amounts of currencies with an icon, a text and optional extras. CurrencyBar reads the
 * model in Refresh, which sets the text first, then the icon, the progress bar and the item
 * extensions. ResourceBar does the drawing of icon and text for both CurrencyBar and
 * ResourceIncomeBar. An update event, enabling the object and a change of type all lead to Refresh
 * without animation.
 */
#include "ui/toolkit/currencies/currency_bar.h"

#include <array>

#include "app/contract/client_configs.h"
#include "app/contract/service_locator.h"
#include "base/format.h"
#include "data/root/data_root.h"
#include "framework/core/engine/ostrel_image.h"
#include "model/items/currencies.h"
#include "model/items/item_template.h"
#include "model/texts/localization.h"
#include "model/texts/string_formatter.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/label.h"
#include "services/log/glog.h"
#include "ui/toolkit/animations/bump_behaviour.h"
#include "ui/toolkit/bars/progress_bar.h"
#include "ui/toolkit/currencies/currencies_settings.h"
#include "ui/toolkit/items/item_extension.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<ResourceBar, ResourceIncomeBar, CurrencyBar, MultiSwitchCurrencyBar>
    registered;

// Equals the default Duration of DynamicProgressBar::Animation, which Refresh doesn't override. If
// only one of them changes, the number and the bar no longer take equally long.
constexpr float kSecondsToCount = 1;

std::shared_ptr<Platform::Sprite> FindIcon(Model::CurrencyType type) {
  const auto* const configs = SceneObject::Services().ClientConfigs();
  // Null settings and a setting without a sprite both end in a null icon, which ResourceBar::Setup
  // treats alike. A type without a setting gets the sprite of Unknown, so the item's picture is
  // used only if that one is null too.
  const bool hasSettings = configs && configs->CurrenciesSettings();
  return hasSettings ? configs->CurrenciesSettings()->GetSprite(type) : nullptr;
}

}  // namespace

// If there is no icon for the currency, shows the picture of its item.
void ResourceBar::Setup(Model::CurrencyType type, const std::string& text) const {
  // An empty text means that the present text stays, so a caller can change the icon alone.
  if (!text.empty()) SetText(text);
  const auto& services = Services();
  if (auto icon = FindIcon(type)) return _icon->SetSprite(std::move(icon));
  const uint16_t itemId = services.Currencies()->GetCurrency(type).ItemTemplateId();
  const auto item = services.DataRoot()->ItemsTemplates().GetOrDefault(itemId, false);
  _icon->LoadAssetAsync(*services.AssetsLoader(), item->Data().File());
}

void ResourceBar::SetText(std::string text) const {
  _text->SetText(std::move(text));
}

void ResourceBar::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_icon, _text));
}

void ResourceIncomeBar::Setup(Model::CurrencyType type, int32_t incomePerHour) const {
  const std::array<Base::FormatArgument, 1> income = {incomePerHour};
  // If there is no translation, the field's own content serves as the format.
  const std::string format = SceneObject::Services()
                                 .Localization()
                                 ->TryTranslate(_incomePerHourFormat, false)
                                 .value_or(_incomePerHourFormat);
  const Base::FormatResult text = Base::TryFormat(format, income);
  if (!text) GLog::Warning("'ResourceIncomeBar' format exception: " + text.error);
  // If the format fails, the bare number is shown, so an income of 120 appears as "120".
  _resourceBar->Setup(type, text ? text.text : std::to_string(incomePerHour));
}

void ResourceIncomeBar::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields(FIELDS(_resourceBar, _incomePerHourFormat));
}

void CurrencyBar::CustomAwake() {
  SceneObject::CustomAwake();
  Services().Currencies()->CurrenciesUpdatedEvent.SubscribeOnceAsWeak(
      {this, &CurrencyBar::OnCurrenciesUpdated}, true);
}

void CurrencyBar::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  // Drops a pending request to skip an event, so that the next update after enabling is shown.
  _refreshOnEvent = true;
  Refresh(false, false);
}

void CurrencyBar::OnCurrenciesUpdated(const Ostrel::Core::EventArgs&) {
  // While the flag is false, one event is skipped. The exchange sets it back to true, so the event
  // after that refreshes again.
  if (std::exchange(_refreshOnEvent, true)) Refresh(false, false);
}

void CurrencyBar::SetCurrencyType(Model::CurrencyType type) {
  _type = type;
  // Not animated, since a count from the old currency's amount to the new one's would mix two
  // currencies.
  Refresh(false, false);
}

void CurrencyBar::Refresh(bool animate, bool bump) {
  const auto& services = Services();
  const Model::BasicCurrency& currency = services.Currencies()->GetCurrency(_type);
  ShowAmount(currency.CurrentAmount(), animate, bump);
  // The empty text keeps Setup from touching the amount that ShowAmount has just set or begun to
  // count.
  _bar->Setup(_type, "");
  if (_progressBar) {
    const auto most = static_cast<float>(currency.MaxAmount());
    // An amount of 250 with a maximum of 1000 gives 0.25. A maximum of 0 or less gives 0, which
    // avoids a division by zero. The part can exceed 1 if the amount is above the maximum.
    const float part = most > 0 ? static_cast<float>(currency.CurrentAmount()) / most : 0;
    _progressBar->SetupValue(part, {.IsAnimated = animate});
  }
  if (_itemExtensions.empty()) return;
  const auto item =
      services.DataRoot()->ItemsTemplates().GetOrDefault(currency.ItemTemplateId(), true);
  for (const auto& extension : _itemExtensions) {
    // Handles in the list may be empty, so each is checked before use.
    if (extension) extension->SetItem(item);
  }
}

// Compares texts, not amounts. Two amounts that are formatted alike count as the same, while a new
// maximum makes the bar out of date if it is displayed. During a count the result refers to the
// final amount, because _newest already holds it.
bool CurrencyBar::IsUpToDate() const {
  const int64_t amount = Services().Currencies()->GetCurrency(_type).CurrentAmount();
  return _newest == Services().StringFormatter()->FormatCurrencyAmount(amount) + MaxAmountSuffix();
}

std::string CurrencyBar::MaxAmountSuffix() const {
  const Model::BasicCurrency& currency = Services().Currencies()->GetCurrency(_type);
  if (!currency.DisplayMaxAmount() || _forceHideMaxAmount) return "";
  return "/" + Services().StringFormatter()->FormatCurrencyAmount(currency.MaxAmount());
}

// Shows the amount at once or counts towards it. Both ways use the same lambda, so the format and
// the bump are the same for a step of a count and for a single change.
void CurrencyBar::ShowAmount(int64_t amount, bool animate, bool bump) {
  // The suffix is built once and captured, so each step of a count ends in the same maximum, even
  // if the model changes meanwhile.
  const auto textOf = [end = MaxAmountSuffix()](int64_t amount) {
    return Services().StringFormatter()->FormatCurrencyAmount(amount) + end;
  };
  // Captures the bar itself, so the counter must not call it after the bar is gone. With bump set,
  // each step of a count bumps, not just the last one.
  const auto show = [this, textOf, bump](int64_t amount) {
    _bar->SetText(textOf(amount));
    if (bump) Bump();
  };
  // Set before the count starts, so IsUpToDate compares with the target and not with the number on
  // display.
  _newest = textOf(amount);
  if (animate && amount != _counterAnimation.CurrentAmount()) {
    return _counterAnimation.Update(amount, kSecondsToCount, {.OnUpdate = show});
  }
  // Also reached if an animation was requested but the counter is already at this amount. The text
  // is still set then, since the maximum may have changed.
  _counterAnimation.SetCurrentAmount(amount);
  show(amount);
}

void CurrencyBar::Bump() const {
  if (_bumpCurrencyBehaviour) _bumpCurrencyBehaviour->Bump();
  if (_bumpIconBehaviour) _bumpIconBehaviour->Bump();
}

void CurrencyBar::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_type, _forceHideMaxAmount, _bar));
  fields.Optional(
      FIELDS(_bumpCurrencyBehaviour, _bumpIconBehaviour, _progressBar, _itemExtensions));
}

void MultiSwitchCurrencyBar::SetObject(const Model::CurrencyType& type, bool, Mode) {
  // Only the type matters here; the other two arguments are ignored.
  if (_currencyBar) _currencyBar->SetCurrencyType(type);
}

void MultiSwitchCurrencyBar::Describe(Platform::Fields& fields) {
  MultiSwitchWithArray::Describe(fields);
  fields.PerState(FIELDS(_objects));
  fields.SameObject(FIELDS(_currencyBar));
}

}  // namespace Brannick::Ui
