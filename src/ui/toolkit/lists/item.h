#pragma once

#include <memory>
#include <string_view>

#include "base/type_name.h"
#include "platform/scene/scene_event.h"

namespace Brannick::Ui {

// Any object that a list shows, either from the model or a record that a screen has created. Lists
// only compare the identity of items. A card asks for the type that it expects:
//
//   if (const auto hero = item.As<Model::HeroInstance>()) Show(*hero);
class Item {
 public:
  Item() = default;
  template <class T>
  Item(std::shared_ptr<T> object)
      : _object(std::move(object)), _type(Base::TypeName<std::remove_const_t<T>>()) {}

  // Null if the item is empty or has another type.
  template <class T>
  std::shared_ptr<T> As() const {
    if (_type != Base::TypeName<T>()) return nullptr;
    return std::shared_ptr<T>(_object, static_cast<T*>(const_cast<void*>(_object.get())));
  }

  explicit operator bool() const { return _object != nullptr; }
  friend bool operator==(const Item& a, const Item& b) { return a._object == b._object; }
  const void* Identity() const { return _object.get(); }

 private:
  std::shared_ptr<const void> _object;
  std::string_view _type;
};

// Raised by a slot with the item that it shows now.
using ItemChangedEvent = Platform::SceneEvent<Item>;

}  // namespace Brannick::Ui
