#include "platform/content/tree_paths.h"

#include <algorithm>
#include <charconv>
#include <optional>

#include "platform/frame/runtime.h"
#include "platform/scene/game_object.h"

namespace Platform {
namespace {

// Characters with a meaning in paths are written as "%" and their code.
constexpr std::string_view kNoName = "%";
constexpr std::string_view kSelf = ".";

std::optional<std::string> Unescape(std::string_view escaped) {
  if (escaped.find('%') == escaped.npos) return std::string(escaped);
  std::string name;
  if (escaped == kNoName) return name;
  for (size_t i = 0; i < escaped.size(); ++i) {
    if (escaped[i] != '%') {
      name += escaped[i];
      continue;
    }
    int code = 0;
    const std::string_view digits = escaped.substr(i + 1, 2);
    const char* const end = digits.data() + digits.size();
    if (digits.size() < 2 || std::from_chars(digits.data(), end, code, 16).ptr != end) return {};
    name += static_cast<char>(code);
    i += 2;
  }
  return name;
}

// Removes an index such as "[2]" from the end and returns it. Returns 0 if there is none, and
// nullopt if it is invalid.
std::optional<size_t> TakeIndex(std::string_view& step) {
  const size_t bracket = step.find('[');
  if (bracket == std::string_view::npos) return 0;
  const std::string_view digits = step.substr(bracket + 1);
  size_t index = 0;
  const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), index);
  if (error != std::errc() || digits.substr(end - digits.data()) != "]") return {};
  step = step.substr(0, bracket);
  return index;
}

EngineObject* FirstFitting(GameObject& object, const TreePaths::Fits& fits) {
  if (fits(object)) return &object;
  for (const auto& component : object.Components()) {
    if (!component->IsDestroyed() && fits(*component)) return component.get();
  }
  return nullptr;
}

std::vector<Component*> InstancesOf(const GameObject& object, const ClassInfo& type) {
  std::vector<Component*> instances;
  for (const auto& component : object.Components()) {
    if (!component->IsDestroyed() && type.IsInstance(*component)) {
      instances.push_back(component.get());
    }
  }
  return instances;
}

std::vector<GameObject*> AllRoots() {
  std::vector<GameObject*> roots;
  for (const auto& scene : Runtime::Current().Scenes()) {
    for (const auto& root : scene->Roots())
      roots.push_back(root.get());
  }
  return roots;
}

}  // namespace

TreePaths::TreePaths(std::vector<GameObject*> roots) : _roots(std::move(roots)) {}

TreePaths::~TreePaths() = default;

TreePaths& TreePaths::Outside() {
  if (!_outside) _outside = std::make_unique<TreePaths>(AllRoots());
  return *_outside;
}

TreePaths::Level& TreePaths::Below(const GameObject* parent) {
  const auto [place, isNew] = _levels.try_emplace(parent);
  Level& level = place->second;
  if (!isNew) return level;
  const auto add = [&](GameObject& object) {
    if (object.IsDestroyed()) return;
    level[object.Name()].push_back(&object);
  };
  if (parent) {
    for (const auto& child : parent->Children())
      add(*child);
  } else {
    for (GameObject* const root : _roots)
      add(*root);
  }
  return level;
}

GameObject* TreePaths::FindObject(std::string_view path, GameObject* from) {
  GameObject* object = nullptr;
  bool isLast = path == kSelf;
  if (isLast || path.starts_with("./")) {
    path.remove_prefix(std::min<size_t>(path.size(), 2));
    object = from;
  }
  while (!isLast) {
    const size_t slash = path.find('/');
    isLast = slash == std::string_view::npos;
    std::string_view step = path.substr(0, slash);
    if (!isLast) path.remove_prefix(slash + 1);
    const std::optional<size_t> place = TakeIndex(step);
    const std::optional<std::string> name = Unescape(step);
    if (!place || !name) return nullptr;
    const Level& level = Below(object);
    const auto namesakes = level.find(*name);
    if (namesakes == level.end() || *place >= namesakes->second.size()) return nullptr;
    object = namesakes->second[*place];
  }
  return object;
}

EngineObject* TreePaths::Find(std::string_view path, GameObject& self, const Fits& fits) {
  if (path.starts_with('/')) return Outside().Find(path.substr(1), self, fits);
  const size_t colon = path.find(':');
  GameObject* const object = FindObject(path.substr(0, colon), &self);
  if (!object || colon == std::string_view::npos) {
    return object ? FirstFitting(*object, fits) : nullptr;
  }
  std::string_view name = path.substr(colon + 1);
  const std::optional<size_t> place = TakeIndex(name);
  const ClassInfo* const type = ClassInfo::Find(name);
  if (!place || !type) return nullptr;
  const std::vector<Component*> instances = InstancesOf(*object, *type);
  return *place < instances.size() && fits(*instances[*place]) ? instances[*place] : nullptr;
}

}  // namespace Platform
