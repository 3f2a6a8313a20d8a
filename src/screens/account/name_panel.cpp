#include <cstdint>
#include <string>
#include <utility>

#include "app/contract/opening_configs.h"
#include "app/contract/panel_behaviour.h"
#include "app/contract/service_locator.h"
#include "base/enum_names.h"
#include "base/format.h"
#include "base/text.h"
#include "data/root/data_root.h"
#include "data/tables/player/server_state.h"
#include "framework/core/engine/ostrel_button.h"
#include "net/requests/social_requests.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/frame/runtime.h"
#include "platform/ui/label.h"
#include "platform/ui/text_field.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

using Ostrel::Vantic::OstrelButton;

enum class InfoState : int32_t { Disabled, Checking, Correct, Incorrect };
constexpr auto EnumNames(InfoState) {
  using enum InfoState;
  return std::to_array<Base::EnumEntry>({{Disabled, "Disabled"},
                                         {Checking, "Checking"},
                                         {Correct, "Correct"},
                                         {Incorrect, "Incorrect"}});
}

// The player's name. The server looks at it as soon as he pauses in typing.
class HeroProfileCreationPanelBehaviour : public PanelOf<HeroProfileCreationConfig> {
 public:
  HeroProfileCreationPanelBehaviour() : PanelOf({.IsFullScreen = false}) {}

  void ChangeName() {
    if (Name().empty()) return;
    _wish = Wish::Take;
    if (!_waitingForResponse) CheckName();
  }
  void OnValueChanged(const std::string& text) {
    _timer = 0;
    _wish = Wish::None;
    const auto length = static_cast<int>(Base::CodePointCount(text));
    const int limit = _nameInputField->CharacterLimit();
    _nameLength->SetText(Base::Format("{0}/{1}", length, limit));
    _nameLengthLimitReached->SetState(limit > 0 && length >= limit);
    // What was checked before has its verdict at once.
    text.empty()                ? _infoSwitch->SetState(InfoState::Disabled)
    : text == _lastCheckedLogin ? ShowVerdict()
                                : _infoSwitch->SetState(InfoState::Checking);
    _changeNameButton->SetInteractable(!text.empty());
  }
  void OnUpdate() override {
    const std::string name = Name();
    if (_waitingForResponse || name.empty() || name == _lastCheckedLogin) {
      _timer = 0;
      return;
    }
    _timer += Platform::Runtime::Current().Time().DeltaTime;
    if (_timer <= _inputAutoCheckNameCooldown) return;
    _timer = 0;
    CheckName();
  }
  void Close() override {
    if (!_waitingForResponse) return PanelOf::Close();
    _wish = Wish::Leave;
  }
  void OnSystemBackButtonPressed() override {
    if (_cancelButton->IsInteractable()) PanelOf::OnSystemBackButtonPressed();
  }

  void Describe(Platform::Fields& fields) override {
    PanelOf::Describe(fields);
    fields(FIELDS(_nameInputField, _nameLength, _nameLengthLimitReached, _wrongNameInfo,
                  _changeNameButton, _cancelButton, _inputAutoCheckNameCooldown));
    fields.SwitchOf<InfoState>(FIELDS(_infoSwitch));
    fields.Call("ChangeName", &HeroProfileCreationPanelBehaviour::ChangeName, _changeNameButton,
                "_onClick");
    fields.Call("Close",
                static_cast<void (HeroProfileCreationPanelBehaviour::*)()>(
                    &HeroProfileCreationPanelBehaviour::Close),
                _cancelButton, "_onClick");
    fields.Call("OnValueChanged", &HeroProfileCreationPanelBehaviour::OnValueChanged,
                _nameInputField, "_onValueChanged");
  }

 protected:
  void Setup(HeroProfileCreationConfig& config) override {
    _cancelButton->SetInteractable(config.CanBeCanceled);
    _nameInputField->SetText("");
    OnValueChanged("");
  }

 private:
  // What he has pressed last. It is done as soon as the server has answered.
  enum class Wish : uint8_t { None, Take, Leave };

  std::string Name() const { return _nameInputField->Text(); }

  void ShowVerdict() const {
    const bool isAccepted = _lastCheckedLogin == _lastCorrectCheckedLogin;
    if (!isAccepted) _wrongNameInfo->SetText(_reason);
    _infoSwitch->SetState(isAccepted ? InfoState::Correct : InfoState::Incorrect);
  }
  void CheckName() {
    const std::string name = Name();
    if (name == _lastCheckedLogin) return DoWhatHeWishes();
    _waitingForResponse = true;
    Send<Net::CheckPlayerNameRequest>(name)
        .Then([this, name] {
          _reason = Services().DataRoot()->CheckName().Msg().value_or("");
          _lastCheckedLogin = name;
          if (_reason.empty()) _lastCorrectCheckedLogin = name;
          if (Name() == name) ShowVerdict();
        })
        .Else([this] {
          if (_wish == Wish::Take) _wish = Wish::None;
        })
        .Finally([this] {
          _waitingForResponse = false;
          DoWhatHeWishes();
        });
  }
  void DoWhatHeWishes() {
    const bool hasTypedOn = Name() != _lastCheckedLogin;
    if (_wish == Wish::Take && hasTypedOn) return CheckName();
    const Wish wish = std::exchange(_wish, Wish::None);
    if (wish == Wish::Leave) return PanelOf::Close();
    if (wish == Wish::Take && Name() == _lastCorrectCheckedLogin) ChangeNameInternal();
  }
  void ChangeNameInternal() {
    _waitingForResponse = true;
    _changeNameButton->SetInteractable(false);
    Send<Net::ChangeNameRequest>(Name()).Then([this] { _wish = Wish::Leave; }).Finally([this] {
      _waitingForResponse = false;
      _changeNameButton->SetInteractable(true);
      DoWhatHeWishes();
    });
  }

  Platform::Handle<Platform::TextField> _nameInputField;
  Platform::Handle<Platform::Label> _nameLength;
  Platform::Handle<MultiSwitch> _nameLengthLimitReached;
  Platform::Handle<Platform::Label> _wrongNameInfo;
  Platform::Handle<MultiSwitch> _infoSwitch;
  Platform::Handle<OstrelButton> _changeNameButton;
  Platform::Handle<OstrelButton> _cancelButton;
  float _inputAutoCheckNameCooldown = 1;

  // At run time.
  bool _waitingForResponse = false;
  Wish _wish = Wish::None;
  float _timer = 0;
  std::string _lastCheckedLogin;
  std::string _lastCorrectCheckedLogin;
  std::string _reason;  // why the last one was not accepted
};

const Platform::Registered<HeroProfileCreationPanelBehaviour> registered;

}  // namespace
}  // namespace Brannick::Ui
