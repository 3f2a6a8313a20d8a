#pragma once

#include <string>

#include "platform/scene/handle.h"
#include "platform/ui/button.h"

namespace Brannick::Ui {

class TextSetter;

// A button with a text in the player's language. In a `.tree` file it takes one line. If its object
// is named after an operation of the screen, the button calls that operation:
//
//   object "Claim" { TextButton { _look: Green _tag: "T_CLAIM" _text: "Claim" } }
class TextButton : public Platform::Button {
 public:
  // Shows `text` if there is no translation.
  void SetText(std::string tag, std::string text);

  void OnAwake() override;
  void OnRectangleChanged() override;
  void Describe(Platform::Fields& fields) override;

 private:
  // Fits the size of the letters to the height of the button, unless the button is in a menu or the
  // layout has its own label.
  void FitText() const;

  std::string _tag;
  std::string _text;
  Platform::Handle<TextSetter> _caption;
};

}  // namespace Brannick::Ui
