#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "app/contract/panel_behaviour.h"
#include "app/contract/panel_type.h"
#include "base/enum_names.h"

namespace Platform {
class Label;
}

namespace Brannick::Ui {

class MultiSwitch;

struct ConfirmationPopupConfig {
  static constexpr auto Screen = PanelType::ConfirmationPopup;

  enum class Result : int32_t { Unknown, LeftButtonClicked, RightButtonClicked, BackButtonClicked };
  enum class ButtonColor : int32_t { Yellow, Blue, Green, Red };

  // Texts in the player's language. Missing ones are replaced by default texts, in which the left
  // button says no.
  std::optional<std::string> Title;
  std::optional<std::string> Text;
  std::optional<std::string> LeftButtonText;
  std::optional<std::string> RightButtonText;
  Base::Callback<void(Result)> ResultCallback;
  ButtonColor LeftButtonColor = ButtonColor::Blue;
  ButtonColor RightButtonColor = ButtonColor::Red;
};

// Asks the player a question. The callback receives one answer each time the popup opens:
//
//   Open(ConfirmationPopup::Config{
//       .Text = "Leave the battle?",
//       .ResultCallback = ConfirmationPopup::IfRight({this, &BattlePause::Leave})});
class ConfirmationPopup : public PanelOf<ConfirmationPopupConfig> {
 public:
  using Config = ConfirmationPopupConfig;
  using Result = Config::Result;
  using ButtonColor = Config::ButtonColor;

  // Returns a callback that calls `action` only if the player presses the left button. `IfRight`
  // does the same for the right one.
  static Base::Callback<void(Result)> IfLeft(Base::Callback<void()> action) {
    return If(Result::LeftButtonClicked, std::move(action));
  }
  static Base::Callback<void(Result)> IfRight(Base::Callback<void()> action) {
    return If(Result::RightButtonClicked, std::move(action));
  }

  ConfirmationPopup() : ConfirmationPopup(Config::Screen) {}

  void OnLeftButtonClicked() { Answer(Result::LeftButtonClicked); }
  void OnRightButtonClicked() { Answer(Result::RightButtonClicked); }
  void OnSystemBackButtonPressed() override;
  bool IsDone() const override { return _isAnswered; }

  void Describe(Platform::Fields& fields) override;

 protected:
  explicit ConfirmationPopup(Brannick::PanelType type,
                             Brannick::PanelConfig panelConfig = {.IsFullScreen = false})
      : PanelOf(type, panelConfig) {}

  void Setup(Config& config) override;

 private:
  static Base::Callback<void(Result)> If(Result wanted, Base::Callback<void()> action) {
    return [wanted, action = std::move(action)](Result result) {
      if (result == wanted) action();
    };
  }
  void Answer(Result result);

  Platform::Handle<Platform::Label> _titleLabel;
  Platform::Handle<Platform::Label> _textLabel;
  Platform::Handle<Platform::Label> _leftButtonLabel;
  Platform::Handle<Platform::Label> _rightButtonLabel;
  Platform::Handle<MultiSwitch> _leftButtonTypeSwitch;
  Platform::Handle<MultiSwitch> _rightButtonTypeSwitch;

  // Set at run time, not by layouts.
  Base::Callback<void(Result)> _onAnswered;
  bool _isAnswered = false;
};

}  // namespace Brannick::Ui
