#include "platform/effects/skeleton_graphic.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "platform/device/log.h"
#include "platform/effects/material.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/frame/runtime.h"
#include "platform/picture/drawing.h"
#include "platform/theme/missing_picture.h"

namespace Platform {
namespace {

const Registered<SkeletonGraphic> registered;

constexpr float kBoneSize = 0.06F;  // relative to the figure's size
constexpr float kBoneAlpha = 0.6F;

Affine PlaceOf(const SkeletonBone& bone, const SkeletonPose& pose) {
  const float angle = pose.Angle * std::numbers::pi_v<float> / 180;
  const Affine turned{.X = Vector2{std::cos(angle), std::sin(angle)} * pose.Scale.X,
                      .Y = Vector2{-std::sin(angle), std::cos(angle)} * pose.Scale.Y,
                      .Origin = bone.Position + pose.Shift};
  return turned * Affine{.Origin = bone.Position * -1};
}

}  // namespace

void SkeletonGraphic::Describe(Fields& fields) {
  Graphic::Describe(fields);
  fields(FIELDS(_data, _animationName, _isLooping, _timeScale, _isUnscaled, _fillsRectangle,
                _secondsPerPose));
}

void SkeletonGraphic::Draw(Drawing& drawing) const {
  Drawing inner = drawing;
  const Rect bounds = Data() ? Data()->Bounds : Rect();
  if (_fillsRectangle && bounds.Width > 0 && bounds.Height > 0) {
    const Rect room = Rectangle().Rect();
    const float scale = std::min(room.Width / bounds.Width, room.Height / bounds.Height);
    inner.Enter({{scale, 0},
                 {0, scale},
                 {room.X + room.Width / 2 - scale * (bounds.X + bounds.Width / 2),
                  room.Y - scale * bounds.Y}});
  }
  DrawFigure(inner, DrawnColor(), ColorChange().With(Material().get()));
}

void SkeletonGraphic::OnUpdate() {
  const FrameTime& time = Runtime::Current().Time();
  _sinceLastPose += _isUnscaled ? time.UnscaledDeltaTime : time.DeltaTime;
  if (_sinceLastPose < _secondsPerPose) return;
  Advance(std::exchange(_sinceLastPose, 0.0F));
}

// Puts the pivot at the figure's origin, so that the figure doesn't move when the rectangle changes
// its size.
void SkeletonGraphic::FitToBounds() {
  const Rect bounds = Data() ? Data()->Bounds : Rect();
  if (_fillsRectangle || !(bounds.Width > 0 && bounds.Height > 0)) return;
  Rectangle().SetPivot({-bounds.X / bounds.Width, -bounds.Y / bounds.Height});
  Rectangle().SetSize(bounds.Size());
}

// Draws the current pose, with the pictures of the bones. A figure without pictures shows its
// bones, its name and its animation.
void SkeletonGraphic::DrawFigure(Drawing& drawing, const Platform::Color& tint,
                                 const ColorChange& change) const {
  if (!_data) return;
  if (!_data->Materials.empty() && _data->Materials.front()) {
    const auto& page = _data->Materials.front()->MainTexture();
    if (page) return DrawBones(drawing, page, tint, change);
  }
  const bool hasBounds = _data->Bounds.Width > 0 && _data->Bounds.Height > 0;
  const Rect bounds = hasBounds ? _data->Bounds : Rect{-50, 0, 100, 100};
  DrawMissingPicture(drawing, bounds, tint);
  const float size = std::min(bounds.Width, bounds.Height) * kBoneSize;
  for (const SkeletonBone& bone : _data->Bones) {
    drawing.Add(
        Drawing::Box{.Area = {bone.Position.X - size / 2, bone.Position.Y - size / 2, size, size},
                     .Radius = size / 2,
                     .Alpha = tint.A * kBoneAlpha});
  }
}

void SkeletonGraphic::DrawBones(Drawing& drawing, const std::shared_ptr<Texture>& page,
                                const Platform::Color& tint, const ColorChange& change) const {
  struct Placed {
    std::string_view Name;
    Affine Place;
    float Alpha;
  };
  const SkeletonMotion* const motion = _data->FindMotion(_animationName);
  std::vector<Placed> placed;
  placed.reserve(_data->Bones.size());
  for (const SkeletonBone& bone : _data->Bones) {
    SkeletonPose pose;
    if (motion) {
      const auto track = std::ranges::find(motion->Tracks, bone.Name, &SkeletonTrack::Bone);
      if (track != motion->Tracks.end()) pose = track->At(_time);
    }
    Placed now{bone.Name, PlaceOf(bone, pose), pose.Alpha};
    const auto parent = std::ranges::find(placed, bone.Parent, &Placed::Name);
    if (parent != placed.end()) {
      now.Place = parent->Place * now.Place;
      now.Alpha *= parent->Alpha;
    }
    placed.push_back(now);
    if (!(bone.Area.Width > 0 && now.Alpha > 0)) continue;
    Drawing inner = drawing;
    inner.Enter(now.Place);
    inner.Add({.Area = bone.Area,
               .Texture = page,
               .Part = bone.Part,
               .Tint = {tint.R, tint.G, tint.B, tint.A * now.Alpha},
               .Change = change});
  }
}

void SkeletonGraphic::SetData(std::shared_ptr<SkeletonData> data) {
  _data = std::move(data);
  Rewind();
}

void SkeletonGraphic::Rewind() {
  ++_run;
  _time = 0;
  _isAtStart = true;
}

void SkeletonGraphic::SetAnimation(std::string name, bool isLooping) {
  _animationName = std::move(name);
  _isLooping = isLooping;
  Rewind();
}

bool SkeletonGraphic::IsAnimationComplete() const {
  const SkeletonMotion* const motion = _data ? _data->FindMotion(_animationName) : nullptr;
  return !motion || (!_isLooping && _time >= motion->Duration);
}

// If a listener of an event starts another animation, the rest of this step is skipped.
void SkeletonGraphic::Advance(float seconds) {
  const std::shared_ptr<SkeletonData> data = _data;
  const SkeletonMotion* const motion = data ? data->FindMotion(_animationName) : nullptr;
  const float step = seconds * _timeScale;
  if (!motion || !(step > 0) || (IsAnimationComplete() && !_isAtStart)) return;
  const float from = _time;
  const bool isFirst = std::exchange(_isAtStart, false);
  const uint32_t run = _run;
  _time = std::min(from + step, motion->Duration);
  Pass(*motion, from, _time, isFirst);
  if (run != _run || !_isLooping || from + step < motion->Duration) return;
  _time = motion->Duration > 0 ? std::fmod(from + step, motion->Duration) : 0;
  if (motion->Duration > 0) Pass(*motion, 0, _time, true);
}

void SkeletonGraphic::Pass(const SkeletonMotion& motion, float from, float to, bool isFirst) {
  const uint32_t run = _run;
  for (const SkeletonEvent& mark : motion.Events) {
    const bool isDue = mark.Time <= to && (mark.Time > from || (isFirst && mark.Time == from));
    if (isDue) Log::Guard([&] { _events(mark); });
    if (run != _run) return;
  }
}

}  // namespace Platform
