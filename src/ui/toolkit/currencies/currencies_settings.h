#pragma once

#include <memory>
#include <vector>

#include "app/contract/extended_behaviour.h"
#include "model/items/currency_type.h"

namespace Platform {
class Sprite;
}

namespace Brannick::Ui {

// The icons of the currencies. This component is in the loading scene.
class CurrenciesSettings : public ExtendedBehaviour {
 public:
  struct CurrencySetting {
    Model::CurrencyType _currencyType = Model::CurrencyType::Unknown;
    std::shared_ptr<Platform::Sprite> _sprite;

    void Describe(Platform::Fields& fields);
  };

  // Returns the setting of the unknown currency if this type has none.
  const CurrencySetting& GetSetting(Model::CurrencyType type) const;
  const std::shared_ptr<Platform::Sprite>& GetSprite(Model::CurrencyType type) const {
    return GetSetting(type)._sprite;
  }

  void Describe(Platform::Fields& fields) override;

 private:
  const CurrencySetting* Find(Model::CurrencyType type) const;

  std::vector<CurrencySetting> _currencies;

  // Set at run time, not by layouts.
  mutable bool _isMissingLogged = false;
};

}  // namespace Brannick::Ui
