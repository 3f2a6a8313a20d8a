#pragma once

#include "platform/scene/handle.h"
#include "platform/ui/graphic.h"

namespace Platform {

class Label;

// Shows in a label where one types: a caret that blinks at its end, and a line below the letters
// that an input method has not finished yet.
class TextCursor : public Graphic {
 public:
  // Lies on the label, on an object of its own.
  static TextCursor& MakeFor(Label& label);

  // While one types it doesn't blink.
  void Follow(size_t unfinishedLetters);

  void Draw(Drawing& drawing) const override;

 private:
  Handle<Label> _label;
  size_t _unfinishedLetters = 0;
  double _start = 0;
};

}  // namespace Platform
