#include <gtest/gtest.h>

#include <filesystem>

#include "platform/effects/particle_graphic.h"
#include "platform/effects/particle_system.h"
#include "platform/effects/skeleton_graphic.h"
#include "platform/effects/texture.h"
#include "platform/effects/trail_renderer.h"
#include "platform/fields/fields.h"
#include "platform/frame/runtime.h"
#include "platform/math/hue.h"
#include "platform/picture/screen_lister.h"
#include "platform/scene/game_object.h"
#include "platform/scene/transform.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphic.h"
#include "platform/ui/rect_transform.h"
#include "tests/support/platform/set_field.h"

namespace Platform {
namespace {

class EffectsTest : public testing::Test {
 protected:
  void Step(int frames) {
    for (int i = 0; i < frames; ++i)
      _runtime.Step(0.1);
  }

  Runtime _runtime;
  GameObject& _object = GameObject::Create("effect", nullptr, false);
};

TEST_F(EffectsTest, ParticlesReachTheirTarget) {
  ParticleSystem& particles = _object.Add<ParticleSystem>();
  SetField(particles, "_burst", "3");
  SetField(particles, "_duration", "0.2");
  SetField(particles, "_lifetime", "0.5");
  Transform& target = GameObject::Create("counter").Transform();
  target.SetPosition({100, 0, 0});
  particles.SetTarget(&target);
  particles.SetMaxParticles(4);

  _object.SetActive(true);
  Step(2);
  EXPECT_EQ(particles.Particles().size(), 4);
  EXPECT_FLOAT_EQ(particles.Particles()[0].Position.X, 20);
  particles.Particles()[0].Remaining = -1;
  Step(1);
  EXPECT_EQ(particles.Particles().size(), 3);
  Step(5);
  EXPECT_FALSE(particles.IsPlaying());

  particles.SetEmission(false);
  particles.Play();
  Step(1);
  EXPECT_TRUE(particles.Particles().empty());
}

TEST_F(EffectsTest, ParticleColoursChangeOverTheirLifetime) {
  ParticleSystem& particles = _object.Add<ParticleSystem>();
  particles.SetStartColor(Color{1, 0.5F, 0, 1});
  Gradient fading;
  ASSERT_TRUE(ParseField("0 1 1 1 1, 1 1 1 1 0", fading));
  EXPECT_FALSE(ParseField("0 1 1 1", fading));
  particles.SetColorOverLifetime(fading);
  const Particle half{.Color = {1, 0.5F, 0, 1}, .Lifetime = 2, .Remaining = 1};
  EXPECT_EQ(particles.ColorOf(half), (Color{1, 0.5F, 0, 0.5F}));
}

TEST_F(EffectsTest, SkeletonsRaiseTheirEvents) {
  auto data = std::make_shared<SkeletonData>();
  data->Motions = {{"idle", 1, {{"start", 0}, {"HeroSfx", 0.25F}, {"end", 1}}},
                   {"flash", 0, {{"now", 0}}}};
  SkeletonGraphic& skeleton = _object.Add<SkeletonGraphic>();
  std::string passed;
  skeleton.Events().Add([&](const SkeletonEvent& mark) { passed += mark.Name + " "; });
  skeleton.SetData(data);
  skeleton.SetAnimation("idle", true);
  _object.SetActive(true);
  Step(13);
  EXPECT_EQ(passed, "start HeroSfx end start HeroSfx ");
  skeleton.SetTimeScale(0);
  passed.clear();
  Step(13);
  EXPECT_EQ(passed, "") << "the skeleton's time scale is 0";
  skeleton.SetTimeScale(1);
  skeleton.SetAnimation("unknown", true);
  Step(3);
  EXPECT_TRUE(skeleton.IsAnimationComplete());
  passed.clear();
  skeleton.SetAnimation("flash", false);
  Step(3);
  EXPECT_EQ(passed, "now ") << "the event of an animation of length 0 is raised once";
}

TEST_F(EffectsTest, SkeletonsFitTheirRectangleToTheirBounds) {
  auto data = std::make_shared<SkeletonData>();
  data->Motions = {{"idle", 1}};
  data->Bounds = {-50, 0, 200, 400};
  SkeletonGraphic& skeleton = _object.Add<SkeletonGraphic>();
  _object.SetActive(true);
  skeleton.FitToBounds();
  EXPECT_EQ(skeleton.Rectangle().Size(), Vector2(100, 100))
      << "there is no data yet, so the size doesn't change";
  skeleton.SetData(data);
  skeleton.SetAnimation("idle", false);
  skeleton.Rectangle().SetAnchoredPosition({10, 20});
  skeleton.FitToBounds();
  EXPECT_EQ(skeleton.Rectangle().Rect(), data->Bounds);
  EXPECT_EQ(skeleton.Rectangle().AnchoredPosition(), Vector2(10, 20));
  Step(11);
  EXPECT_TRUE(skeleton.IsAnimationComplete());
}

TEST_F(EffectsTest, BonesMoveSmoothlyBetweenPoses) {
  const SkeletonTrack track{"arm",
                            {{.Time = 1, .Angle = 10}, {.Time = 2, .Angle = 30, .Alpha = 0}}};
  EXPECT_EQ(track.At(0).Angle, 10);
  EXPECT_EQ(track.At(1.5F).Angle, 20);
  EXPECT_EQ(track.At(1.5F).Alpha, 0.5F);
  EXPECT_LT(track.At(1.1F).Angle, 11) << "the movement starts slowly";
  EXPECT_EQ(track.At(5).Angle, 30);
  EXPECT_EQ(SkeletonTrack().At(1).Scale, Vector2(1, 1)) << "a track without poses changes nothing";
}

TEST_F(EffectsTest, RenderersShareMaterialsAndHavePropertiesOfTheirOwn) {
  TrailRenderer& first = _object.Add<TrailRenderer>();
  TrailRenderer& second = _object.Add<TrailRenderer>();
  SetField(first, "_sharedMaterial", "Grey");
  SetField(second, "_sharedMaterial", "Grey");
  EXPECT_EQ(first.SharedMaterial(), second.SharedMaterial());
  EXPECT_EQ(first.SharedMaterial()->Name(), "Grey");
  ShaderProperties properties = first.Properties();
  properties.SetColor("_Tint", {1, 0, 0, 1});
  first.SetProperties(properties);
  EXPECT_EQ(first.Properties().GetColor("_Tint"), (Color{1, 0, 0, 1}));
  EXPECT_FALSE(first.SharedMaterial()->HasColor("_Tint"));
  EXPECT_EQ(Copy(first).SharedMaterial(), first.SharedMaterial());
}

TEST_F(EffectsTest, TrailsForgetOldPoints) {
  TrailRenderer& trail = _object.Add<TrailRenderer>();
  _object.SetActive(true);
  for (int i = 0; i < 20; ++i) {
    _object.Transform().SetPosition({static_cast<float>(i), 0, 0});
    Step(1);
  }
  EXPECT_NEAR(trail.Points().size(), 10, 1);
  SetField(trail, "_isEmitting", "false");
  Step(11);
  EXPECT_TRUE(trail.Points().empty());
}

TEST_F(EffectsTest, ExistingTexturesAreListed) {
  const std::vector<uint8_t> png = EncodePng({2, 1, {1, 2, 3, 4, 5, 6, 7, 8}});
  const std::shared_ptr<Texture> texture = Texture::FromPng(png);
  EXPECT_EQ(texture->Width(), 2);
  EXPECT_EQ(Texture::FromPng({}), nullptr);
  const Sprite sprite(texture);
  EXPECT_EQ(sprite.Part(), (Rect{0, 0, 2, 1}));
  texture->MakeUnreadable();
  EXPECT_THROW(texture->Pixels(), std::logic_error);
  EXPECT_EQ(texture->PixelsToDraw().Pixels.size(), 8);
  { const Texture other; }
  Destroy(texture.get());  // has no effect, since its users own it
  Step(1);
  EXPECT_EQ(Texture::All(), std::vector<Texture*>{texture.get()});
}

TEST_F(EffectsTest, PackedPicturesAreReadWhenFirstDrawn) {
  const std::vector<uint8_t> pixels = {1, 2, 3, 4, 5, 6, 7, 8};
  const std::vector<uint8_t> png = EncodePng({2, 1, pixels});
  const auto make = [&](const Texture::Reader& read) {
    return Texture::FromPackedPng(std::span(png).first(kPngBeginning), read);
  };
  int reads = 0;
  const std::shared_ptr<Texture> texture = make([&] { return ++reads, png; });
  EXPECT_EQ(texture->Width(), 2);
  EXPECT_EQ(texture->Height(), 1);
  EXPECT_EQ(reads, 0);
  EXPECT_EQ(texture->PixelsToDraw().Pixels, pixels);
  EXPECT_EQ(texture->PixelsToDraw().Pixels, pixels);
  EXPECT_EQ(reads, 1);

  const std::vector<uint8_t> invisible(8);
  const std::vector<uint8_t> cut(png.begin(), png.end() - 20);
  EXPECT_EQ(make([&] { return cut; })->PixelsToDraw().Pixels, invisible);
  const std::vector<uint8_t> larger = EncodePng({1, 3, std::vector<uint8_t>(12)});
  EXPECT_EQ(make([&] { return larger; })->PixelsToDraw().Pixels, invisible);
  const std::shared_ptr<Texture> gone = make([]() -> std::vector<uint8_t> {
    throw std::filesystem::filesystem_error("gone", std::error_code());
  });
  EXPECT_EQ(gone->PixelsToDraw().Pixels, invisible);
  EXPECT_EQ(Texture::FromPackedPng(std::vector<uint8_t>{1, 2, 3}, {}), nullptr);
}

TEST_F(EffectsTest, ParticlesOnACanvasAreDrawnInTreeOrder) {
  GameObject& canvas = GameObject::Create("canvas");
  canvas.Add<Canvas>().SetSortingLayerName("UI-1");
  GameObject::Create("back", &canvas).Add<Graphic>();
  GameObject& burst = GameObject::Create("burst", &canvas);
  SetField(burst.Add<ParticleSystem>(), "_burst", "2");
  GameObject::Create("front", &canvas).Add<Graphic>();
  _runtime.Step(0);
  const auto widths = [] {
    std::vector<float> widths;
    for (const DisplayList::Item& item : ScreenLister(640, 640).List().Items)
      widths.push_back(std::get<DrawnBox>(item.What).Area.Width);
    return widths;
  };
  EXPECT_EQ(widths(), (std::vector<float>{10, 10, 100, 100}))
      << "particles without a ParticleGraphic are drawn below all canvases";
  burst.Add<ParticleGraphic>();
  EXPECT_EQ(widths(), (std::vector<float>{100, 10, 10, 100}));
}

TEST(HueColorTest, ConvertsToHueAndBack) {
  for (const Color& color :
       {Color{1, 0, 0, 1}, Color{0.2F, 0.6F, 0.4F, 1}, Color{0.1F, 0.2F, 0.9F, 1},
        Color{0.9F, 0.1F, 0.5F, 1}, Color{0.5F, 0.5F, 0.5F, 1}, Color{0, 0, 0, 1}}) {
    const Color again = HueColor(color).ToColor();
    EXPECT_NEAR(again.R, color.R, 1e-5);
    EXPECT_NEAR(again.G, color.G, 1e-5);
    EXPECT_NEAR(again.B, color.B, 1e-5);
  }
  const HueColor green(Color{0, 0.5F, 0, 1});
  EXPECT_FLOAT_EQ(green.Hue, 1.0F / 3);
  EXPECT_EQ(HueColor(green.Hue, 0, green.Value).ToColor(0.5F), (Color{0.5F, 0.5F, 0.5F, 0.5F}));
}

}  // namespace
}  // namespace Platform
