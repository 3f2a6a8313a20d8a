#pragma once

#include "platform/effects/renderer.h"
#include "platform/effects/skeleton_player.h"
#include "platform/scene/handle.h"

namespace Platform {

// A skeleton in the world.
class SkeletonAnimation : public Renderer, public SkeletonPlayer {
 public:
  void Draw(Drawing& drawing) const override;
  void Describe(Fields& fields) override;
  void OnUpdate() override;
};

// Keeps its object at a bone of a skeleton.
class BoneFollower : public Component {
 public:
  const std::string& BoneName() const { return _boneName; }
  // False when the skeleton has no such bone; the object then stays where it is.
  bool SetBone(std::string name);
  void SetSkeleton(SkeletonPlayer* skeleton) { _skeleton = skeleton; }

  void Describe(Fields& fields) override;
  void OnLateUpdate() override;

 private:
  const SkeletonBone* Bone() const;

  Handle<SkeletonPlayer> _skeleton;
  std::string _boneName;
};

}  // namespace Platform
