#pragma once

#include <memory>

#include "app/contract/scene_object.h"

namespace Brannick::Model {
class ItemTemplate;
}

namespace Brannick::Ui {

// An extension of a component that shows an item, such as a hint about the item.
class ItemExtension : public SceneObject {
 public:
  // `item` is null if the component shows something other than an item.
  virtual void SetItem(const std::shared_ptr<Model::ItemTemplate>& item) = 0;
};

}  // namespace Brannick::Ui
