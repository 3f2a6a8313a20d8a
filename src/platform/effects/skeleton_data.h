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

// How a bone differs at some time from the setup pose, which is the figure's pose without an
// animation. The bone rotates counterclockwise around its position.
struct SkeletonPose {
  float Time = 0;
  float Angle = 0;  // in degrees
  Vector2 Shift;
  Vector2 Scale{1, 1};
  float Alpha = 1;

  void Describe(Fields& fields);
};

struct SkeletonTrack {
  std::string Bone;
  std::vector<SkeletonPose> Poses = {};  // ordered by time; the bone moves smoothly between them

  SkeletonPose At(float time) const;
  void Describe(Fields& fields);
};

struct SkeletonMotion {
  std::string Name;
  float Duration = 0;
  std::vector<SkeletonEvent> Events = {};  // ordered by time
  std::vector<SkeletonTrack> Tracks = {};

  void Describe(Fields& fields);
};

struct SkeletonBone {
  std::string Name;
  Vector2 Position;         // in the setup pose
  std::string Parent = {};  // the bone that moves this one; it comes earlier in the list
  Rect Area = {};  // where the bone's picture is in the setup pose; empty without a picture
  Rect Part = {};  // the picture's part of the skeleton's first texture, in pixels from the bottom

  void Describe(Fields& fields);
};

// An animated figure: its bones, pictures and motions.
class SkeletonData : public Asset {
 public:
  std::vector<SkeletonMotion> Motions;
  std::vector<SkeletonBone> Bones;  // from the back to the front
  // One for each texture that contains pictures of the bones.
  std::vector<std::shared_ptr<Material>> Materials;
  Rect Bounds;

  std::shared_ptr<SkeletonData> Copy() const;

  // Null if there is none.
  const SkeletonMotion* FindMotion(std::string_view name) const;

  void Describe(Fields& fields);
};

}  // namespace Platform
