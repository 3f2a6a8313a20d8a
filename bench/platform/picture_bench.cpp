#include <benchmark/benchmark.h>

#include "bench/goals.h"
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
constexpr int kLabels = 100;  // of twenty letters each

RectTransform& Make(GameObject& parent, int place, Vector2 size) {
  GameObject& object = GameObject::Create("object", &parent);
  RectTransform& rectangle = *object.Transform().AsRectangle();
  rectangle.SetSize(size);
  rectangle.SetAnchoredPosition(
      {static_cast<float>(place % 10) * 62 - 280, static_cast<float>(place / 10) * 36 - 520});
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

}  // namespace
}  // namespace Platform
