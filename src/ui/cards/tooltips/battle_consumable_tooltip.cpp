#include "ui/cards/tooltips/battle_consumable_tooltip.h"

#include "app/contract/application_controller.h"
#include "app/contract/service_locator.h"
#include "base/format.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/label.h"
#include "platform/ui/layout.h"
#include "platform/ui/rect_transform.h"
#include "ui/cards/items/item_card.h"
#include "ui/toolkit/switches/multi_switches.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<BattleConsumableTooltip> registered;

}  // namespace

void BattleConsumableTooltip::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_root, _tooltipContainer, _tooltip, _name, _description, _count, _itemCard,
                _canvasGroup, _noTargetsInfoSwitch, _tooltipOffsetAllies, _tooltipOffsetEnemies,
                _tooltipOffsetGrid));
}

void BattleConsumableTooltip::CustomAwake() {
  SceneObject::CustomAwake();
  auto& application = *Services().ApplicationController();
  application.AddOnApplicationPause({this, &BattleConsumableTooltip::OnPause});
  application.AddOnApplicationFocus({this, &BattleConsumableTooltip::OnFocus});
}

void BattleConsumableTooltip::OnPause(const Ostrel::Core::GenericEventArgs<bool>& isPaused) {
  if (isPaused.Data() && _hideOnPause) Hide();
}

void BattleConsumableTooltip::OnFocus(const Ostrel::Core::GenericEventArgs<bool>& hasFocus) {
  if (!hasFocus.Data() && _hideOnPause) Hide();
}

void BattleConsumableTooltip::Show(const BattleItem& item, const Options& options) {
  _hideOnPause = options.HideOnPause;
  _root->Object().SetActive(true);
  const bool isBeingUsed = options.Position != Position::Custom;
  // While an item is being used, the tooltip stays invisible until `Place` has positioned it.
  _canvasGroup->SetAlpha(isBeingUsed ? 0 : 1);
  _name->SetText(item.Name);
  _description->SetText(item.Description);
  _count->SetText(Base::Format("{0}/{1}", item.CurrentStack, item.MaxStack));
  if (item.ItemTemplate) _itemCard->Setup(item.ItemTemplate);
  _noTargetsInfoSwitch->SetState(options.HasValidTarget);
  _noTargetsInfoSwitch->Object().SetActive(isBeingUsed);
  StopRoutines();
  StartRoutine(Place(options.Position));
}

Platform::Routine BattleConsumableTooltip::Place(Position position) {
  // The tooltip's height is only known once the texts have been laid out.
  Platform::Layout::Current().Rebuild(*_tooltip);
  co_await Platform::NextFrame();
  SetPosition(position);
  _canvasGroup->SetAlpha(1);
}

void BattleConsumableTooltip::SetPosition(Position position) {
  if (position == Position::Custom || !_grid) return;
  const Platform::RectTransform& space = *_tooltipContainer->Parent()->AsRectangle();
  const Platform::Rect grid = _grid->BoundsIn(space);
  float bottom = grid.Top() + _tooltipOffsetGrid;
  if (position == Position::TargetAllies) bottom = grid.Y + _tooltipOffsetAllies;
  if (position == Position::TargetEnemies) {
    bottom = grid.Top() - _tooltip->Height() - _tooltipOffsetEnemies;
  }
  const Platform::Vector3 place = _tooltipContainer->LocalPosition();
  // The distance from the container's position to the lower edge of the tooltip.
  const float below = _tooltip->BoundsIn(space).Y - place.Y;
  _tooltipContainer->SetLocalPosition({place.X, bottom - below, place.Z});
}

void BattleConsumableTooltip::Hide() {
  StopRoutines();
  _canvasGroup->SetAlpha(0);
  _root->Object().SetActive(false);
}

}  // namespace Brannick::Ui
