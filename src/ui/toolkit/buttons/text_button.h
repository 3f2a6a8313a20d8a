#pragma once

#include <string>

#include "platform/scene/handle.h"
#include "platform/ui/button.h"

namespace Brannick::Ui {

class TextSetter;

// A button with a text in the player's language. In a tree it takes one line, also where a screen's
// operation stands behind it:
//
//   object "Claim" { RectTransform { ... } TextButton { _look: Green _tag: "T_CLAIM" _text: "Claim"
//   } }
class TextButton : public Platform::Button {
 public:
  // Without a translation the text is shown.
  void SetText(std::string tag, std::string text);

  void OnAwake() override;
  void OnRectangleChanged() override;
  void Describe(Platform::Fields& fields) override;

 private:
  // Letters as high as the button allows, unless a layout has drawn them.
  void FitText() const;

  std::string _tag;
  std::string _text;
  Platform::Handle<TextSetter> _caption;
};

}  // namespace Brannick::Ui
