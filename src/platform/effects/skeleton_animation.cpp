#include "platform/effects/skeleton_animation.h"

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/frame/runtime.h"
#include "platform/scene/transform.h"

namespace Platform {
namespace {

const Registered<SkeletonPlayer, SkeletonAnimation, BoneFollower> registered;

}  // namespace

void SkeletonAnimation::Describe(Fields& fields) {
  Renderer::Describe(fields);
  DescribeSkeleton(fields);
}

void SkeletonAnimation::Draw(Drawing& drawing) const {
  DrawFigure(drawing, {}, Change());
}

void SkeletonAnimation::OnUpdate() {
  Advance(Runtime::Current().Time().DeltaTime);
}

void BoneFollower::Describe(Fields& fields) {
  Component::Describe(fields);
  fields.Above(FIELDS(_skeleton));
  fields(FIELDS(_boneName));
}

const SkeletonBone* BoneFollower::Bone() const {
  const SkeletonPlayer* const skeleton = _skeleton.Get();
  return skeleton && skeleton->Data() ? skeleton->Data()->FindBone(_boneName) : nullptr;
}

bool BoneFollower::SetBone(std::string name) {
  _boneName = std::move(name);
  return Bone() != nullptr;
}

void BoneFollower::OnLateUpdate() {
  const SkeletonBone* const bone = Bone();
  if (!bone) return;
  const auto& figure = static_cast<const Component&>(*_skeleton.Target());
  Transform().SetPosition(figure.Transform().ToWorld(bone->Position));
}

}  // namespace Platform
