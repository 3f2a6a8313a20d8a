#pragma once

#include <optional>
#include <string>

#include "platform/scene/scene_event.h"
#include "platform/ui/alignment.h"
#include "platform/ui/input.h"
#include "platform/ui/selectable.h"

namespace Platform {

class Label;
class TextCursor;

// A field in which the player can type. `OnValueChanged` isn't called for changes by `SetText`.
class TextField : public Selectable, public IPointerClickHandler, public IKeyboardTarget {
 public:
  const std::string& Text() const { return _text; }
  void SetText(const std::string& text);
  // The maximum number of characters. 0 means no limit.
  int CharacterLimit() const { return _characterLimit; }

  bool IsFocused() const;
  void Focus();
  void LeaveFocus();

  SceneEvent<std::string>& OnSelected() { return _onSelected; }
  SceneEvent<std::string>& OnValueChanged() { return _onValueChanged; }
  SceneEvent<std::string>& OnEndEdit() { return _onEndEdit; }

  void OnPointerClick(PointerEvent& event) override;
  void OnFocusGained() override;
  void OnFocusLost() override;
  void OnTyped(std::string_view text) override;
  void OnComposed(std::string_view unfinished) override;
  void OnErased() override;
  void OnSubmitted() override;
  Rect PlaceOnScreen() const override;
  void OnEnabled() override;
  void OnDisabled() override;
  void Describe(Fields& fields) override;

 protected:
  bool IsHighlighted() const override { return IsFocused(); }

 private:
  bool Accepts(char32_t letter) const;
  std::string WithinLimit(std::string_view text) const;
  void Change(std::string text);
  void Show();
  void KeepEndInView();

  std::string _text;
  int _characterLimit = 0;
  bool _isMultiLine = false;
  Handle<Label> _label;
  Handle<Label> _placeholder;  // visible while the field is empty
  SceneEvent<std::string> _onSelected;
  SceneEvent<std::string> _onValueChanged;
  SceneEvent<std::string> _onEndEdit;

  // Set at run time, not by layouts.
  std::string _unfinished;  // what an input method has not finished yet
  // The label's normal alignment. Only set while the text is too long for the label.
  std::optional<Alignment> _usualAlignment;
  Handle<TextCursor> _cursor;  // null without the focus
};

}  // namespace Platform
