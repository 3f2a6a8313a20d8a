#pragma once

#include "app/contract/extended_behaviour.h"
#include "platform/scene/handle.h"

namespace Platform {
class Canvas;
}

namespace Brannick::Ui {

// Keeps the list of a drop-down in the drawing layer of its screen, which moves when others open.
class DropDownFix : public ExtendedBehaviour {
 public:
  void OnUpdate() override;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Platform::Canvas> _parentCanvas;

  // At run time.
  Platform::Handle<Platform::Canvas> _canvas;
};

}  // namespace Brannick::Ui
