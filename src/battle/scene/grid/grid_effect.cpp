/*
 * Plays short effects by moving one number from 0 to 1 and drawing a picture that depends on it.
 * `Play` places the effect, shows its object and starts a tween, which ends in `Stop`. `Stop`
 * hides the object, and that is how `Take` knows that the effect is free. `TileShards` stores
 * nothing for single shards: each draw derives them from the progress and `_number`.
 */
#include "battle/scene/grid/grid_effect.h"

#include <array>
#include <cmath>
#include <numbers>

#include "platform/animation/tween.h"
#include "platform/fields/class_info.h"
#include "platform/picture/drawing.h"
#include "platform/scene/transform.h"

namespace Brannick::BattleScene {

namespace {

using Platform::Drawing;
using Platform::Vector2;

const Platform::Registered<GridEffect, TileShards> registered;

constexpr int kShardCount = 6;

}  // namespace

void GridEffect::Play(Vector2 at, float seconds) {
  // An earlier tween would go on changing the progress and would hide the object when it ended.
  Platform::Tween::KillAllOf(*this);
  Transform().SetLocalPosition({at.X, at.Y, 0});
  _progress = 0;
  Object().SetActive(true);
  Platform::Tween::Property(*this, &GridEffect::Progress, &GridEffect::SetProgress, 1, seconds)
      .SetEase(Platform::Ease::Linear)
      .OnComplete({this, &GridEffect::Stop});
}

void GridEffect::Stop() {
  Platform::Tween::KillAllOf(*this);
  Object().SetActive(false);
}

void TileShards::Draw(Drawing& drawing) const {
  const float progress = Progress();
  const float fade = 1 - progress * progress;
  const float alpha = fade * drawing.Alpha();
  if (progress < 0.22F) {
    const float size = 52 * (1 - progress / 0.22F);
    drawing.Add(Drawing::Box{.Area = {-size / 2, -size / 2, size, size},
                             .Top = {1, 1, 1, 1},
                             .Bottom = {1, 1, 0.86F, 1},
                             .Radius = size / 2.2F,
                             .Alpha = drawing.Alpha()});
  }
  for (int i = 0; i < kShardCount; ++i) {
    // The shards are spread evenly, with deviations that depend on `_number`.
    const uint32_t shake = (_number * 2654435761U + static_cast<uint32_t>(i) * 40503U) >> 8 & 255U;
    // `shake` has 8 bits, so the chance is from 0 to 1. It is the same in each draw of a burst, so
    // the shards move smoothly.
    const float chance = static_cast<float>(shake) / 255;
    const float angle =
        (static_cast<float>(i) + chance) / kShardCount * 2 * std::numbers::pi_v<float>;
    // Shards fly out fast and then slow down. At half the progress they have covered 0.75 of the
    // distance, but have fallen only 17.5 of the 70 units.
    const float distance = (26 + 60 * chance) * (1 - (1 - progress) * (1 - progress));
    const Vector2 middle{std::cos(angle) * distance,
                         std::sin(angle) * distance - 70 * progress * progress};
    const float size = (5 + 5 * chance) * (1 - 0.5F * progress);
    const float turn = angle + progress * 6 * (chance - 0.5F);
    const Vector2 along = Vector2{std::cos(turn), std::sin(turn)} * size;
    const Vector2 across{-along.Y, along.X};
    // `along` and `across` are perpendicular and equally long, so the shard is a square with sides
    // of twice `size`.
    const std::array<Vector2, 4> corners{middle + along + across, middle - along + across,
                                         middle - along - across, middle + along - across};
    drawing.Add(Drawing::Shape{corners,
                               {_shardColor.R, _shardColor.G, _shardColor.B, alpha},
                               1.6F,
                               {0.106F, 0.086F, 0.188F, alpha}});
  }
}

}  // namespace Brannick::BattleScene
