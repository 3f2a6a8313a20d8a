#include "ui/toolkit/looks/drop_down_fix.h"

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/canvas.h"

namespace Brannick::Ui {
namespace {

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
