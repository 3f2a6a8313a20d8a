#include <benchmark/benchmark.h>

#include <cmath>

#include "bench/goals.h"
#include "platform/effects/particle_system.h"
#include "platform/effects/texture.h"
#include "platform/picture/screen_picture.h"
#include "platform/scene/game_object.h"
#include "platform/ui/canvas.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"

namespace Platform {
namespace {

constexpr int kWidth = 540;
constexpr int kHeight = 960;
constexpr int kImages = 300;
constexpr int kLabels = 100;  // each has twenty letters

RectTransform& Make(GameObject& parent, int index, Vector2 size) {
  GameObject& object = GameObject::Create("object", &parent);
  RectTransform& rectangle = *object.Transform().AsRectangle();
  rectangle.SetSize(size);
  rectangle.SetAnchoredPosition(
      {static_cast<float>(index % 10) * 62 - 280, static_cast<float>(index / 10) * 36 - 520});
  return rectangle;
}

// A screen full of pictures and texts.
class Screen {
 public:
  Screen() {
    _canvas.Add<Canvas>();
    Bitmap bitmap{64, 64, std::vector<uint8_t>(size_t{64} * 64 * 4, 200)};
    const auto sprite = std::make_shared<Sprite>(std::make_shared<Texture>(std::move(bitmap)));
    for (int i = 0; i < kImages; ++i)
      Make(_canvas, i, {58, 34}).Object().Add<Image>().SetSprite(sprite);
    for (int i = 0; i < kLabels; ++i) {
      _label = &Make(_canvas, i * 3, {200, 34}).Object().Add<Label>();
      _label->SetFontSize(20);
      _label->SetText("Twenty letters here " + std::to_string(i));
    }
    _runtime.Step(0);
  }

  void Draw() const { ScreenPicture::Current().Draw(kWidth, kHeight); }
  void Change() { _label->SetAlpha(1.5F - _label->Alpha()); }

 private:
  Runtime _runtime;
  GameObject& _canvas = GameObject::Create("canvas");
  Label* _label = nullptr;
};

void PictureOfChangedScreen(benchmark::State& state) {
  Screen screen;
  for (auto _ : state) {
    screen.Change();
    screen.Draw();
  }
}
BENCHMARK(PictureOfChangedScreen)->Unit(benchmark::kMicrosecond);
const Bench::TimeGoal changedGoal("PictureOfChangedScreen", 5'000'000);

void PictureOfSameScreen(benchmark::State& state) {
  const Screen screen;
  for (auto _ : state)
    screen.Draw();
}
BENCHMARK(PictureOfSameScreen)->Unit(benchmark::kMicrosecond);
const Bench::TimeGoal sameGoal("PictureOfSameScreen", 300'000);

// Tiles, enemies, numbers and sparks, all of which turn, grow, flash or fly.
class Battle {
 public:
  Battle() {
    _canvas.Add<Canvas>();
    for (int i = 0; i < 58; ++i) {
      const bool isTile = i < 49;
      const float size = isTile ? 74 : 130;
      const Vector2 place = isTile ? Vector2{static_cast<float>(i % 7) * 76 - 228,
                                             static_cast<float>(i / 7) * 76 - 450}
                                   : Vector2{static_cast<float>(i % 3) * 170 - 170,
                                             static_cast<float>((i - 49) / 3) * 130 + 140};
      Image& image = MakeObject(place, {size, size}).Add<Image>();
      image.SetSprite(std::make_shared<Sprite>(_textures[static_cast<size_t>(i % 5)]));
      (isTile ? _tiles : _enemies).push_back(&image);
    }
    for (int i = 0; i < 25; ++i) {
      Label& number =
          MakeObject({static_cast<float>(i % 5) * 100 - 200, static_cast<float>(i / 5) * 80 - 100},
                     {100, 50})
              .Add<Label>();
      number.SetFontSize(36);
      number.SetText(std::to_string(100 + i * 37));
      _numbers.push_back(&number);
    }
    for (int i = 0; i < 200; ++i)
      _sparks.Particles().push_back({.Color = {1, 1, 0, 1}, .Lifetime = 9, .Remaining = 9});
    _runtime.Step(0);
  }

  void Move() {
    const float time = static_cast<float>(++_frame) / 60;
    const auto wave = [&](size_t i) { return std::sin(5 * time + static_cast<float>(i)); };
    for (size_t i = 0; i < _tiles.size(); ++i) {
      const float size = 1 + 0.2F * wave(i);
      _tiles[i]->Transform().SetLocalScale({size, size, 1});
      if (i % 2 == 0) _tiles[i]->Transform().SetLocalRotation(20 * wave(i));
    }
    for (size_t i = 0; i < _enemies.size(); ++i)
      _enemies[i]->SetColor({1, 0.5F + 0.5F * std::abs(wave(i)), 0.5F, 1});
    for (size_t i = 0; i < _numbers.size(); ++i) {
      const float size = 1 + 0.5F * wave(i);
      _numbers[i]->Transform().SetLocalScale({size, size, 1});
    }
    for (size_t i = 0; i < _sparks.Particles().size(); ++i) {
      Particle& spark = _sparks.Particles()[i];
      spark.Position = {250 * wave(i * 7), 450 * wave(i * 3 + 1), 0};
      spark.Color = {1, std::abs(wave(i)), 0, 1};
    }
  }

 private:
  GameObject& MakeObject(Vector2 place, Vector2 size) {
    GameObject& object = GameObject::Create("object", &_canvas);
    object.Transform().AsRectangle()->SetSize(size);
    object.Transform().AsRectangle()->SetAnchoredPosition(place);
    return object;
  }
  static std::vector<std::shared_ptr<Texture>> MakeTextures() {
    std::vector<std::shared_ptr<Texture>> textures;
    for (uint8_t i = 0; i < 5; ++i) {
      Bitmap bitmap{128, 128, std::vector<uint8_t>(size_t{128} * 128 * 4, 100 + 30 * i)};
      textures.push_back(std::make_shared<Texture>(std::move(bitmap)));
    }
    return textures;
  }

  Runtime _runtime;
  GameObject& _canvas = GameObject::Create("canvas");
  ParticleSystem& _sparks = GameObject::Create("sparks").Add<ParticleSystem>();
  std::vector<std::shared_ptr<Texture>> _textures = MakeTextures();
  std::vector<Image*> _tiles;
  std::vector<Image*> _enemies;
  std::vector<Label*> _numbers;
  int _frame = 0;
};

void PictureOfBattleInMotion(benchmark::State& state) {
  Battle battle;
  const auto scale = static_cast<int>(state.range(0));
  for (auto _ : state) {
    battle.Move();
    ScreenPicture::Current().Draw(kWidth * scale, kHeight * scale);
  }
}
BENCHMARK(PictureOfBattleInMotion)->Arg(1)->Arg(2)->Unit(benchmark::kMicrosecond);
const Bench::TimeGoal battleGoal("PictureOfBattleInMotion/1", 4'000'000);

}  // namespace
}  // namespace Platform
