#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "app/contract/scene_object.h"
#include "model/heroes/hero_sounds.h"
#include "platform/animation/tween.h"
#include "platform/scene/handle.h"

namespace Ostrel::Vantic {
class OstrelImage;
}
namespace Platform {
class Animator;
class Canvas;
class CanvasGroup;
class Label;
class RectTransform;
class SkeletonGraphic;
}  // namespace Platform
namespace Brannick::Data {
class DataUpdatedEventArgs;
}
namespace Brannick::Model {
class HomeComicCloud;
class IHeroInstance;
}  // namespace Brannick::Model

// The player's defence team on the home tab. The heroes breathe, speak when they are tapped, and
// say something by themselves now and then.
namespace Brannick::Ui {

class HeroSkeletonGraphicLoader;
class HeroTeamPresenter;

// What a hero says, letter by letter, at his feet: over his head are events and offers.
class HeroDialogueBoxController : public SceneObject {
 public:
  // A flipped cloud reaches to the left, for a hero in the right half.
  void Setup(bool isFlipped);
  void Show(const std::string& text, float seconds);
  void Hide();

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomOnDisable() override;

 private:
  Platform::Routine Speak(float seconds);
  void RaiseAboveHeroes() const;
  void KeepOnScreen();

  Platform::Handle<Platform::RectTransform> _wholeDialogueBox;
  Platform::Handle<Platform::Canvas> _canvasToOverrideSortingOrder;
  Platform::Handle<Platform::CanvasGroup> _canvasGroup;
  Platform::Handle<Platform::Label> _text;
  float _fadeSeconds = 0.2F;
  float _typingSeconds = 0.75F;

  // At run time.
  Platform::RoutineHandle _speech;
  Platform::Tween _fade;
  Platform::Tween _typing;
};

// The hero comes down from above when he is seen for the first time.
class HeroHomeAnimationHelper : public SceneObject {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  void OnSkeletonLoaded();

  Platform::Handle<HeroSkeletonGraphicLoader> _skeleton;
  Platform::Handle<Platform::Animator> _animator;

  // At run time.
  bool _loaded = false;
};

// One hero of the team.
class HomeHero : public SceneObject {
 public:
  void Setup(const Model::IHeroInstance& hero, bool isFlipped);
  void PlaySound();
  // He moves as if he were talking.
  void Talk();

  uint16_t TemplateId() const { return _templateId; }
  HeroDialogueBoxController& Cloud() const { return *_cloud; }

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomOnEnable() override;

 private:
  Platform::Routine TalkOnce();

  Platform::Handle<HeroSkeletonGraphicLoader> _skeletonLoader;
  Platform::Handle<Platform::SkeletonGraphic> _skeleton;
  Platform::Handle<Ostrel::Vantic::OstrelImage> _picture;  // of a hero without a skeleton
  Platform::Handle<HeroDialogueBoxController> _cloud;

  // At run time.
  uint16_t _templateId = 0;
  Platform::RoutineHandle _talk;
};

class HeroTeamPresenter : public SceneObject {
 public:
  void PlayHeroSound(uint16_t hero);
  // Those that are seen, from left to right.
  std::vector<HomeHero*> Heroes() const;

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomStart() override;
  void CustomOnDisable() override;

 private:
  void Setup();
  void StopSpeaking();

  // As many as an odd and an even team can fill; fewer heroes stand in the middle.
  std::vector<Platform::Handle<Platform::RectTransform>> _oddNumberHeroesSockets;
  std::vector<Platform::Handle<Platform::RectTransform>> _evenNumberHeroesSockets;
  std::vector<Platform::Handle<HomeHero>> _heroes;
  Platform::Handle<Platform::GameObject> _noHeroes;

  // At run time.
  std::optional<Model::HeroSounds> _currentHeroSounds;
};

// Now and then one of the heroes says something. A cloud that belongs to a hero waits for him.
class HeroDialogueBoxes : public SceneObject {
 public:
  void OnUpdate() override;
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomOnEnable() override;

 private:
  using Cloud = std::shared_ptr<Model::HomeComicCloud>;

  void Setup();
  void ShowNext(float seconds);
  std::vector<HomeHero*> GetCloudTargets(const Model::HomeComicCloud& cloud) const;

  Platform::Handle<HeroTeamPresenter> _team;

  // At run time.
  std::vector<Cloud> _showOrder;
  size_t _index = 0;
  float _timer = 0;
};

}  // namespace Brannick::Ui
