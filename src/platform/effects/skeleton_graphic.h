#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "base/event.h"
#include "platform/effects/skeleton_data.h"
#include "platform/ui/graphic.h"

namespace Platform {

class Texture;
struct ColorChange;

// A skeleton on a canvas, which plays one of its animations.
class SkeletonGraphic : public Graphic {
 public:
  const std::shared_ptr<SkeletonData>& Data() const { return _data; }
  // Shows another figure, and plays the current animation from its beginning.
  void SetData(std::shared_ptr<SkeletonData> data);
  void Clear() { SetData(nullptr); }

  // If the figure has no such animation, it doesn't move.
  void SetAnimation(std::string name, bool isLooping);
  void SetTimeScale(float scale) { _timeScale = scale; }
  // Plays the current animation from its beginning.
  void Rewind();
  bool IsAnimationComplete() const;

  // Raised for each event that the animation passes.
  Base::Event<const SkeletonEvent&>& Events() { return _events; }

  // Makes the rectangle as large as the figure, which stays where it is. Does nothing if the figure
  // fills its rectangle anyway.
  void FitToBounds();
  void SetNativeSize() override { FitToBounds(); }

  void Draw(Drawing& drawing) const override;
  void Describe(Fields& fields) override;
  void OnUpdate() override;

 private:
  void DrawFigure(Drawing& drawing, const Platform::Color& tint, const ColorChange& change) const;
  void DrawBones(Drawing& drawing, const std::shared_ptr<Texture>& page,
                 const Platform::Color& tint, const ColorChange& change) const;
  void Advance(float seconds);
  void Pass(const SkeletonMotion& motion, float from, float to, bool isFirst);

  std::shared_ptr<SkeletonData> _data;
  std::string _animationName;
  bool _isLooping = false;
  float _timeScale = 1;
  bool _isUnscaled = false;
  // Whether the figure is scaled to fit into the rectangle, standing on its lower edge.
  bool _fillsRectangle = false;
  // The shortest time between two poses. Each new pose has to be drawn, and a figure that only
  // breathes doesn't need one in every frame.
  float _secondsPerPose = 0;

  // Set at run time, not by layouts.
  Base::Event<const SkeletonEvent&> _events;
  float _time = 0;
  bool _isAtStart = true;
  uint32_t _run = 0;
  float _sinceLastPose = 0;
};

}  // namespace Platform
