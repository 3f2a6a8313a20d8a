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

// Lets the player change his name. The server checks the new name as soon as he pauses typing.
class HeroProfileCreationPanelBehaviour : public PanelOf<HeroProfileCreationConfig> {
 public:
  HeroProfileCreationPanelBehaviour() : PanelOf({.IsFullScreen = false}) {}

  void ChangeName() {
    if (_waitingForResponse || Name().empty()) return;
    if (Name() == _lastCorrectCheckedLogin) return ChangeNameInternal();
    _changeNameButton->SetInteractable(false);
    CheckName({this, [this](bool isAccepted) {
                 _changeNameButton->SetInteractable(true);
                 if (isAccepted) ChangeNameInternal();
               }});
  }
  void OnValueChanged(const std::string& text) {
    _timer = 0;
    _wasSent = false;
    const auto length = static_cast<int>(Base::CodePointCount(text));
    const int limit = _nameInputField->CharacterLimit();
    _nameLength->SetText(Base::Format("{0}/{1}", length, limit));
    _nameLengthLimitReached->SetState(limit > 0 && length >= limit);
    // If the text is the name that was checked last, its result is shown again.
    text.empty()                ? _infoSwitch->SetState(InfoState::Disabled)
    : text == _lastCheckedLogin ? ShowVerdict()
                                : _infoSwitch->SetState(InfoState::Checking);
    _changeNameButton->SetInteractable(!text.empty());
  }
  void OnUpdate() override {
    const std::string name = Name();
    if (_waitingForResponse || _wasSent || name.empty() || name == _lastCheckedLogin) {
      _timer = 0;
      return;
    }
    _timer += Platform::Runtime::Current().Time().DeltaTime;
    if (_timer <= _inputAutoCheckNameCooldown) return;
    _timer = 0;
    CheckName({});
  }
  void Close() override {
    if (!_waitingForResponse) PanelOf::Close();
  }
  void OnSystemBackButtonPressed() override {
    if (_cancelButton->IsInteractable()) PanelOf::OnSystemBackButtonPressed();
  }

  void Describe(Platform::Fields& fields) override {
    PanelOf::Describe(fields);
    fields(FIELDS(_nameInputField, _nameLength, _nameLengthLimitReached, _wrongNameInfo,
                  _changeNameButton, _cancelButton, _inputAutoCheckNameCooldown, _infoSwitch));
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
  using Verdict = Base::Callback<void(bool isAccepted)>;

  std::string Name() const { return _nameInputField->Text(); }

  void ShowVerdict() const {
    const bool isAccepted = _lastCheckedLogin == _lastCorrectCheckedLogin;
    if (!isAccepted) _wrongNameInfo->SetText(_reason);
    _infoSwitch->SetState(isAccepted ? InfoState::Correct : InfoState::Incorrect);
  }
  void CheckName(const Verdict& onChecked) {
    const std::string name = Name();
    if (name == _lastCheckedLogin) return onChecked(name == _lastCorrectCheckedLogin);
    _waitingForResponse = true;
    _wasSent = true;
    Send<Net::CheckPlayerNameRequest>(name)
        .Finally([this] { _waitingForResponse = false; })
        .Then([this, name, onChecked](const FlatBuffersNetworkResponse& answer) {
          // If the answer has no verdict, the name is accepted. The verdict in DataRoot must then
          // be ignored, because it is about an earlier name.
          const bool isJudged = answer.WasTypeUpdated<Tables::CheckName>();
          _reason = isJudged ? Services().DataRoot()->CheckName().Msg().value_or("") : "";
          _lastCheckedLogin = name;
          if (_reason.empty()) _lastCorrectCheckedLogin = name;
          if (Name() == name) ShowVerdict();
          onChecked(_reason.empty());
        })
        .Else([this, onChecked] {
          if (_wasSent) _infoSwitch->SetState(InfoState::Disabled);
          onChecked(false);
        });
  }
  void ChangeNameInternal() {
    _waitingForResponse = true;
    _changeNameButton->SetInteractable(false);
    Send<Net::ChangeNameRequest>(Name())
        .Finally([this] {
          _waitingForResponse = false;
          _changeNameButton->SetInteractable(true);
        })
        .Then([this] { Close(); });
  }

  Platform::Handle<Platform::TextField> _nameInputField;
  Platform::Handle<Platform::Label> _nameLength;
  Platform::Handle<MultiSwitch> _nameLengthLimitReached;
  Platform::Handle<Platform::Label> _wrongNameInfo;
  Platform::Handle<MultiSwitch> _infoSwitch;
  Platform::Handle<OstrelButton> _changeNameButton;
  Platform::Handle<OstrelButton> _cancelButton;
  float _inputAutoCheckNameCooldown = 1;

  // Set at run time, not by layouts.
  bool _waitingForResponse = false;
  bool _wasSent = false;  // whether the text was sent since its last change
  float _timer = 0;
  std::string _lastCheckedLogin;
  std::string _lastCorrectCheckedLogin;
  std::string _reason;  // why the last checked name was refused
};

const Platform::Registered<HeroProfileCreationPanelBehaviour> registered;

}  // namespace
}  // namespace Brannick::Ui
