#pragma once

#include "platform/scene_event.h"
#include "platform/ui/selectable.h"

namespace Platform {

class Toggle;

// Of its toggles one is on at most, and always one unless it allows none.
class ToggleGroup : public UiComponent {
 public:
  bool AllowsNone() const { return _allowsNone; }
  void SetAllowsNone(bool allows) { _allowsNone = allows; }

  // Those at work that belong to it.
  std::vector<Toggle*> Toggles() const;
  Toggle* ActiveToggle() const;
  void SetAllOff();

  void Describe(Fields& fields) override;

 private:
  friend class Toggle;

  void Add(Toggle& toggle);
  void Remove(Toggle& toggle);
  bool HasAnotherOn(const Toggle& toggle) const;

  bool _allowsNone = false;

  // At run time.
  std::vector<Handle<Toggle>> _toggles;
};

// A switch that the player turns on and off.
class Toggle : public Selectable, public IPointerClickHandler {
 public:
  bool IsOn() const { return _isOn; }
  void SetIsOn(bool isOn) { Set(isOn, true); }
  void SetIsOnSilently(bool isOn) { Set(isOn, false); }

  ToggleGroup* Group() const;
  void SetGroup(ToggleGroup* group);
  // Only seen while it is on.
  Graphic* Mark() const;
  void SetMark(Graphic* mark);

  SceneEvent<bool>& OnValueChanged() { return _onValueChanged; }

  void OnPointerClick(PointerEvent& event) override;
  void OnEnabled() override;
  void OnDisabled() override;
  void Describe(Fields& fields) override;

 private:
  void Set(bool isOn, bool isReported);
  void TurnOthersOff();
  void ShowMark(bool isInstant);

  bool _isOn = true;
  Handle<ToggleGroup> _group;
  Handle<Graphic> _mark;
  SceneEvent<bool> _onValueChanged;
};

}  // namespace Platform
