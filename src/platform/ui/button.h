#pragma once

#include "platform/scene/scene_event.h"
#include "platform/ui/selectable.h"

namespace Platform {

class Button : public Selectable, public IPointerClickHandler {
 public:
  SceneEvent<>& OnClick() { return _onClick; }

  void OnPointerClick(PointerEvent& event) override;
  // The same as a click, without a pointer.
  void Press();
  void Describe(Fields& fields) override;

 private:
  SceneEvent<> _onClick;
};

}  // namespace Platform
