#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace Platform {

class EngineObject;
class GameObject;

// Finds objects and components of a tree by their paths. "Canvas/List/Row[2]" is the third row
// below the list, and "Canvas/List:Label[1]" the second label on the list itself. "./Row" begins at
// the object whose component contains the path. "/Canvas" is searched for in the scenes of the
// runtime instead. If the trees change, Forget must be called.
class TreePaths {
 public:
  using Fits = std::function<bool(EngineObject& target)>;

  explicit TreePaths(std::vector<GameObject*> roots);
  ~TreePaths();

  // Drops the stored names of all objects. Must be called when the trees have changed.
  void Forget() { _levels.clear(); }

  // If the path names no class, returns the object itself or its first component that fits. Returns
  // null if there is none.
  EngineObject* Find(std::string_view path, GameObject& self, const Fits& fits);

 private:
  // The objects with the same parent, by their names.
  using Level = std::unordered_map<std::string_view, std::vector<GameObject*>>;

  TreePaths& Outside();
  Level& Below(const GameObject* parent);
  GameObject* FindObject(std::string_view path, GameObject* from);

  std::vector<GameObject*> _roots;
  std::unordered_map<const GameObject*, Level> _levels;
  std::unique_ptr<TreePaths> _outside;
};

}  // namespace Platform
