#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "base/format.h"
#include "base/type_name.h"
#include "framework/core/engine/prefab_pool.h"
#include "platform/scene/game_object.h"
#include "platform/scene/handle.h"
#include "platform/ui/rect_transform.h"
#include "services/log/glog.h"

namespace Brannick::Ui {

// The views of a short list that is rebuilt now and then, with objects from a pool. A view can have
// a method `Clear`, which is called before it returns to the pool.
template <class View>
class PooledViews {
 public:
  using Pool = std::shared_ptr<Ostrel::Vantic::IPrefabPool>;

  // Gives all current views back to the old pool. New views come from `pool`.
  void SetPool(Pool pool) {
    ReturnAll();
    _pool = std::move(pool);
  }

  // Returns null and logs a warning if the pool has no such view.
  View* Add(const Platform::RectTransform& parent) {
    Platform::GameObject* const object = _pool ? _pool->GetOrCreate(&parent.Object()) : nullptr;
    View* const view = object ? object->template Get<View>() : nullptr;
    if (!view) {
      GLog::Warning(Base::Format("Can't get prefab from pool with valid type {0}",
                                 Base::ShortTypeName<View>()));
      return nullptr;
    }
    object->Transform().SetLocalScale({1, 1, 1});  // setting the parent has changed the local scale
    object->SetActive(true);
    _views.emplace_back(view);
    return view;
  }

  void ReturnAll() {
    for (const auto& view : std::exchange(_views, {}))
      Return(view);
  }
  template <class Test>
  void ReturnIf(const Test& test) {
    std::erase_if(_views, [&](const auto& view) {
      if (view && !test(*view)) return false;
      Return(view);
      return true;
    });
  }

  // In the order in which they were added.
  const std::vector<Platform::Handle<View>>& All() const { return _views; }

 private:
  void Return(const Platform::Handle<View>& view) const {
    if (!view) return;
    if constexpr (requires { view->Clear(); }) view->Clear();
    _pool->Return(&view->Object());
  }

  Pool _pool;
  std::vector<Platform::Handle<View>> _views;
};

}  // namespace Brannick::Ui
