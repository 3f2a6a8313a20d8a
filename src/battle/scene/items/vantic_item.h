#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "app/contract/scene_object.h"
#include "battle/engine/core/point2int.h"
#include "battle/engine/core/shared.h"
#include "battle/engine/grid/item.h"
#include "battle/scene/forward.h"
#include "platform/math/vector.h"
#include "platform/scene/handle.h"

namespace Ostrel::Vantic {
class IPrefabPool;
}
namespace Platform {
class Animator;
}

namespace Brannick::BattleScene {

class VanticItemPicture;

// A component of an item's view that shows one kind of event, such as a move.
class IVanticItemBehaviour {
 public:
  virtual ~IVanticItemBehaviour() = default;
  virtual void Init(VanticItemBase& vanticItem) = 0;
  virtual void Leave() = 0;
};

// A component that shows the destruction of its item. The animation counts as ended when the
// consequences of the destruction have been handed to the playback queue.
class IVanticItemDestroyBehaviour {
 public:
  virtual ~IVanticItemDestroyBehaviour() = default;
  virtual bool IsDestroyAnimationEnded() const = 0;
};

// The view of an item on the grid. Its behaviours show what happens to the item.
class VanticItemBase : public SceneObject {
 public:
  using Pool = std::shared_ptr<Ostrel::Vantic::IPrefabPool>;
  struct Place {
    BattleScene::VanticGrid* Grid = nullptr;
    Battle::Point2Int Position;
    Pool PrefabPool;
    bool InstantShow = false;
  };

  void Init(Battle::ItemBase& item, Place place);
  // Lets the view enter its slot from a point that is `offset` away.
  void InitWithMove(Battle::ItemBase& item, Place place, Platform::Vector2 offset);
  // From now on, the view only plays its last animation, and ignores what happens to the item.
  void Retire();
  void ReturnToPool();

  Battle::ItemBase* Item() const { return _item.get(); }
  const Battle::Point2Int& Position() const { return _place.Position; }
  void SetPosition(Battle::Point2Int position) { _place.Position = position; }
  BattleScene::VanticGrid& VanticGrid() const { return *_place.Grid; }
  VanticItemPicture& Picture() const;
  Platform::Animator& Animator() const;

  bool IsDestroyAnimationEnded() const;
  bool IsMoving() const;
  // Draws the item in front of those in the rows above it, and an overlay in front of the items
  // that it covers, even if they are newer.
  void SetSortingOrder();
  void SetGrayscale(float amount);
  void SetHighlight(bool isHighlighted);

  // The behaviour that moves the view. If two movements overlap, the newer one wins.
  const IVanticItemBehaviour* Mover() const { return _mover; }
  void SetMover(const IVanticItemBehaviour* mover) { _mover = mover; }

 protected:
  void CustomAwake() override;
  void CustomOnEnable() override;

 private:
  std::pair<int32_t, bool> DrawOrder() const;

  // Set at run time, not by layouts.
  Battle::Ref<Battle::ItemBase> _item;
  Place _place;
  std::vector<IVanticItemBehaviour*> _behaviourComponents;
  std::vector<IVanticItemDestroyBehaviour*> _itemDestroyBehaviours;
  Platform::Handle<VanticItemPicture> _picture;
  Platform::Handle<Platform::Animator> _animator;
  const IVanticItemBehaviour* _mover = nullptr;
  bool _isRetired = false;
};

// Shows an item in `picture`. The item needn't be on the grid. An EventKey looks like the item that
// counts as score in the current event.
void ShowItem(VanticItemPicture& picture, const Battle::ItemBase& item,
              const BattleScene::VanticGameController& controller);

}  // namespace Brannick::BattleScene
