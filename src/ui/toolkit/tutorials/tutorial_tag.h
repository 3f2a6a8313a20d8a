#pragma once

#include <string>
#include <string_view>

#include "app/contract/scene_object.h"
#include "platform/scene/handle.h"

namespace Platform {
class Canvas;
class RayCaster;
class RectTransform;
}  // namespace Platform

namespace Brannick::Ui {

// Marks an object for which a tutorial may wait, or at which it may point. The tutorial step that
// names this tag raises the object above everything that is blocked.
class TutorialTag : public SceneObject {
 public:
  ~TutorialTag() override;

  // For one of several similar objects: appends `id` to the tag of the layout.
  void SetupTag(std::string_view id);
  const std::string& Tag() const { return _currentTag; }
  const Platform::Handle<Platform::RectTransform>& Rect() const { return _transform; }
  bool UpdateHandOnUpdate() const { return _updateHandOnUpdate; }

  void OnClick();
  // Raises the object if the current step points at its tag, or always if `force` is set.
  void Activate(bool force = false);
  void Deactivate();

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomOnEnable() override;

 private:
  static ITutorialManager* Tutorials();
  void Announce();
  void OnStepChanged(const Ostrel::Core::EventArgs&);

  std::string _tag;
  bool _registerOnEnable = true;
  bool _updateHandOnUpdate = true;
  Platform::Handle<Platform::RectTransform> _transform;

  // Set at run time, not by layouts.
  std::string _currentTag;
  bool _afterSetup = false;
  bool _activated = false;
  bool _canvasCreated = false;
  bool _graphicRaycasterCreated = false;
  Platform::Handle<Platform::Canvas> _canvas;
  Platform::Handle<Platform::RayCaster> _rayCaster;
  bool _overrideSorting = false;
  int _sortingOrder = 0;
  int _sortingLayerId = 0;
};

}  // namespace Brannick::Ui
