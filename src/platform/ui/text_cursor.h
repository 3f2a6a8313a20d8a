#pragma once

#include "platform/scene/handle.h"
#include "platform/ui/graphic.h"

namespace Platform {

class Label;

// Marks where the player types in a label. Draws a blinking caret at the end of the text, and a
// line below the letters that an input method hasn't finished yet.
class TextCursor : public Graphic {
 public:
  // Creates the cursor on a new child of the label.
  static TextCursor& MakeFor(Label& label);

  // Called after each change of the text. Restarts the blinking, so that the caret stays visible
  // while the player types.
  void Follow(size_t unfinishedLetters);

  void Draw(Drawing& drawing) const override;

 private:
  Handle<Label> _label;
  size_t _unfinishedLetters = 0;
  double _start = 0;
};

}  // namespace Platform
