#pragma once

#include <memory>
#include <span>
#include <string>

#include "platform/scene/game_object.h"

namespace Platform {

// A set of object trees that is added and removed as a whole. Its objects stay inactive until Wake,
// so that all of them exist when the first hook runs.
class Scene {
 public:
  // A scene that is created directly, not by Runtime::AddScene, belongs to no runtime. Searches
  // don't find its objects, which stay inactive.
  explicit Scene(std::string name) : _name(std::move(name)) {}
  ~Scene();

  const std::string& Name() const { return _name; }
  std::span<const std::unique_ptr<GameObject>> Roots() const { return _roots; }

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
