#pragma once

#include "platform/scene/component.h"

namespace Platform {

// Settings for an object and all its descendants. The settings of nested groups are combined, up to
// a group that ignores its parent groups.
class CanvasGroup : public Component {
 public:
  float Alpha() const { return _alpha; }
  void SetAlpha(float alpha);  // from 0 to 1
  bool IsInteractable() const { return _isInteractable; }
  void SetInteractable(bool isInteractable);
  // Like SetInteractable(false), but controls keep their look. For objects that are disappearing.
  void Freeze() { _isInteractable = false; }
  bool BlocksRayCasts() const { return _blocksRayCasts; }
  void SetBlocksRayCasts(bool blocks) { _blocksRayCasts = blocks; }
  bool IgnoresParentGroups() const { return _ignoresParentGroups; }

  void OnEnabled() override;
  void OnDisabled() override { OnEnabled(); }
  void Describe(Fields& fields) override;

  // The combined settings of all groups that affect an object.
  struct Effect {
    float Alpha = 1;
    bool IsInteractable = true;
    bool BlocksRayCasts = true;
  };
  static Effect On(const GameObject& object);

 private:
  void TellControls() const;

  float _alpha = 1;
  bool _isInteractable = true;
  bool _blocksRayCasts = true;
  bool _ignoresParentGroups = false;
};

}  // namespace Platform
