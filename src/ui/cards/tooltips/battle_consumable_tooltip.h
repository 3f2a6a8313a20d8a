#pragma once

#include <array>

#include "app/contract/scene_object.h"
#include "base/enum_names.h"
#include "framework/core/events/event_args.h"
#include "platform/scene/game_object.h"
#include "platform/scene/handle.h"
#include "platform/ui/rect_transform.h"
#include "ui/cards/screens.h"

namespace Platform {
class CanvasGroup;
class Label;
class RectTransform;
}  // namespace Platform

namespace Brannick::Ui {

class InventoryItemInstanceCardBehaviour;
class MultiSwitch;

// Explains an item for battles, beside the heroes, enemies or tiles that it is used on.
class BattleConsumableTooltip : public SceneObject {
 public:
  enum class Position : int32_t { TargetAllies = 0, TargetEnemies = 1, TargetGrid = 2, Custom = 3 };
  friend constexpr auto EnumNames(Position) {
    using enum Position;
    return std::to_array<Base::EnumEntry>({{TargetAllies, "TargetAllies"},
                                           {TargetEnemies, "TargetEnemies"},
                                           {TargetGrid, "TargetGrid"},
                                           {Custom, "Custom"}});
  }
  struct Options {
    // `Custom` doesn't move the tooltip.
    BattleConsumableTooltip::Position Position = Position::Custom;
    bool HasValidTarget = true;
    bool HideOnPause = false;  // when the game leaves the foreground
  };

  // Sets the grid to which the positions refer. Not needed for `Custom`.
  void Init(Platform::RectTransform& grid) { _grid = &grid; }
  void Show(const BattleItem& item, const Options& options);
  void Hide();
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  void OnPause(const Ostrel::Core::GenericEventArgs<bool>& isPaused);
  void OnFocus(const Ostrel::Core::GenericEventArgs<bool>& hasFocus);
  Platform::Routine Place(Position position);
  void SetPosition(Position position);

  Platform::Handle<Platform::RectTransform> _root;
  Platform::Handle<Platform::RectTransform> _tooltipContainer;
  Platform::Handle<Platform::RectTransform> _tooltip;
  Platform::Handle<Platform::Label> _name;
  Platform::Handle<Platform::Label> _description;
  Platform::Handle<Platform::Label> _count;
  Platform::Handle<InventoryItemInstanceCardBehaviour> _itemCard;
  Platform::Handle<Platform::CanvasGroup> _canvasGroup;
  Platform::Handle<MultiSwitch> _noTargetsInfoSwitch;
  float _tooltipOffsetAllies = 25;
  float _tooltipOffsetEnemies = 25;
  float _tooltipOffsetGrid = 25;

  // Set at run time, not by layouts.
  Platform::Handle<Platform::RectTransform> _grid;
  bool _hideOnPause = false;
};

}  // namespace Brannick::Ui
