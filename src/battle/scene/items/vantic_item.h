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

// Plays one kind of records on its item's view.
class IVanticItemBehaviour {
 public:
  virtual ~IVanticItemBehaviour() = default;
  virtual void Init(VanticItemBase& vanticItem) = 0;
  virtual void Leave() = 0;
};

// Destroys its item's view. The end comes when all that hangs on the destruction has been released.
class IVanticItemDestroyBehaviour {
 public:
  virtual ~IVanticItemDestroyBehaviour() = default;
  virtual bool IsDestroyAnimationEnded() const = 0;
};

// The view of an item of the grid. What it does to a record is up to its behaviours.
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
  // Enters from that far away.
  void InitWithMove(Battle::ItemBase& item, Place place, Platform::Vector2 offset);
  // From now on it hears of nothing more; it only plays its end.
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
  // Items lie over those of the rows above, and overlays over what they cover, also when that is
  // new.
  void SetSortingOrder();
  void SetGrayscale(float amount);
  void SetHighlight(bool isHighlighted);

  // Of two movements at the same time the newer one leads.
  const IVanticItemBehaviour* Mover() const { return _mover; }
  void SetMover(const IVanticItemBehaviour* mover) { _mover = mover; }

 protected:
  void CustomAwake() override;
  void CustomOnEnable() override;

 private:
  std::pair<int32_t, bool> DrawOrder() const;

  // At run time.
  Battle::Ref<Battle::ItemBase> _item;
  Place _place;
  std::vector<IVanticItemBehaviour*> _behaviourComponents;
  std::vector<IVanticItemDestroyBehaviour*> _itemDestroyBehaviours;
  Platform::Handle<VanticItemPicture> _picture;
  Platform::Handle<Platform::Animator> _animator;
  const IVanticItemBehaviour* _mover = nullptr;
  bool _isRetired = false;
};

// Shows an item, on the grid or off it. The key of a battle event looks like what the event counts.
void ShowItem(VanticItemPicture& picture, const Battle::ItemBase& item,
              const BattleScene::VanticGameController& controller);

}  // namespace Brannick::BattleScene
