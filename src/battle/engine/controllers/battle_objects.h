#pragma once

#include <memory>
#include <utility>
#include <vector>

namespace Brannick::Core::Battle {

// Owns the objects of one battle, such as the grid, heroes, waves and controllers. They refer to
// each other by plain pointers, and are destroyed in the reverse order of their creation.
class BattleObjects {
 public:
  BattleObjects() = default;
  BattleObjects(BattleObjects&&) = default;
  ~BattleObjects() {
    while (!_objects.empty())
      _objects.pop_back();
  }

  template <typename T, typename... Arguments>
  T& Make(Arguments&&... arguments) {
    auto object = std::make_unique<T>(std::forward<Arguments>(arguments)...);
    T& made = *object;
    _objects.push_back({object.release(), [](void* owned) { delete static_cast<T*>(owned); }});
    return made;
  }

 private:
  using Owned = std::unique_ptr<void, void (*)(void*)>;

  std::vector<Owned> _objects;
};

}  // namespace Brannick::Core::Battle
