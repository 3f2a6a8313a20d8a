#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "base/event.h"
#include "platform/effects/skeleton_data.h"

namespace Platform {

class Drawing;
class Fields;
class Texture;
struct ColorChange;

// The moving part of every component that shows a skeleton, in the world or on a canvas. Components
// derive from it beside their own base, describe its fields with their own, and advance it.
class SkeletonPlayer {
 public:
  virtual ~SkeletonPlayer() = default;

  const std::shared_ptr<SkeletonData>& Data() const { return _data; }
  // Shows the setup pose, and plays the animation that is set from its beginning.
  void SetData(std::shared_ptr<SkeletonData> data);
  void Initialize();
  void Clear() { SetData(nullptr); }

  const std::string& AnimationName() const { return _animationName; }
  // Without such an animation it stands still.
  void SetAnimation(std::string name, bool isLooping);
  bool IsLooping() const { return _isLooping; }
  float TimeScale() const { return _timeScale; }
  void SetTimeScale(float scale) { _timeScale = scale; }
  float AnimationTime() const { return _time; }
  bool IsAnimationComplete() const;

  const std::string& Skin() const { return _skin; }

  // When it was given data.
  Base::Event<>& Loaded() { return _loaded; }
  // The marks that the animation passes.
  Base::Event<const SkeletonEvent&>& Marks() { return _marks; }

 protected:
  void DescribeSkeleton(Fields& fields);
  // The present pose: the pictures on their bones. A figure without any shows where its bones are,
  // its name and what it does.
  void DrawFigure(Drawing& drawing, const Color& tint, const ColorChange& change) const;
  void Advance(float seconds);

 private:
  void DrawBones(Drawing& drawing, const std::shared_ptr<Texture>& page, const Color& tint,
                 const ColorChange& change) const;
  void Pass(const SkeletonMotion& motion, float from, float to, bool isFirst);

  std::shared_ptr<SkeletonData> _data;
  std::string _animationName;
  bool _isLooping = false;
  float _timeScale = 1;
  std::string _skin;

  Base::Event<> _loaded;
  Base::Event<const SkeletonEvent&> _marks;
  float _time = 0;
  bool _isAtStart = true;
  uint32_t _run = 0;
};

}  // namespace Platform
