#pragma once

#include <memory>

#include "app/contract/scene_object.h"

namespace Brannick::Model {
class ItemTemplate;
}

namespace Brannick::Ui {

// An add-on of whatever shows an item, such as a hint about it.
class ItemExtension : public SceneObject {
 public:
  // Null for something that is no item.
  virtual void SetItem(const std::shared_ptr<Model::ItemTemplate>& item) = 0;
};

}  // namespace Brannick::Ui
