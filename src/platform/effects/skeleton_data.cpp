#include "platform/effects/skeleton_data.h"

#include <algorithm>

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

void SkeletonMotion::Describe(Fields& fields) {
  fields(FIELDS(Name, Duration, Events));
}

void SkeletonBone::Describe(Fields& fields) {
  fields(FIELDS(Name, Position));
}

void SkeletonData::Describe(Fields& fields) {
  fields(FIELDS(Motions, Bones, Skins, Attachments, Materials, Bounds));
}

std::shared_ptr<SkeletonData> SkeletonData::Copy() const {
  auto copy = std::make_shared<SkeletonData>();
  copy->SetName(Name());
  copy->Motions = Motions;
  copy->Bones = Bones;
  copy->Skins = Skins;
  copy->Attachments = Attachments;
  copy->Materials = Materials;
  copy->Bounds = Bounds;
  return copy;
}

const SkeletonMotion* SkeletonData::FindMotion(std::string_view name) const {
  return FindByName(Motions, name);
}

const SkeletonBone* SkeletonData::FindBone(std::string_view name) const {
  return FindByName(Bones, name);
}

}  // namespace Platform
