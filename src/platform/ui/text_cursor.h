#pragma once

#include "platform/scene/handle.h"
#include "platform/ui/graphic.h"

namespace Platform {

class Label;

// Shows the typing position in a label: a blinking caret at the end of the text, and a line below
// the letters that an input method has not finished yet.
class TextCursor : public Graphic {
 public:
  // Creates the cursor as a child of the label's object.
  static TextCursor& MakeFor(Label& label);

  // Called after each change of the text. Restarts the blinking, so that the caret stays visible
  // during typing.
  void Follow(size_t unfinishedLetters);

  void Draw(Drawing& drawing) const override;

 private:
  Handle<Label> _label;
  size_t _unfinishedLetters = 0;
  double _start = 0;
};

}  // namespace Platform
