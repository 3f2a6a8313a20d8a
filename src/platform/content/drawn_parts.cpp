#include "platform/content/drawn_parts.h"

#include <memory>
#include <unordered_map>
#include <vector>

#include "platform/content/content_error.h"
#include "platform/content/content_syntax.h"
#include "platform/content/parsed_files.h"
#include "platform/content/tree_reader.h"
#include "platform/device/host.h"
#include "platform/scene/game_object.h"
#include "platform/ui/rect_transform.h"

namespace Platform {
namespace {

// Each file is looked for once a run, for many trees have the same parts.
class ParsedParts : public RuntimeSystem {
 public:
  struct Part {
    std::string File;
    std::shared_ptr<const std::vector<ContentObject>> Objects;  // null without a file
  };

  const Part& Get(const ClassInfo& type) {
    const PackedFiles& files = Host::Current().Packed();
    if (_folder != files.Folder().native()) {
      _parts.clear();
      _folder = files.Folder().native();
    }
    const auto known = _parts.find(&type);
    if (known != _parts.end()) return known->second;
    std::string file = DrawnParts::FileOf(type);
    auto objects = ParsePackedFile(file);
    return _parts[&type] = {std::move(file), std::move(objects)};
  }

 private:
  std::string _folder;  // that the parts come from
  std::unordered_map<const ClassInfo*, Part> _parts;
};

// Whether its size is the same in every parent.
bool HasOwnSize(const GameObject& object) {
  const RectTransform* const rectangle = object.Transform().AsRectangle();
  return rectangle && rectangle->AnchorMin() == rectangle->AnchorMax();
}

}  // namespace

std::string DrawnParts::FileOf(const ClassInfo& type) {
  return "templates/Parts/" + std::string(type.ShortName()) + ".tree";
}

Component* DrawnParts::AddTo(GameObject& object, const ClassInfo& type, OpenParts& open,
                             std::string_view askingFile) {
  const ParsedParts::Part& part = Runtime::Current().System<ParsedParts>().Get(type);
  if (!part.Objects || part.Objects->empty() || part.File == askingFile) return nullptr;
  // Where the object's own place is known, that of the part doesn't count.
  const bool keepsPlace = !open.Unplaced.contains(&object);
  OpenParts added =
      TreeReader(part.File, object.Scene()).ReadInto(object, *part.Objects, keepsPlace);
  const bool isDrawn = added.Unplaced.erase(&object) == 0;
  if (isDrawn && HasOwnSize(object)) added.Sized.insert(&object);
  open.Add(std::move(added));
  for (const auto& component : object.Components()) {
    if (type.IsInstance(*component)) return component.get();
  }
  throw ContentError(part.File, part.Objects->front().Line,
                     "the object has no component " + std::string(type.ShortName()));
}

}  // namespace Platform
