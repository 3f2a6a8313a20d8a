#pragma once

#include "platform/scene/component.h"

namespace Platform {

// Settings for everything on its object and below. Groups within groups add up, up to one that
// ignores those above it.
class CanvasGroup : public Component {
 public:
  float Alpha() const { return _alpha; }
  void SetAlpha(float alpha);  // from 0 to 1
  bool IsInteractable() const { return _isInteractable; }
  void SetInteractable(bool isInteractable);
  // The same as false, but the controls keep their looks: for what is on its way out.
  void Freeze() { _isInteractable = false; }
  bool BlocksRayCasts() const { return _blocksRayCasts; }
  void SetBlocksRayCasts(bool blocks) { _blocksRayCasts = blocks; }
  bool IgnoresParentGroups() const { return _ignoresParentGroups; }

  void OnEnabled() override;
  void OnDisabled() override { OnEnabled(); }
  void Describe(Fields& fields) override;

  // What all groups together say about an object.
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
