#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "app/contract/panel_behaviour.h"
#include "base/enum_names.h"

namespace Platform {
class Label;
}

namespace Brannick::Ui {

class MultiSwitch;

// Asks the player a question, and answers it once for each opening:
//
//   const auto question = std::make_shared<ConfirmationPopup::Config>();
//   question->Text = "Leave the battle?";
//   question->ResultCallback = {this, &BattlePause::OnAnswer};
//   ShowPanel(PanelType::ConfirmationPopup, question);
class ConfirmationPopup : public PanelBehaviour {
 public:
  enum class Result : int32_t { Unknown, LeftButtonClicked, RightButtonClicked, BackButtonClicked };
  enum class ButtonColor : int32_t { Yellow, Blue, Green, Red };
  friend constexpr auto EnumNames(ButtonColor) {
    using enum ButtonColor;
    return std::to_array<Base::EnumEntry>(
        {{Yellow, "Yellow"}, {Blue, "Blue"}, {Green, "Green"}, {Red, "Red"}});
  }

  struct Config : PanelSetupConfig {
    // In the player's language. What is left out gets a usual text: the left button says no.
    std::optional<std::string> Title;
    std::optional<std::string> Text;
    std::optional<std::string> LeftButtonText;
    std::optional<std::string> RightButtonText;
    Base::Callback<void(Result)> ResultCallback;
    ButtonColor LeftButtonColor = ButtonColor::Blue;
    ButtonColor RightButtonColor = ButtonColor::Red;
  };

  ConfirmationPopup() : ConfirmationPopup(Brannick::PanelType::ConfirmationPopup) {}

  void OnLeftButtonClicked() { Answer(Result::LeftButtonClicked); }
  void OnRightButtonClicked() { Answer(Result::RightButtonClicked); }
  void OnSystemBackButtonPressed() override;
  bool IsDone() const override { return _isAnswered; }

  void Describe(Platform::Fields& fields) override;

 protected:
  explicit ConfirmationPopup(Brannick::PanelType type)
      : PanelBehaviour(type, {.IsFullScreen = false, .AllowBackAction = true}) {}

  void Setup(const PanelSetupConfigPointer& config) override;

 private:
  void Answer(Result result);

  Platform::Handle<Platform::Label> _titleLabel;
  Platform::Handle<Platform::Label> _textLabel;
  Platform::Handle<Platform::Label> _leftButtonLabel;
  Platform::Handle<Platform::Label> _rightButtonLabel;
  Platform::Handle<MultiSwitch> _leftButtonTypeSwitch;
  Platform::Handle<MultiSwitch> _rightButtonTypeSwitch;

  // At run time.
  std::shared_ptr<const Config> _config;
  bool _isAnswered = false;
};

}  // namespace Brannick::Ui
