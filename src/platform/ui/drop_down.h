#pragma once

#include <string>
#include <vector>

#include "platform/scene/scene_event.h"
#include "platform/ui/selectable.h"

namespace Platform {

class Button;
class Label;

// Shows the chosen option. When touched, it opens a list of all options. A touch outside the list
// closes it.
class DropDown : public Selectable, public IPointerClickHandler {
 public:
  const std::vector<std::string>& Options() const { return _options; }
  void SetOptions(std::vector<std::string> options);
  // The index of the chosen option. Indices that don't exist are clamped.
  int Value() const { return _value; }
  void SetValue(int value) { Set(value, true); }
  void SetValueSilently(int value) { Set(value, false); }

  SceneEvent<int>& OnValueChanged() { return _onValueChanged; }

  bool IsOpen() const { return static_cast<bool>(_list); }
  void Open();
  void Close();

  void OnPointerClick(PointerEvent& event) override;
  void OnEnabled() override;
  void OnDisabled() override;
  void Describe(Fields& fields) override;

 private:
  void Set(int value, bool isReported);
  void Choose(int value);
  void ShowValue();
  void Place(RectTransform& list, float wantedHeight) const;
  void AddItem(GameObject& content, int index);
  Button& MakeItem(GameObject& content) const;

  std::vector<std::string> _options;
  int _value = 0;
  Handle<Label> _caption;
  Handle<Button> _itemTemplate;  // contains a label; if null, items have a default look
  SceneEvent<int> _onValueChanged;

  // Set at run time, while the list is open.
  Handle<GameObject> _list;
};

}  // namespace Platform
