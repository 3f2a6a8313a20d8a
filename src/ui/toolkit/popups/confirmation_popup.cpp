#include "ui/toolkit/popups/confirmation_popup.h"

#include "app/contract/service_locator.h"
#include "model/texts/localization.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/label.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<ConfirmationPopup> registered;

void Show(const Platform::Handle<Platform::Label>& label, const std::optional<std::string>& text,
          std::string_view defaultTag) {
  if (!label) return;
  auto* const texts = SceneObject::Services().Localization();
  label->SetText(text ? *text : texts ? texts->Translate(defaultTag) : std::string(defaultTag));
}

}  // namespace

void ConfirmationPopup::Setup(Config& config) {
  _isAnswered = false;
  _onAnswered = config.ResultCallback;
  Show(_titleLabel, config.Title, "T_CONFIRMATION_POPUP_DEFAULT_TITLE");
  Show(_textLabel, config.Text, "T_CONFIRMATION_POPUP_DEFAULT_TEXT");
  Show(_leftButtonLabel, config.LeftButtonText, "T_CONFIRMATION_POPUP_DEFAULT_BUTTON_NO");
  Show(_rightButtonLabel, config.RightButtonText, "T_CONFIRMATION_POPUP_DEFAULT_BUTTON_YES");
  if (_leftButtonTypeSwitch) _leftButtonTypeSwitch->SetState(config.LeftButtonColor);
  if (_rightButtonTypeSwitch) _rightButtonTypeSwitch->SetState(config.RightButtonColor);
}

void ConfirmationPopup::Answer(Result result) {
  if (std::exchange(_isAnswered, true)) return;
  const auto onAnswered = _onAnswered;
  onAnswered(result);
  // Stays open if the callback has asked another question, because this popup shows that one too.
  if (_isAnswered) Close();
}

void ConfirmationPopup::OnSystemBackButtonPressed() {
  if (AcceptsSystemBackButton()) Answer(Result::BackButtonClicked);
}

void ConfirmationPopup::Describe(Platform::Fields& fields) {
  PanelBehaviour::Describe(fields);
  fields(FIELDS(_titleLabel, _textLabel, _leftButtonLabel, _rightButtonLabel, _leftButtonTypeSwitch,
                _rightButtonTypeSwitch));
  fields.Press("OnLeftButtonClicked", &ConfirmationPopup::OnLeftButtonClicked);
  fields.Press("OnRightButtonClicked", &ConfirmationPopup::OnRightButtonClicked);
}

}  // namespace Brannick::Ui
