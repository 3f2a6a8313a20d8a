#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace Platform {

class EngineObject;
class GameObject;

// Names what is in a tree by its path. "Canvas/List/Row[2]" is the third row below the list, and
// "Canvas/List:Label[1]" the second label on the list itself. "./Row" begins at the object whose
// component names it, and "/Canvas" is looked for in the scenes of the runtime instead. The trees
// stay as they are in the meantime.
class TreePaths {
 public:
  using Fits = std::function<bool(EngineObject& target)>;

  explicit TreePaths(std::vector<GameObject*> roots);
  ~TreePaths();

  // After a change all the same.
  void Forget() { _levels.clear(); }

  // Without a class it is the object itself, or the first of its components that fits. Null when
  // there is none.
  EngineObject* Find(std::string_view path, GameObject& self, const Fits& fits);
  // Nothing for what can't be found by any path.
  std::optional<std::string> PathOf(const EngineObject& target, const GameObject& self,
                                    const Fits& fits);

 private:
  // The objects beside each other, by their names.
  using Level = std::unordered_map<std::string_view, std::vector<GameObject*>>;

  TreePaths& Outside();
  Level& Below(const GameObject* parent);
  static std::optional<size_t> PlaceIn(const Level& level, const GameObject& object);
  GameObject* FindObject(std::string_view path, GameObject* from);
  std::optional<std::string> PathOfObject(const GameObject& object);

  std::vector<GameObject*> _roots;
  std::unordered_map<const GameObject*, Level> _levels;
  std::unique_ptr<TreePaths> _outside;
};

}  // namespace Platform
