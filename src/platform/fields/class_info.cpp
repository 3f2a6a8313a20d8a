#include "platform/fields/class_info.h"

#include <algorithm>
#include <limits>
#include <unordered_map>

#include "platform/device/log.h"
#include "platform/fields/fields.h"

namespace Platform {
namespace {

constexpr ptrdiff_t kUnknown = std::numeric_limits<ptrdiff_t>::min();
constexpr ptrdiff_t kNone = std::numeric_limits<ptrdiff_t>::max();

struct Registry {
  std::unordered_map<std::string_view, const ClassInfo*> ByName;
  // Names that several classes share map to null.
  std::unordered_map<std::string_view, const ClassInfo*> ByShortName;
  size_t Count = 0;
};

// Classes register themselves before main begins, in any order.
Registry& GetRegistry() {
  static Registry* const registry = new Registry;
  return *registry;
}

}  // namespace

ClassInfo::ClassInfo(std::string_view name, const Traits& traits) : _name(name), _traits(traits) {
  Registry& registry = GetRegistry();
  _index = registry.Count++;
  registry.ByName.emplace(_name, this);
  const auto [place, isNew] = registry.ByShortName.emplace(ShortName(), this);
  if (!isNew) place->second = nullptr;
}

ClassInfo::~ClassInfo() = default;

// Layouts nearly always use short names, and field types use full ones. So the list that is more
// likely to have the name is searched first.
const ClassInfo* ClassInfo::Find(std::string_view name) {
  const Registry& registry = GetRegistry();
  const auto find = [&](const auto& names) {
    const auto found = names.find(name);
    return found == names.end() ? nullptr : found->second;
  };
  const bool isBrief = name.find(':') == name.npos;
  if (const ClassInfo* const brief = isBrief ? find(registry.ByShortName) : nullptr) return brief;
  if (const ClassInfo* const full = find(registry.ByName)) return full;
  return isBrief ? nullptr : find(registry.ByShortName);
}

std::vector<const ClassInfo*> ClassInfo::All() {
  std::vector<const ClassInfo*> classes;
  for (const auto& [name, info] : GetRegistry().ByName)
    classes.push_back(info);
  std::ranges::sort(classes, {}, &ClassInfo::Name);
  return classes;
}

void ClassInfo::Rename(std::string_view shortName) const {
  _alias = shortName;
  const auto [place, isNew] = GetRegistry().ByShortName.emplace(shortName, this);
  if (!isNew && place->second != this) place->second = nullptr;
}

std::string_view ClassInfo::ShortName() const {
  if (!_alias.empty()) return _alias;
  const size_t scope = _name.rfind("::", _name.find('<'));
  return scope == std::string_view::npos ? _name : _name.substr(scope + 2);
}

std::unique_ptr<Component> ClassInfo::Create() const {
  if (IsAbstract()) throw std::logic_error(std::string(_name) + " is abstract");
  return _traits.Create();
}

// Remembers the position of this class within each component class, since a dynamic cast is slow.
void* ClassInfo::Cast(Component& component) const {
  const size_t index = component.Class()._index;
  if (index >= _offsets.size()) _offsets.resize(index + 1, kUnknown);
  ptrdiff_t& offset = _offsets[index];
  std::byte* const address = reinterpret_cast<std::byte*>(&component);
  if (offset == kUnknown) {
    void* const found = _traits.Cast(component);
    offset = found ? static_cast<std::byte*>(found) - address : kNone;
  }
  return offset == kNone ? nullptr : address + offset;
}

const Description& ClassInfo::DescriptionOf(const Component& instance) const {
  if (!_description) {
    auto description = std::make_unique<Platform::Description>();
    Fields fields(*description, &instance);
    const_cast<Component&>(instance).Describe(fields);
    if (!fields._reachedRoot) {
      Log::Error(std::string(_name) + "::Describe doesn't begin with that of its base class");
    }
    _description = std::move(description);
  }
  return *_description;
}

}  // namespace Platform
