#include "platform/effects/skeleton_data.h"

#include <algorithm>
#include <cmath>

#include "platform/effects/material.h"
#include "platform/fields/fields.h"

namespace Platform {
namespace {

template <class Named>
const Named* FindByName(const std::vector<Named>& list, std::string_view name) {
  const auto found = std::ranges::find(list, name, &Named::Name);
  return found == list.end() ? nullptr : &*found;
}

}  // namespace

void SkeletonEvent::Describe(Fields& fields) {
  fields(FIELDS(Name, Time));
}

void SkeletonPose::Describe(Fields& fields) {
  fields(FIELDS(Time, Angle, Shift, Scale, Alpha));
}

SkeletonPose SkeletonTrack::At(float time) const {
  const auto next = std::ranges::upper_bound(Poses, time, {}, &SkeletonPose::Time);
  if (next == Poses.begin()) return Poses.empty() ? SkeletonPose() : Poses.front();
  if (next == Poses.end()) return Poses.back();
  const SkeletonPose& last = *(next - 1);
  const float progress = (time - last.Time) / (next->Time - last.Time);
  const float part = progress * progress * (3 - 2 * progress);
  return {.Time = time,
          .Angle = std::lerp(last.Angle, next->Angle, part),
          .Shift = last.Shift + (next->Shift - last.Shift) * part,
          .Scale = last.Scale + (next->Scale - last.Scale) * part,
          .Alpha = std::lerp(last.Alpha, next->Alpha, part)};
}

void SkeletonTrack::Describe(Fields& fields) {
  fields(FIELDS(Bone, Poses));
}

void SkeletonMotion::Describe(Fields& fields) {
  fields(FIELDS(Name, Duration, Events, Tracks));
}

void SkeletonBone::Describe(Fields& fields) {
  fields(FIELDS(Name, Position, Parent, Area, Part));
}

void SkeletonData::Describe(Fields& fields) {
  fields(FIELDS(Motions, Bones, Materials, Bounds));
}

std::shared_ptr<SkeletonData> SkeletonData::Copy() const {
  auto copy = std::make_shared<SkeletonData>();
  copy->SetName(Name());
  copy->Motions = Motions;
  copy->Bones = Bones;
  copy->Materials = Materials;
  copy->Bounds = Bounds;
  return copy;
}

const SkeletonMotion* SkeletonData::FindMotion(std::string_view name) const {
  return FindByName(Motions, name);
}

}  // namespace Platform
