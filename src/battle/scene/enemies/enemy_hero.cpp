/*
 * Shows one enemy: its figure, its plate with bars and its countdown to the next attack. Init
 * binds a pooled view to an enemy and starts loading the skeleton, and SetSize then gives it its
 * place. The two can finish in either order, so both SetSize and the load event call FitFigure,
 * which does the scaling once the skeleton's bounds are known. The countdown listens to the attack
 * rate and to skill commands, and is detached when the view returns to its pool.
 */
#include "battle/scene/enemies/enemy_hero.h"

#include <algorithm>
#include <limits>

#include "battle/engine/core/battle_commands.h"
#include "battle/engine/core/hero_commands.h"
#include "battle/scene/enemies/enemies_heroes.h"
#include "battle/scene/heroes/hero_behaviours.h"
#include "battle/scene/heroes/hero_widgets.h"
#include "battle/scene/hud/draw_order_changer.h"
#include "battle/scene/hud/marked_target.h"
#include "battle/scene/screen/vantic_game_controller.h"
#include "framework/core/engine/ostrel_button.h"
#include "framework/core/engine/ostrel_image.h"
#include "platform/animation/tweens.h"
#include "platform/effects/skeleton_graphic.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/label.h"
#include "platform/ui/rect_transform.h"
#include "ui/toolkit/configs/battle_configs.h"
#include "ui/toolkit/heroes/hero_cards.h"
#include "ui/toolkit/heroes/hero_skeleton_graphic_loader.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::BattleScene {
namespace {

const Platform::Registered<VanticEnemyHero, TurnsLeftAnimator> registered;

// HeightBelowLegend also subtracts this, so that a ghost stays clear of the legend at the top of
// its movement.
constexpr float kHoverHeight = 14;
constexpr float kGapBelowLegend = 4;

}  // namespace

void VanticEnemyHero::Describe(Platform::Fields& fields) {
  VanticBattleHero::Describe(fields);
  fields(FIELDS(_stand, _turnsLeftAnimator, _avatarMiddlePointAvatar, _skeletonGraphicLoader,
                _skeletonGraphic, _avatarParent, _head, _heroImageHitAnimator, _plate, _button,
                _highlightedBossScale, _narrowWidth, _smallestFigureWidth, _overlap));
  fields.Optional(FIELDS(_shadow, _mist, _colorParticles, _isHighlightedBossSwitch,
                         _heroStarsActiveSwitch, _plateSwitch));
  fields.Press("OnClick", &VanticEnemyHero::OnClick, _button);
  fields.Call("OnHoldBegin", &VanticEnemyHero::OnHoldBegin, _button, "_holdBeginEvent");
  fields.Call("OnHoldEnd", &VanticEnemyHero::OnHoldEnd, _button, "_holdEndEvent");
}

void VanticEnemyHero::CustomAwake() {
  VanticBattleHero::CustomAwake();
  _enemyDieBehaviour = Object().GetInChildren<EnemyHeroDieBehaviour>(true);
}

void VanticEnemyHero::Init(Battle::IBattleEnemyHero& enemy,
                           BattleScene::VanticGameController& controller, Pool pool,
                           const Options& options) {
  // Must come first, since the steps below read the enemy and its data through the base class.
  SetupBattleHero(enemy, controller, std::move(pool));
  _isBoss = options.IsBoss;
  _isHighlighted = _isBoss && controller.IsBossLevel();
  // The countdown reads these values in its own Init, so they have to be set before it.
  _attackRate.Setup({.Original = enemy.AttackRate().OriginalValue(),
                     .Current = enemy.AttackRate().CurrentValue(),
                     .Min = 0,
                     .Max = std::numeric_limits<int64_t>::max()});
  ShowPlateAndEffects(true);
  ShowBars();
  UpdateElementColor();
  // For ghosts, the countdown's Init hides this object again, so it must run after this line.
  _turnsLeftAnimator->Object().SetActive(!enemy.IsObstacle());
  _turnsLeftAnimator->Init(*this);
  if (_isHighlightedBossSwitch) _isHighlightedBossSwitch->SetState(_isHighlighted);
  if (_heroStarsActiveSwitch) _heroStarsActiveSwitch->SetState(options.UseHeroTemplates);
  if (options.UseHeroTemplates && StarsView()) StarsView()->Setup(Stars());
  _heroImageHitAnimator->Rest();
  _heroImageHitAnimator->SetGhost(IsGhost());
  // Subscribes before the load starts, so that a skeleton which is ready at once isn't missed.
  _skeletonGraphicLoader->SkeletonLoadedEvent.SubscribeOnceAsWeak(
      {this, &VanticEnemyHero::OnSkeletonLoaded});
  if (options.UseHeroTemplates) {
    _skeletonGraphicLoader->LoadHero(Id(), &Avatar());
  } else {
    _skeletonGraphicLoader->LoadEnemy(Id(), &Avatar());
  }
  InitBehaviours();
}

void VanticEnemyHero::SetSize(Platform::Vector2 size, float standWidth) {
  Transform().AsRectangle()->SetSize(size);
  _stand->SetSizeOn(Platform::Axis::Horizontal, standWidth);
  // Later checks override earlier ones, so lack of room counts most. A ghost with a place 120 wide
  // gets Narrow, because 120 is below the default limit of 140.
  PlateShape shape = IsGhost() ? PlateShape::OfGhost : PlateShape::Wide;
  if (IsObstacle()) shape = PlateShape::WithoutTurns;
  if (standWidth < _narrowWidth) shape = PlateShape::Narrow;
  if (_plateSwitch) _plateSwitch->SetState(shape);
  FitFigure();
}

// The skeleton may load late. If the enemy has already died, the figure stays hidden.
void VanticEnemyHero::OnSkeletonLoaded(const Ostrel::Core::EventArgs&) {
  // A death that is still playing is left to finish, so the figure isn't hidden in the middle of
  // it.
  if (IsDead() && !IsPlayingDeathAnimation()) _avatarParent->SetLocalScale({0, 0, 1});
  FitFigure();
}

// Scales the figure to the enemy's place. The figure may be a little wider than the place, so that
// neighbouring figures touch at their arms. The plates with their bars don't overlap.
void VanticEnemyHero::FitFigure() {
  // Takes back the offset of an earlier fit. The measurements below start from the stand's
  // position, so a leftover offset would distort them.
  MoveStand(0);
  const auto& data = _skeletonGraphic->Data();
  // Until there are bounds to divide by, the figure keeps its scale. OnSkeletonLoaded calls this
  // method again.
  if (!data || data->Bounds.Width <= 0 || data->Bounds.Height <= 0) return;
  Platform::Vector2 room = _stand->Size();
  // With the default values, a place 80 wide counts as 100 and leaves room for a figure 130 wide.
  room.X = std::max(room.X, _smallestFigureWidth) * _overlap;
  const float plate = _avatarParent->AnchoredPosition().Y;  // height of the plate below the feet
  // Take bounds of 200 by 300, room of 130 by 400 and a plate of 40. The width allows 0.65 and the
  // height 1.2, so the scale is 0.65. A highlighted boss gets 0.845. If the legend leaves a height
  // of 240, the result is 0.8. The legend comes last so that the boss's extra size can't break its
  // limit.
  float scale = std::min(room.X / data->Bounds.Width, (room.Y - plate) / data->Bounds.Height);
  if (_isHighlighted) scale *= _highlightedBossScale;
  scale = std::min(scale, HeightBelowLegend(data->Bounds.Width * scale) / data->Bounds.Height);
  // An endless hover from an earlier fit would keep moving the figure away from the position set
  // below.
  Platform::Tween::KillAllOf(_skeletonGraphic->Rectangle());
  _skeletonGraphic->Rectangle().SetLocalScale({scale, scale, 1});
  // Puts the middle of the bounds at x = 0 and their lower edge at y = 0, wherever the skeleton
  // has its origin. With X = -90, a width of 200 and a scale of 0.8, the figure moves by -8.
  _skeletonGraphic->Rectangle().SetAnchoredPosition(
      {-(data->Bounds.X + data->Bounds.Width / 2) * scale, -data->Bounds.Y * scale});
  _head->SetAnchoredPosition({0, plate + data->Bounds.Height * scale});
  const float width = data->Bounds.Width * scale;
  MoveStand(OffsetIntoScreen(width));
  if (_shadow) {
    // The shadow's width as a fraction of the figure's width. Arms and wings have no shadow.
    constexpr float kPart = 0.72F;
    _shadow->Transform().AsRectangle()->SetSizeOn(Platform::Axis::Horizontal, width * kPart);
  }
  if (_mist) _mist->Transform().AsRectangle()->SetSize({width * 1.25F, width * 0.6F});
  // Comes after the new position is set, because Hover takes the current height as its lowest
  // point.
  if (IsGhost()) Hover();
}

// Returns how far an enemy must move inwards if an edge of the screen would cut it off.
float VanticEnemyHero::OffsetIntoScreen(float width) const {
  const Platform::RectTransform& picture =
      *VanticGameController().BattlePanel()->Transform().AsRectangle();
  const Platform::Rect stand = _stand->BoundsIn(picture);
  const float left = stand.Center().X - width / 2 - picture.Rect().X;
  const float right = picture.Rect().Right() - stand.Center().X - width / 2;
  // The margin to leave at the edge, at most 6. In a panel from 0 to 1000, a figure 150 wide with
  // its centre at 60 has left = -15, so it moves by 21 and ends 6 from the edge. If the figure is
  // wider than the panel, the margin is negative and equal on both sides, which centres it.
  const float free = std::min(6.0F, (left + right) / 2);
  if (left < 0) return free - left;
  return right < 0 ? right - free : 0;
}

// Returns how high a figure of this width may be without reaching into the colour legend.
float VanticEnemyHero::HeightBelowLegend(float width) const {
  const auto& legend = VanticGameController().VanticEnemiesHeroes().Legend();
  if (!legend) return std::numeric_limits<float>::max();
  const Platform::Transform& picture = VanticGameController().BattlePanel()->Transform();
  const Platform::Rect sign = legend->BoundsIn(picture);
  const Platform::Rect stand = _stand->BoundsIn(picture);
  // Uses the place where the figure will end up, since moving it inwards can bring it under the
  // legend.
  const float middle = stand.Center().X + OffsetIntoScreen(width);
  const bool isBeside = middle - width / 2 > sign.Right() || middle + width / 2 < sign.X;
  if (isBeside) return std::numeric_limits<float>::max();
  const float feet = stand.Y + _avatarParent->AnchoredPosition().Y;
  // With the legend's lower edge at 900 and the feet at 300, a figure may be 596 high, and a ghost
  // 582.
  return sign.Y - kGapBelowLegend - feet - (IsGhost() ? kHoverHeight : 0);
}

// Moves the figure and its effects, but not the bars or the button. These stay above the enemy's
// columns, beside those of its neighbours.
void VanticEnemyHero::MoveStand(float offset) const {
  _stand->SetAnchoredPosition({offset, 0});
  for (const Platform::Transform* const part : {&_plate->Transform(), &_button->Transform()}) {
    Platform::RectTransform& place = *part->AsRectangle();
    // The opposite offset cancels the stand's movement. The horizontal position is overwritten, so
    // these parts must be laid out at x = 0. Their height is kept.
    place.SetAnchoredPosition({-offset, place.AnchoredPosition().Y});
  }
}

void VanticEnemyHero::Hover() const {
  constexpr float kSeconds = 1.3F;
  Platform::RectTransform& figure = _skeletonGraphic->Rectangle();
  // The target is relative to the current position, so calling this while a hover is running would
  // raise the figure step by step. FitFigure ends the old one first.
  Platform::Tweens::AnchoredY(figure, figure.AnchoredPosition().Y + kHoverHeight, kSeconds)
      .SetEase(Platform::Ease::InOutSine)
      .SetLoops(Platform::Tween::kEndless, Platform::Tween::Loop::Return);
}

void VanticEnemyHero::PlayShowAnimation() {
  _heroImageHitAnimator->AnimateAppearance();
}

bool VanticEnemyHero::IsGhost() const {
  return Data() && Data()->IsGhost;
}

bool VanticEnemyHero::IsObstacle() const {
  return BattleHero().AsEnemy()->IsObstacle();
}

Platform::Transform& VanticEnemyHero::MiddlePointTransform() const {
  return _avatarMiddlePointAvatar->GetMiddlePoint();
}

float VanticEnemyHero::HitAnimationSpeed() const {
  return VanticGameController().BattleSpeedConfig()->BattleEnemyHitAnimationSpeed();
}

// Also returns true if the enemy has died in the rules engine, but the screen has yet to show the
// fatal blow.
bool VanticEnemyHero::IsPlayingDeathAnimation() const {
  const auto& commands = VanticGameController().VanticCommandsManager();
  // When a wave is over, its enemies have died, even if the rules engine has already revived them
  // for the next wave.
  const bool isWaveOver = commands.ContainsCommand<Battle::CommandChangeWave>() && !IsObstacle();
  const bool falls = HasBattleHero() && (isWaveOver || BattleHero().IsDied());
  // Covers the time before the blow is shown. After that, only the death behaviour decides.
  // InitHeroes waits on this result before it removes the old views.
  if (Object().IsActive() && falls && !IsDead()) return true;
  return _enemyDieBehaviour && _enemyDieBehaviour->IsPlayingDeathAnimation();
}

void VanticEnemyHero::UpdateElementColor() {
  VanticBattleHero::UpdateElementColor();
  if (_colorParticles) _colorParticles->SetColor(static_cast<int>(BattleHero().HeroColor()));
}

void VanticEnemyHero::ShowDeath() {
  ShowPlateAndEffects(false);
}

void VanticEnemyHero::ShowPlateAndEffects(bool areShown) const {
  _plate->SetActive(areShown);
  _button->Object().SetActive(areShown);
  // Shadow and mist exclude each other, and being a ghost decides which one appears.
  if (_shadow) _shadow->SetActive(areShown && !IsGhost());
  if (_mist) _mist->SetActive(areShown && IsGhost());
  if (_colorParticles) _colorParticles->Object().SetActive(areShown);
}

void VanticEnemyHero::ShowRevival() {
  // A death that is still in progress must not run alongside the appearance started below.
  if (_enemyDieBehaviour) _enemyDieBehaviour->Cancel();
  ShowPlateAndEffects(true);
  _heroImageHitAnimator->Rest();
  _heroImageHitAnimator->AnimateAppearance();
}

void VanticEnemyHero::ReturnToPool() {
  // The countdown finds the commands manager through this view, so it leaves before the base class
  // returns the view.
  _turnsLeftAnimator->Leave();
  // If the skeleton hasn't loaded yet, the subscription is still pending and could fire after the
  // view has been reused for another enemy.
  _skeletonGraphicLoader->SkeletonLoadedEvent.Unsubscribe(
      {this, &VanticEnemyHero::OnSkeletonLoaded});
  _skeletonGraphicLoader->UnloadUnusedAssets();
  VanticBattleHero::ReturnToPool();
}

void VanticEnemyHero::OnClick() {
  // Dead enemies can't become the target, and before the battle nobody can.
  if (BattleHero().IsDied() || VanticGameController().IsInPreBattle()) return;
  if (auto* const marked = VanticGameController().FindPart<VanticMarkedTarget>()) {
    marked->SetTarget(*this);
  }
}

void VanticEnemyHero::OnHoldBegin() {
  VanticGameController().OnOpenBattleTooltip(*this, false);
}

void VanticEnemyHero::OnHoldEnd() {
  VanticGameController().OnCloseBattleTooltip();
}

void TurnsLeftAnimator::Init(VanticEnemyHero& enemy) {
  _hero = &enemy;
  // The view is reused, so what was recorded for its previous enemy must not affect this one.
  _newest.Reset();
  _isSkillReady = false;
  _specialSkillIcon->SetActive(false);
  enemy.VanticGameController().VanticCommandsManager().Listen(this,
                                                              &TurnsLeftAnimator::CanUseSkill);
  // Shows the current count at once, since the subscription below only reports later changes.
  SetLeftTurnsText(enemy.AttackRate().Original(), enemy.AttackRate().Current());
  enemy.AttackRate().OnChange().Add({this, &TurnsLeftAnimator::SetLeftTurnsText});
}

void TurnsLeftAnimator::SetLeftTurnsText(int64_t /*maximum*/, int64_t turnsLeft) {
  _turnsLeftText->SetText(std::to_string(turnsLeft));
  // At 2 turns the number shows and the switch is off. At 1 the number shows and the switch is on.
  // At 0 the attacking icon replaces the number. While the skill is ready, both are hidden in
  // favour of the skill icon.
  _readyToAttackSwitch->SetState(turnsLeft < 2);
  _attackingIcon->SetActive(turnsLeft < 1 && !_isSkillReady);
  _turnsLeftText->Object().SetActive(turnsLeft > 0 && !_isSkillReady);
  // Ghosts only use skills, so they have no turns to count. For them, this display is only visible
  // while the skill is ready.
  if (_hero && _hero->IsGhost()) Object().SetActive(_isSkillReady);
}

// Enemies without mana never show that their skill is ready.
bool TurnsLeftAnimator::CanUseSkill(const Battle::CommandCanUseSkill& command) {
  // Commands for other enemies are dropped before they reach _newest, so they don't count in its
  // record.
  if (!command.IsHeroInList(&_hero->BattleHero()) || _hero->Mana().Max() <= 0) return false;
  if (!_newest.Take(command)) return false;
  _isSkillReady = command.CanUseSkill;
  _specialSkillIcon->SetActive(_isSkillReady);
  // The count hasn't changed, but the visibility of the number and the attacking icon depends on
  // _isSkillReady.
  SetLeftTurnsText(_hero->AttackRate().Original(), _hero->AttackRate().Current());
  return false;
}

void TurnsLeftAnimator::Leave() {
  // Without an enemy there is nothing to detach, so a second call does nothing.
  if (!_hero) return;
  auto& commands = _hero->VanticGameController().VanticCommandsManager();
  // Built from the same object and method as in Init, so that it matches the listener registered
  // there.
  const CommandListener<Battle::CommandCanUseSkill> listener(this, &TurnsLeftAnimator::CanUseSkill);
  if (commands.IsListenerSubscribed<Battle::CommandCanUseSkill>(listener)) {
    commands.RemoveListener<Battle::CommandCanUseSkill>(listener);
  }
  _hero = nullptr;
}

void TurnsLeftAnimator::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_turnsLeftText, _attackingIcon, _specialSkillIcon, _readyToAttackSwitch));
}

}  // namespace Brannick::BattleScene
