#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/effects/asset.h"
#include "platform/math/vector.h"

namespace Platform {

class Fields;
class Material;

struct SkeletonEvent {
  std::string Name;
  float Time = 0;

  void Describe(Fields& fields);
};

struct SkeletonMotion {
  std::string Name;
  float Duration = 0;
  std::vector<SkeletonEvent> Events = {};  // ordered by time

  void Describe(Fields& fields);
};

struct SkeletonBone {
  std::string Name;
  Vector2 Position;  // in the setup pose

  void Describe(Fields& fields);
};

// A drawn figure and what it can do.
class SkeletonData : public Asset {
 public:
  std::vector<SkeletonMotion> Motions;
  std::vector<SkeletonBone> Bones;
  std::vector<std::string> Skins;
  std::vector<std::string> Attachments;
  std::vector<std::shared_ptr<Material>> Materials;  // one for each page of its pictures
  Rect Bounds;

  std::shared_ptr<SkeletonData> Copy() const;

  // Null when there is none.
  const SkeletonMotion* FindMotion(std::string_view name) const;
  const SkeletonBone* FindBone(std::string_view name) const;

  void Describe(Fields& fields);
};

}  // namespace Platform
