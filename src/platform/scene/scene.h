#pragma once

#include <memory>
#include <span>
#include <string>

#include "platform/scene/game_object.h"

namespace Platform {

// A tree of objects that comes and goes as a whole. It is built asleep and then woken at once, so
// that all of it is there when the first hook runs.
class Scene {
 public:
  // One of its own, that belongs to no runtime. What is in it sleeps, and nobody finds it.
  explicit Scene(std::string name) : _name(std::move(name)) {}
  ~Scene();

  const std::string& Name() const { return _name; }
  std::span<const std::unique_ptr<GameObject>> Roots() const { return _roots; }
  GameObject& CreateRoot(std::string name, bool isActive = true);
  // By name, anywhere in the scene; null when there is none.
  GameObject* Find(std::string_view name) const;

  bool IsAwake() const { return _isAwake; }
  void Wake();

 private:
  friend class GameObject;
  friend class LifeCycle;
  friend class Runtime;

  std::string _name;
  GameObject::List _roots;
  bool _isAwake = false;
};

}  // namespace Platform
