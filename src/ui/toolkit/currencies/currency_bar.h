#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "app/contract/scene_object.h"
#include "model/items/currency_type.h"
#include "platform/scene/handle.h"
#include "ui/toolkit/animations/counter_animation.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Model {
class BasicCurrency;
}
namespace Ostrel::Vantic {
class OstrelImage;
}
namespace Platform {
class Label;
}

namespace Brannick::Ui {

class BumpBehaviour;
class DynamicProgressBar;
class ItemExtension;

// A currency's icon with a text.
class ResourceBar : public SceneObject {
 public:
  // If `text` is empty, the text on the screen stays.
  void Setup(Model::CurrencyType type, const std::string& text) const;
  void SetText(std::string text) const;

  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Ostrel::Vantic::OstrelImage> _icon;
  Platform::Handle<Platform::Label> _text;
};

// Shows how much of a currency the player gets in an hour.
class ResourceIncomeBar : public ExtendedBehaviour {
 public:
  void Setup(Model::CurrencyType type, int32_t incomePerHour) const;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<ResourceBar> _resourceBar;
  std::string _incomePerHourFormat = "+{0}/h";  // can also be a translation tag
};

// Shows how much of a currency the player has. Refreshes after every change, unless an animation
// has called `SetRefreshOnEvent(false)` in order to show the next change itself.
class CurrencyBar : public SceneObject {
 public:
  void SetCurrencyType(Model::CurrencyType type);
  void Refresh(bool animate, bool bump);
  void AnimateCurrencyCounter(bool bump) { Refresh(true, bump); }

  // Returns true if the bar shows the player's current amount, or is counting towards it.
  bool IsUpToDate() const;

  bool RefreshOnEvent() const { return _refreshOnEvent; }
  void SetRefreshOnEvent(bool refreshes) { _refreshOnEvent = refreshes; }

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomOnEnable() override;
  // Returns the text behind the amount: the maximum, or nothing if it isn't shown.
  virtual std::string MaxAmountSuffix() const;

 private:
  void OnCurrenciesUpdated(const Ostrel::Core::EventArgs&);
  void ShowAmount(int64_t amount, bool animate, bool bump);
  void Bump() const;

  Model::CurrencyType _type = Model::CurrencyType::Unknown;
  bool _forceHideMaxAmount = false;
  Platform::Handle<ResourceBar> _bar;
  Platform::Handle<BumpBehaviour> _bumpCurrencyBehaviour;
  Platform::Handle<BumpBehaviour> _bumpIconBehaviour;
  Platform::Handle<DynamicProgressBar> _progressBar;
  std::vector<Platform::Handle<ItemExtension>> _itemExtensions;

  // Set at run time, not by layouts.
  CounterAnimation _counterAnimation;
  std::string _newest;  // the text that is shown when counting ends
  bool _refreshOnEvent = true;
};

// Shows a different currency in each state.
class MultiSwitchCurrencyBar : public MultiSwitchWithArray<Model::CurrencyType> {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetObject(const Model::CurrencyType& type, bool value, Mode animationMode) override;

 private:
  Platform::Handle<CurrencyBar> _currencyBar;
};

}  // namespace Brannick::Ui
