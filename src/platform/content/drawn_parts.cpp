#include "platform/content/drawn_parts.h"

#include "platform/content/content_error.h"
#include "platform/content/tree_reader.h"
#include "platform/device/host.h"
#include "platform/scene/game_object.h"
#include "platform/ui/rect_transform.h"

namespace Platform {
namespace {

bool IsTransform(const ContentComponent& component) {
  const ClassInfo* const type = ClassInfo::Find(component.Class);
  return type && type->IsTransform();
}

// Whether its size is the same in every parent.
bool HasOwnSize(const GameObject& object) {
  const RectTransform* const rectangle = object.Transform().AsRectangle();
  return rectangle && rectangle->AnchorMin() == rectangle->AnchorMax();
}

}  // namespace

std::string DrawnParts::FileOf(const ClassInfo& type) {
  return "templates/Parts/" + std::string(type.ShortName()) + ".tree";
}

const std::vector<ContentObject>& DrawnParts::Parse(const ClassInfo& type) {
  const auto [place, isNew] = _parsed.try_emplace(&type);
  const std::string file = FileOf(type);
  const PackedFiles& files = Host::Current().Packed();
  if (isNew && files.Has(file)) place->second = ParseContent(files.ReadText(file), file);
  return place->second;
}

Component* DrawnParts::AddTo(GameObject& object, const ClassInfo& type, OpenParts& open) {
  const std::vector<ContentObject>& source = Parse(type);
  if (source.empty()) return nullptr;
  // Where the object's own place is known, that of the part doesn't count.
  std::vector<ContentObject> unplaced;
  const bool isPlaced = !open.Unplaced.contains(&object);
  if (isPlaced) std::erase_if((unplaced = source).front().Components, IsTransform);
  const std::string file = FileOf(type);
  OpenParts added = TreeReader(file, object.Scene()).ReadInto(object, isPlaced ? unplaced : source);
  const bool isDrawn = added.Unplaced.erase(&object) == 0;
  if (isDrawn && HasOwnSize(object)) added.Sized.insert(&object);
  open.Add(std::move(added));
  for (const auto& component : object.Components()) {
    if (type.IsInstance(*component)) return component.get();
  }
  throw ContentError(file, source.front().Line,
                     "the object has no component " + std::string(type.ShortName()));
}

}  // namespace Platform
