// The player's energy, level and experience at the top of the main screen.

#include <algorithm>

#include "app/contract/scene_object.h"
#include "app/contract/service_locator.h"
#include "base/number_text.h"
#include "data/root/data_root.h"
#include "data/root/projected_server_time.h"
#include "data/tables/static/game_settings.h"
#include "model/items/currencies.h"
#include "model/player/current_player.h"
#include "model/player/player_exps.h"
#include "net/requests/start_requests.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/handle.h"
#include "platform/ui/label.h"
#include "ui/toolkit/bars/progress_bar.h"
#include "ui/toolkit/currencies/currency_bar.h"
#include "ui/toolkit/labels/generic_timer_behaviour.h"

namespace Brannick::App {
namespace {

// Shows the player's energy and the limit up to which it renews.
class EnergyBar : public Ui::CurrencyBar {
 protected:
  // Computed from the current experience on each call, so the limit is not stored in the bar.
  std::string MaxAmountSuffix() const override;
};

// Shows the time until the next point of energy, while the energy is below the limit.
class EnergyRenewBehaviour : public SceneObject {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomOnEnable() override;

 private:
  void UpdateTimer();
  // Sends one request at a time and sets the timer again once it is answered.
  void AskForEnergy();

  Platform::Handle<Ui::GenericTimerBehaviour> _timer;

  // Set at run time, not by layouts.
  bool _isAsking = false;
};

// Shows the player's level as a plain number, read afresh from the player's state at each update.
class PlayerLevelSetter : public SceneObject {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomOnEnable() override;

 private:
  void SetLevel() const;

  Platform::Handle<Platform::Label> _label;
};

// Shows the progress to the next level.
class PlayerExpSetter : public SceneObject {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomOnEnable() override;

 private:
  void SetExp() const;

  Platform::Handle<Ui::ProgressBar> _expProgressBar;
  Platform::Handle<Platform::Label> _label;
};

const Platform::Registered<EnergyBar, EnergyRenewBehaviour, PlayerLevelSetter, PlayerExpSetter>
    registered;

// The limit depends on the player's experience points, not on a stored level. EnergyBar and
// EnergyRenewBehaviour both use this function, so the limit on show and the one that stops the
// timer agree.
int64_t EnergyLimit() {
  const auto& services = SceneObject::Services();
  return services.DataRoot()->PlayerExps().GetEnergyLimit(
      services.Currencies()->GetCurrency(Model::CurrencyType::Exp).CurrentAmount());
}

}  // namespace

std::string EnergyBar::MaxAmountSuffix() const {
  // A limit of 30 gives "/30".
  return "/" + Base::ToText(EnergyLimit());
}

void EnergyRenewBehaviour::CustomAwake() {
  SceneObject::CustomAwake();
  const auto& services = Services();
  const auto onChanged = [this](const auto&) { UpdateTimer(); };
  // Both events matter: the energy and the experience behind its limit are currencies, while the
  // time of the last renewal belongs to the player's state.
  services.Currencies()->CurrenciesUpdatedEvent.SubscribeOnceAsWeak({this, onChanged});
  services.DataRoot()->CurrentPlayer().CurrentPlayerStateChangedEvent.SubscribeOnceAsWeak(
      {this, onChanged});
}

void EnergyRenewBehaviour::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  UpdateTimer();
}

void EnergyRenewBehaviour::UpdateTimer() {
  const auto& services = Services();
  Data::DataRoot& data = *services.DataRoot();
  const int64_t energy =
      services.Currencies()->GetCurrency(Model::CurrencyType::Energy).CurrentAmount();
  // Energy may also stand above the limit, hence the comparison with >=. This check comes before
  // the one for a pending request, so a full bar hides the timer even while an answer is awaited.
  if (energy >= EnergyLimit()) return _timer->HideTimer();
  if (_isAsking) return;
  // If the server's clock is behind, the next point is already due here but not on the server. So
  // wait at least a second before asking again.
  const double next = static_cast<double>(data.CurrentPlayer().Get().LastEnergyRenew()) +
                      data.GameSettings().EnergyRenewRateSeconds();
  // With a last renewal at 1000 and a rate of 300 seconds, the next point is due at 1300. At 1200
  // the timer is set to 1300, but if the state is unchanged at 1305, it is set to 1306.
  const double soonest = services.ProjectedServerTime()->Now() + 1;
  _timer->SetTimer(std::max(next, soonest), {this, &EnergyRenewBehaviour::AskForEnergy});
}

void EnergyRenewBehaviour::AskForEnergy() {
  // The exchange marks the request as pending and returns the old mark, so a second call before
  // the answer sends nothing.
  if (std::exchange(_isAsking, true)) return;
  Send<Net::GetEnergy>().Finally([this] {
    // The flag must be cleared first. Otherwise UpdateTimer would return early and no timer would
    // be set for the next point.
    _isAsking = false;
    UpdateTimer();
  });
}

void EnergyRenewBehaviour::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_timer));
}

void PlayerLevelSetter::CustomAwake() {
  SceneObject::CustomAwake();
  Services().DataRoot()->CurrentPlayer().CurrentPlayerStateChangedEvent.SubscribeOnceAsWeak(
      {this, [this](const auto&) { SetLevel(); }}, true);
}

void PlayerLevelSetter::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  // Fills the label at once, without waiting for the next change of the player's state.
  SetLevel();
}

void PlayerLevelSetter::SetLevel() const {
  _label->SetText(Base::ToText(Services().DataRoot()->CurrentPlayer().Get().Level()));
}

void PlayerLevelSetter::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_label));
}

void PlayerExpSetter::CustomAwake() {
  SceneObject::CustomAwake();
  const auto& services = Services();
  // Experience points come from the currencies and the bar's progress from the current player, so
  // a change in either redraws both.
  const auto onChanged = [this](const auto&) { SetExp(); };
  services.Currencies()->CurrenciesUpdatedEvent.SubscribeOnceAsWeak({this, onChanged}, true);
  services.DataRoot()->CurrentPlayer().CurrentPlayerStateChangedEvent.SubscribeOnceAsWeak(
      {this, onChanged}, true);
}

void PlayerExpSetter::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  SetExp();
}

void PlayerExpSetter::SetExp() const {
  const auto& services = Services();
  Data::DataRoot& data = *services.DataRoot();
  _expProgressBar->SetValue(data.CurrentPlayer().GetProgressToNextLevel());
  const uint32_t points =
      services.Currencies()->GetCurrency(Model::CurrencyType::Exp).CurrentAmount();
  const auto level = data.PlayerExps().PlayerExpsLevel(points);
  // A level whose NextLevelExp is 0 has no next one. Points for which no level is found are
  // treated the same way.
  const bool isLast = !level || level->NextLevelExp() == 0;
  // The level may be empty when isLast is true, so it is read only in the other case.
  const uint32_t start = isLast ? 0 : level->Data().Exp();
  // Both numbers count from the start of the current level. If it starts at 100 and the next at
  // 250, 130 points show as "30 / 150". The subtraction is unsigned, so it relies on the level
  // found not starting above the player's points. At the last level the label is empty.
  _label->SetText(isLast ? ""
                         : Base::ToText(points - start) + " / " +
                               Base::ToText(level->NextLevelExp() - start));
}

void PlayerExpSetter::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_expProgressBar, _label));
}

}  // namespace Brannick::App
