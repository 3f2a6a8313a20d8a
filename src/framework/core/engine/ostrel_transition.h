#pragma once

#include <string_view>
#include <vector>

#include "platform/scene/handle.h"
#include "platform/ui/selectable.h"

namespace Platform {
class Animator;
class Graphic;
}  // namespace Platform

namespace Ostrel::Vantic {

// Shows the state of the button or toggle on the same object in ways that the control itself can't.
class OstrelTransition : public Platform::Component {
 public:
  void DoStateTransition(const Platform::SelectionColors& colors,
                         const Platform::SelectionTriggers& triggers,
                         Platform::SelectionState state, bool instant);

 protected:
  virtual void DoAnimation(const Platform::SelectionTriggers& triggers,
                           std::string_view triggerName) = 0;
  virtual void DoColorTint(const Platform::Color& color, float colorMultiplier, float fadeDuration,
                           bool instant) = 0;
};

// Several graphics that change colour together.
class MultiImageTargetGraphics : public Platform::Component {
 public:
  using List = std::vector<Platform::Handle<Platform::Graphic>>;
  virtual const List& Graphics() = 0;
};

// All active graphics of an object and its descendants.
class MultiImageTargetGraphicsGetter : public MultiImageTargetGraphics {
 public:
  const List& Graphics() override;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Platform::Transform> _transform;
  bool _useCache = true;

  // Set at run time, not by layouts.
  bool _isCached = false;
  List _graphics;
};

class MultiImageTargetGraphicsList : public MultiImageTargetGraphics {
 public:
  const List& Graphics() override { return _graphics; }
  void Describe(Platform::Fields& fields) override;

 private:
  List _graphics;
};

// Tints all target graphics of its object.
class ColorTintTransition : public OstrelTransition {
 protected:
  void DoAnimation(const Platform::SelectionTriggers&, std::string_view) override {}
  void DoColorTint(const Platform::Color& color, float colorMultiplier, float fadeDuration,
                   bool instant) override;
};

// Provides the animator that AnimationTransition uses.
class CustomAnimatorProvider : public Platform::Component {
 public:
  Platform::Animator* Animator() const;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Platform::Animator> _animator;
};

class AnimationTransition : public OstrelTransition {
 protected:
  void DoAnimation(const Platform::SelectionTriggers& triggers,
                   std::string_view triggerName) override;
  void DoColorTint(const Platform::Color&, float, float, bool) override {}
};

}  // namespace Ostrel::Vantic
