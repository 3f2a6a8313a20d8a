#include "app/contract/extended_behaviour.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/scene/handle.h"
#include "platform/ui/canvas.h"

namespace Brannick::Ui {
namespace {

// Keeps the list of a drop-down in the sorting layer of its screen, which changes when other
// screens open.
class DropDownFix : public ExtendedBehaviour {
 public:
  void OnUpdate() override;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Platform::Canvas> _parentCanvas;

  // Set at run time, not by layouts.
  Platform::Handle<Platform::Canvas> _canvas;
};

const Platform::Registered<DropDownFix> registered;

}  // namespace

void DropDownFix::OnUpdate() {
  if (!_canvas) _canvas = Object().Get<Platform::Canvas>();
  if (_canvas && _parentCanvas) _canvas->SetSortingLayerId(_parentCanvas->SortingLayerId());
}

void DropDownFix::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields.Optional(FIELDS(_parentCanvas));
}

}  // namespace Brannick::Ui
