// The player's defence team on the home tab. The heroes breathe, speak when they are tapped, and
// say something by themselves now and then.

#include <algorithm>
#include <memory>
#include <optional>
#include <vector>

#include "app/contract/audio.h"
#include "app/contract/main_screen.h"
#include "app/contract/scene_object.h"
#include "app/contract/service_locator.h"
#include "app/contract/tutorial_state.h"
#include "data/root/data_root.h"
#include "data/tables/player/inventory.h"
#include "data/tables/static/game_settings.h"
#include "framework/core/engine/ostrel_image.h"
#include "model/heroes/hero_sounds.h"
#include "model/heroes/hero_template.h"
#include "model/heroes/heroes_teams.h"
#include "model/player/player_records.h"
#include "model/texts/localization.h"
#include "platform/animation/animator.h"
#include "platform/animation/tween.h"
#include "platform/animation/tweens.h"
#include "platform/device/host.h"
#include "platform/effects/skeleton_graphic.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/frame/runtime.h"
#include "platform/scene/game_object.h"
#include "platform/scene/handle.h"
#include "platform/ui/canvas.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/label.h"
#include "platform/ui/layout.h"
#include "platform/ui/rect_transform.h"
#include "services/log/glog.h"
#include "ui/cards/home/home_popups.h"
#include "ui/toolkit/heroes/hero_skeleton_graphic_loader.h"
#include "ui/toolkit/screen/follow_tables.h"

namespace Brannick::Ui {
namespace {

class HeroTeamPresenter;

// The cloud with a hero's words, which appear letter by letter. It is at his feet, because events
// and offers are above his head. Its tail points at him even if the cloud had to move aside.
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
  void PointAtHero(float x, float width) const;

  Platform::Handle<Platform::RectTransform> _wholeDialogueBox;
  Platform::Handle<Platform::Canvas> _canvasToOverrideSortingOrder;
  Platform::Handle<Platform::CanvasGroup> _canvasGroup;
  Platform::Handle<Platform::Label> _text;
  Platform::Handle<Platform::RectTransform> _tail;
  float _fadeSeconds = 0.2F;
  float _typingSeconds = 0.75F;

  // Set at run time, not by layouts.
  Platform::RoutineHandle _speech;
  Platform::Tween _fade;
  Platform::Tween _typing;
};

// Lets the hero come down from above when his skeleton has been loaded for the first time.
class HeroHomeAnimationHelper : public SceneObject {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  void OnSkeletonLoaded();

  Platform::Handle<HeroSkeletonGraphicLoader> _skeleton;
  Platform::Handle<Platform::Animator> _animator;

  // Set at run time, not by layouts.
  bool _loaded = false;
};

// One hero of the team.
class HomeHero : public SceneObject {
 public:
  void Setup(const Model::IHeroInstance& hero, bool isFlipped);
  void PlaySound();
  // Plays the talking animation once.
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

  // Set at run time, not by layouts.
  uint16_t _templateId = 0;
  Platform::RoutineHandle _talk;
};

class HeroTeamPresenter : public SceneObject {
 public:
  void PlayHeroSound(uint16_t hero);
  // Returns the visible heroes, from left to right.
  std::vector<HomeHero*> Heroes() const;

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomStart() override;

 private:
  void Setup();
  void StopSpeaking();

  // Positions for teams with an odd and an even number of heroes. Small teams stand in the middle.
  std::vector<Platform::Handle<Platform::RectTransform>> _oddNumberHeroesSockets;
  std::vector<Platform::Handle<Platform::RectTransform>> _evenNumberHeroesSockets;
  std::vector<Platform::Handle<HomeHero>> _heroes;

  // Set at run time, not by layouts.
  std::optional<Model::HeroSounds> _currentHeroSounds;
};

// Lets one of the heroes say something now and then. A cloud that belongs to a certain hero is only
// shown if he is in the team.
class HeroDialogueBoxes : public SceneObject {
 public:
  void OnUpdate() override;
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomStart() override;

 private:
  using Cloud = std::shared_ptr<Model::HomeComicCloud>;

  void Setup();
  void ShowNext(float seconds);
  std::vector<HomeHero*> GetCloudTargets(const Model::HomeComicCloud& cloud) const;

  Platform::Handle<HeroTeamPresenter> _team;

  // Set at run time, not by layouts.
  std::vector<Cloud> _showOrder;
  size_t _index = 0;
  float _timer = 0;
};

const Platform::Registered<HeroDialogueBoxController, HeroHomeAnimationHelper, HomeHero,
                           HeroTeamPresenter, HeroDialogueBoxes>
    registered;

}  // namespace

void HeroDialogueBoxController::CustomAwake() {
  SceneObject::CustomAwake();
  _canvasGroup->SetAlpha(0);
}

void HeroDialogueBoxController::CustomOnDisable() {
  Hide();
  SceneObject::CustomOnDisable();
}

void HeroDialogueBoxController::Setup(bool isFlipped) {
  const float side = isFlipped ? 0.8F : 0.2F;
  _wholeDialogueBox->SetPivot({side, _wholeDialogueBox->Pivot().Y});
}

void HeroDialogueBoxController::Show(const std::string& text, float seconds) {
  Hide();
  RaiseAboveHeroes();
  _text->SetText(text);
  KeepOnScreen();
  _text->SetVisibleCharacters(0);
  _speech = StartRoutine(Speak(seconds));
}

// Draws the cloud above the neighbouring heroes, who would cover it.
void HeroDialogueBoxController::RaiseAboveHeroes() const {
  const Platform::SortingPlace heroes =
      Platform::Canvas::Of(*_canvasToOverrideSortingOrder->Object().Parent())->DrawnPlace();
  _canvasToOverrideSortingOrder->SetOverridesSorting(true);
  _canvasToOverrideSortingOrder->SetSortingLayerId(heroes.LayerId);
  _canvasToOverrideSortingOrder->SetSortingOrder(heroes.Order + 1);
}

// Moves the cloud inwards if it would leave the screen, as for heroes at the edge.
void HeroDialogueBoxController::KeepOnScreen() {
  constexpr float kMargin = 8;
  const auto* const team = Object().GetInParents<HeroTeamPresenter>();
  if (!team) return;
  Platform::Layout::Current().Rebuild(*_wholeDialogueBox);
  const float y = _wholeDialogueBox->AnchoredPosition().Y;
  _wholeDialogueBox->SetAnchoredPosition({0, y});
  const Platform::Transform& hero = *_wholeDialogueBox->Parent();
  const Platform::Rect room = team->Transform().AsRectangle()->BoundsIn(hero);
  const Platform::Rect own = _wholeDialogueBox->BoundsIn(hero);
  const float missing = std::max(room.X + kMargin - own.X, 0.0F) +
                        std::min(room.Right() - kMargin - own.Right(), 0.0F);
  _wholeDialogueBox->SetAnchoredPosition({missing, y});
  PointAtHero(-own.X - missing, own.Width);
}

// Keeps the tail away from the round corners of the cloud.
void HeroDialogueBoxController::PointAtHero(float x, float width) const {
  const float corner = std::min(36.0F, width / 2);
  _tail->SetAnchoredPosition({std::clamp(x, corner, width - corner), 0});
}

void HeroDialogueBoxController::Hide() {
  _speech.Stop();
  _fade.Kill();
  _typing.Kill();
  if (_canvasGroup) _canvasGroup->SetAlpha(0);
}

Platform::Routine HeroDialogueBoxController::Speak(float seconds) {
  _fade = Platform::Tweens::Alpha(*_canvasGroup, 1, _fadeSeconds);
  _typing = Platform::Tweens::VisibleCharacters(*_text, static_cast<int>(_text->CharacterCount()),
                                                _typingSeconds);
  co_await Platform::WaitSeconds(seconds);
  _fade = Platform::Tweens::Alpha(*_canvasGroup, 0, _fadeSeconds);
}

void HeroDialogueBoxController::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.SameObject(FIELDS(_wholeDialogueBox, _canvasGroup, _canvasToOverrideSortingOrder));
  fields(FIELDS(_text, _tail, _fadeSeconds, _typingSeconds));
}

void HeroHomeAnimationHelper::CustomAwake() {
  SceneObject::CustomAwake();
  _skeleton->SkeletonLoadedEvent.SubscribeOnceAsWeak(
      {this, [this](const auto&) { OnSkeletonLoaded(); }});
}

void HeroHomeAnimationHelper::OnSkeletonLoaded() {
  if (!std::exchange(_loaded, true)) _animator->SetBool("show", true);
}

void HeroHomeAnimationHelper::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.SameObject(FIELDS(_skeleton, _animator));
}

void HomeHero::Setup(const Model::IHeroInstance& hero, bool isFlipped) {
  _templateId = hero.Template()->Data().Id();
  _skeletonLoader->LoadHero(_templateId, _picture.Get());
  _cloud->Setup(isFlipped);
}

void HomeHero::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  _skeleton->SetAnimation("idle", true);
}

void HomeHero::PlaySound() {
  Talk();
  if (auto* const team = Object().GetInParents<HeroTeamPresenter>())
    team->PlayHeroSound(_templateId);
}

void HomeHero::Talk() {
  _talk.Stop();
  _talk = StartRoutine(TalkOnce());
}

Platform::Routine HomeHero::TalkOnce() {
  _skeleton->SetAnimation("talk", false);
  Platform::WaitUntil hasTalked([this] { return _skeleton->IsAnimationComplete(); });
  co_await Platform::NextFrame();
  co_await hasTalked;
  _skeleton->SetAnimation("idle", true);
}

void HomeHero::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_skeletonLoader, _skeleton, _picture, _cloud));
  fields.Press("PlaySound", &HomeHero::PlaySound);
}

void HeroTeamPresenter::CustomAwake() {
  SceneObject::CustomAwake();
  // Draws the heroes from right to left. Otherwise, something that a hero holds out to his right
  // would hide his neighbour's face.
  for (const auto& hero : _heroes)
    hero->Object().MakeFirst();
  FollowTables<Tables::PlayerHeroRef>(*this, &HeroTeamPresenter::Setup);
  auto* const main = Object().GetInParents<IMainScreen>();
  if (!main) return;
  main->CurrentTabChanged.SubscribeOnceAsWeak({this, [this](const auto&) { StopSpeaking(); }});
}

void HeroTeamPresenter::CustomStart() {
  SceneObject::CustomStart();
  Setup();
}

void HeroTeamPresenter::Setup() {
  Model::HeroesTeams& teams = Services().DataRoot()->HeroesTeams();
  const int32_t index = teams.CurrentDefenceTeamIndex();
  std::vector<std::shared_ptr<Model::IHeroInstance>> team;
  if (index >= 0 && index < std::ssize(teams.Teams())) {
    for (const auto& slot : teams.Teams()[static_cast<size_t>(index)].Slots())
      if (slot.HasHero()) team.push_back(slot.Hero());
  }
  const auto& sockets = team.size() % 2 == 1 ? _oddNumberHeroesSockets : _evenNumberHeroesSockets;
  if (team.size() > sockets.size()) {
    GLog::Warning(
        "Heroes team size exceeds HeroTeamPresenter array size, add additional hero sockets to "
        "this component");
    team.resize(sockets.size());
  }
  const size_t first = (sockets.size() - team.size() + 1) / 2;
  for (size_t i = 0; i < _heroes.size(); ++i) {
    HomeHero& hero = *_heroes[i];
    hero.Object().SetActive(i < team.size());
    if (i >= team.size()) continue;
    const auto& socket = *sockets[std::min(first + i, sockets.size() - 1)];
    hero.Object().Transform().SetPosition(socket.Position());
    hero.Setup(*team[i], i >= (team.size() + 1) / 2);
  }
}

std::vector<HomeHero*> HeroTeamPresenter::Heroes() const {
  std::vector<HomeHero*> heroes;
  for (const auto& hero : _heroes)
    if (hero && hero->IsActiveAndEnabled()) heroes.push_back(hero.Get());
  return heroes;
}

void HeroTeamPresenter::PlayHeroSound(uint16_t hero) {
  StopSpeaking();
  _currentHeroSounds.emplace(*Services().DataRoot(), hero, uint16_t{0});
  _currentHeroSounds->PlayHeroCardVoiceOver(*Services().AudioManager());
}

void HeroTeamPresenter::StopSpeaking() {
  if (_currentHeroSounds) _currentHeroSounds->StopHeroCardVoiceOver(*Services().AudioManager());
  _currentHeroSounds.reset();
}

void HeroTeamPresenter::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_oddNumberHeroesSockets, _evenNumberHeroesSockets, _heroes));
}

void HeroDialogueBoxes::CustomAwake() {
  SceneObject::CustomAwake();
  Services().DataRoot()->HomeComicCloudsCache().DataUpdatedEvent.SubscribeOnceAsWeak(
      {this, [this](const auto&) { Setup(); }});
}

void HeroDialogueBoxes::CustomStart() {
  SceneObject::CustomStart();
  Setup();
}

// Shuffles the speech bubbles. It doesn't use the random numbers of battles, because that would
// change their course.
void HeroDialogueBoxes::Setup() {
  _showOrder.clear();
  _index = 0;
  _timer = 0;
  for (const auto& [id, cloud] : Services().DataRoot()->HomeComicCloudsCache().Data())
    _showOrder.push_back(cloud);
  Platform::Random& random = Platform::Host::Current().Random();
  for (int32_t i = static_cast<int32_t>(_showOrder.size()) - 1; i > 0; --i)
    std::swap(_showOrder[static_cast<size_t>(i)],
              _showOrder[static_cast<size_t>(random.Range(0, i + 1))]);
}

void HeroDialogueBoxes::OnUpdate() {
  if (_showOrder.empty()) return;
  const auto& services = Services();
  const Tables::GameSettings& settings = services.DataRoot()->GameSettings();
  const float between = settings.HomeComicCloudBetweenShowTime();
  const float duration = settings.HomeComicCloudShowDurationTime();
  if (between <= 0 || duration <= 0) return;
  _timer += static_cast<float>(Platform::Runtime::Current().Time().DeltaTime);
  if (_timer < between + duration) return;
  _timer = 0;
  const auto* const home = Object().GetInParents<HomeScreenPopupManager>();
  if ((home && !home->IsOnTargetTab()) || IsTutorialActive(services)) return;
  ShowNext(duration);
}

// Skips clouds of heroes who aren't in the team. After the last cloud, the next call starts again
// with the first.
void HeroDialogueBoxes::ShowNext(float seconds) {
  while (_index < _showOrder.size()) {
    const Model::HomeComicCloud& cloud = *_showOrder[_index++];
    const std::vector<HomeHero*> targets = GetCloudTargets(cloud);
    if (targets.empty()) continue;
    const int32_t chosen =
        Platform::Host::Current().Random().Range(0, static_cast<int32_t>(targets.size()));
    HomeHero& hero = *targets[static_cast<size_t>(chosen)];
    hero.Talk();
    hero.Cloud().Show(Services().Localization()->Translate(cloud.Data().TranslatedText()), seconds);
    break;
  }
  if (_index >= _showOrder.size()) _index = 0;
}

std::vector<HomeHero*> HeroDialogueBoxes::GetCloudTargets(
    const Model::HomeComicCloud& cloud) const {
  std::vector<HomeHero*> heroes = _team->Heroes();
  const uint16_t speaker = cloud.Data().HeroId();
  if (speaker != 0) {
    std::erase_if(heroes, [&](const HomeHero* hero) { return hero->TemplateId() != speaker; });
  }
  return heroes;
}

void HeroDialogueBoxes::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.SameObject(FIELDS(_team));
}

}  // namespace Brannick::Ui
