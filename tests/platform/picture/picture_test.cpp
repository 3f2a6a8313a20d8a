#include <gmock/gmock.h>

#include <limits>
#include <random>
#include <set>

#include "platform/effects/particle_system.h"
#include "platform/effects/skeleton_graphic.h"
#include "platform/effects/texture.h"
#include "platform/effects/trail_renderer.h"
#include "platform/picture/pixel.h"
#include "platform/picture/screen_lister.h"
#include "platform/picture/screen_picture.h"
#include "platform/theme/theme.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/image.h"
#include "platform/ui/mask.h"
#include "platform/ui/screen_view.h"
#include "platform/ui/scroll_view.h"
#include "platform/ui/sprite_renderer.h"
#include "platform/ui/text_cursor.h"
#include "tests/platform/ui/ui_fixture.h"

namespace Platform {
namespace {

constexpr Color kRed{1, 0, 0, 1};
constexpr Color kGreen{0, 1, 0, 1};
constexpr Color kBlue{0, 0, 1, 1};
constexpr Color kWhite{1, 1, 1, 1};

class PictureTest : public UiFixture {
 protected:
  // Returns the colour at a position relative to the middle of the screen, as "RRGGBB".
  std::string At(float x, float y) {
    const Vector2 size = ScreenView::Current().ScreenSize();
    const Painter& painter =
        ScreenPicture::Current().Draw(static_cast<int>(size.X), static_cast<int>(size.Y));
    const auto column = static_cast<int>(size.X / 2 + x);
    const auto row = static_cast<int>(size.Y / 2 - y);
    const uint8_t* const pixel = painter.Pixels() + row * painter.BytesInRow() + 4 * column;
    char text[7];
    std::snprintf(text, sizeof(text), "%02X%02X%02X", pixel[2], pixel[1], pixel[0]);
    return text;
  }
  Graphic& MakeBox(std::string name, const Rect& place, const Color& color,
                   GameObject* parent = nullptr) {
    Graphic& box = Make<Graphic>(std::move(name), place, parent);
    box.SetColor(color);
    return box;
  }
};

TEST_F(PictureTest, GraphicsAreDrawnInSortingOrder) {
  Graphic& low = MakeBox("low", {-50, -50, 100, 100}, kRed);
  MakeBox("high", {-20, -20, 40, 40}, kGreen);
  EXPECT_EQ(At(0, 0), "00FF00");
  EXPECT_EQ(At(40, 0), "FF0000");
  low.Object().MakeLast();
  EXPECT_EQ(At(0, 0), "FF0000");
  low.SetColor(kRed * Color{1, 1, 1, 0.5F});
  EXPECT_EQ(At(0, 0), "807F00") << "the red box is half transparent";

  // Canvases with their own sorting order, sprites in the world and sorting groups are sorted
  // together.
  Canvas& canvas = MakeBox("own", {-10, -10, 20, 20}, kBlue).Object().Add<Canvas>();
  canvas.SetOverridesSorting(true);
  EXPECT_EQ(At(0, 0), "0000FF");
  const auto texture = std::make_shared<Texture>(Bitmap{1, 1, {255, 255, 255, 255}});
  SpriteRenderer& sprite = GameObject::Create("sprite").Add<SpriteRenderer>();
  sprite.SetSprite(std::make_shared<Sprite>(texture, Rect{0, 0, 1, 1}, Vector2{0.5F, 0.5F}, 0.1F));
  EXPECT_EQ(At(0, 0), "FFFFFF") << "the sprite's object is the last one of the scene";
  canvas.SetSortingOrder(1);
  EXPECT_EQ(At(0, 0), "0000FF");
  sprite.SetSortingOrder(2);
  EXPECT_EQ(At(0, 0), "FFFFFF");
  sprite.Object().Add<SortingGroup>();
  EXPECT_EQ(At(0, 0), "0000FF") << "the sprite is drawn in the position of its group";
}

TEST_F(PictureTest, MasksClipAndCanvasGroupsFade) {
  GameObject& view = Make("view", {-50, -50, 100, 100});
  view.Add<RectMask>();
  MakeBox("content", {-200, -20, 400, 40}, kWhite, &view);
  EXPECT_EQ(At(49, 0), "FFFFFF");
  EXPECT_NE(At(51, 0), "FFFFFF");
  view.Transform().SetLocalRotation(45);
  EXPECT_EQ(At(34, 34), "FFFFFF");
  EXPECT_NE(At(37, 37), "FFFFFF") << "the mask rotates with its object";
  view.Add<CanvasGroup>().SetAlpha(0);
  EXPECT_NE(At(0, 0), "FFFFFF");
}

TEST_F(PictureTest, ScrolledContentMovesAsAWhole) {
  ScrollView& list = Make<ScrollView>("list", {-50, -50, 100, 100});
  GameObject& rows = Make("rows", {-50, -250, 100, 500}, &list.Object());
  list.SetContent(rows.Transform().AsRectangle());
  MakeBox("upper", {-50, 10.3F, 100, 20}, kRed, &rows);
  MakeBox("lower", {-50, -30.4F, 100, 20}, kGreen, &rows);
  const auto top = [&](const std::string& color) {
    float y = 49.5F;
    while (y > -50 && At(0, y) != color)
      --y;
    return y;
  };
  const float distance = top("FF0000") - top("00FF00");
  for (const float offset : {0.2F, 0.4F, 0.6F, 0.8F, 1.0F, 1.3F}) {
    list.SetContentAnchoredPosition({0, offset});
    EXPECT_EQ(top("FF0000") - top("00FF00"), distance) << offset;
  }

  // Pages fill the view, even if its edges are between two pixels.
  ScrollView& book = Make<ScrollView>("book", {-50, 100, 100.5F, 100});
  GameObject& pages = Make("pages", {-150.75F, -50, 301.5F, 100}, &book.Object());
  book.SetContent(pages.Transform().AsRectangle());
  MakeBox("first", {-150.75F, -50, 100.5F, 100}, kRed, &pages);
  MakeBox("second", {-50.25F, -50, 100.5F, 100}, kGreen, &pages);
  MakeBox("third", {50.25F, -50, 100.5F, 100}, kBlue, &pages);
  EXPECT_EQ(At(-50, 150), "00FF00");
  EXPECT_EQ(At(50, 150), "00FF00");
}

TEST_F(PictureTest, PicturesAreStretchedTintedAndChangedByTheirMaterial) {
  // A red pixel above a blue one.
  const auto texture = std::make_shared<Texture>(Bitmap{1, 2, {255, 0, 0, 255, 0, 0, 255, 255}});
  texture->SetFilter(FilterMode::Point);
  Image& image = Make<Image>("image", {-50, -50, 100, 100});
  image.SetSprite(std::make_shared<Sprite>(texture));
  EXPECT_EQ(At(0, 25), "FF0000");
  EXPECT_EQ(At(0, -25), "0000FF");
  image.SetSprite(std::make_shared<Sprite>(texture, Rect{0, 0, 1, 1}, Vector2{}));
  EXPECT_EQ(At(0, 25), "0000FF") << "rectangles in textures count from the lower edge";
  image.SetColor({1, 1, 0.5F, 1});
  EXPECT_EQ(At(0, 25), "000080");
  image.SetColor(kWhite);
  auto material = std::make_shared<Material>();
  image.SetMaterial(material);
  material->SetColor("_Black", {1, 0, 0, 1});
  EXPECT_EQ(At(0, 25), "FF00FF");
  material->SetColor("_Black", {0, 0, 0, 1});
  material->SetFloat("_GrayscaleEffectAmount", 1);
  EXPECT_EQ(At(0, 25), "1D1D1D");
}

TEST_F(PictureTest, EffectsAreDrawnInTheWorld) {
  GameObject& sparks = GameObject::Create("sparks");
  auto& particles = sparks.Add<ParticleSystem>();
  sparks.Transform().SetPosition({300, 0, 0});
  particles.Particles() = {
      {.Position = {100, 100, 0}, .Color = kGreen, .Lifetime = 9, .Remaining = 9}};
  EXPECT_EQ(At(100, 100), "00FF00") << "the particle is drawn wherever its system is";

  GameObject& arrow = GameObject::Create("arrow");
  arrow.Add<TrailRenderer>().SetColors(Gradient(kRed));
  _driver.Step();
  arrow.Transform().SetPosition({200, 0, 0});
  _driver.Step();
  EXPECT_EQ(At(190, 0), "FF0000");
}

TEST_F(PictureTest, AFigureWithoutPicturesShowsItsBones) {
  auto figure = std::make_shared<SkeletonData>();
  figure->Bones = {{"head", {0, 100}}};
  figure->Bounds = {-50, 0, 100, 200};
  Make<SkeletonGraphic>("hero", {-300, 0, 0, 0}).SetData(figure);
  const std::string body = At(-340, 20);
  EXPECT_NE(body, At(300, 20)) << "the background";
  EXPECT_NE(At(-300, 100), body) << "the head is missing";
}

TEST_F(PictureTest, LettersAreDrawnWhereTheLabelPlacesThem) {
  Label& label = Make<Label>("label", {-100, -50, 200, 100});
  label.SetFontSize(60);
  label.SetText("<color=red>I</color>I");
  const auto middleOf = [&](size_t letter) {
    const auto& corners = label.Characters()[letter].Corners;
    return (corners[0] + corners[2]) / 2;
  };
  EXPECT_EQ(At(middleOf(0).X, middleOf(0).Y), "FF0000");
  EXPECT_EQ(At(middleOf(1).X, middleOf(1).Y), "FFFFFF");
  // The second letter is stretched to the whole width of the label, and then rotated.
  label.MoveCharacter(1, {{{-100, -50}, {-100, 50}, {100, 50}, {100, -50}}});
  EXPECT_EQ(At(20, 0), "FFFFFF");
  label.Transform().SetLocalRotation(90);
  EXPECT_EQ(At(0, 20), "FFFFFF");
  EXPECT_NE(At(30, 0), "FFFFFF");
}

TEST_F(PictureTest, TheCaretStandsWhereTheNextLetterAppears) {
  Label& label = Make<Label>("label", {-100, -50, 200, 100});
  label.SetFontSize(100);
  const TextCursor& cursor = TextCursor::MakeFor(label);
  for (const char* const text : {"I", "Iא", "א"}) {
    label.SetText(text);
    const auto& [item, line, baseline, corners] = label.Characters().back();
    const bool isOnLeft = item.Letter != 'I';
    const float x = isOnLeft ? corners[0].X - 8 : corners[3].X + 8;
    EXPECT_EQ(At(x, 0), "FFFFFF") << text;
    cursor.Object().SetActive(false);
    EXPECT_NE(At(x, 0), "FFFFFF") << text;
    cursor.Object().SetActive(true);
  }
}

// Objects appear, disappear, move and cover each other. Nothing old may stay, and nothing may be
// missing.
TEST_F(PictureTest, PartialUpdatesLookLikeAFullRepaint) {
  std::mt19937 chance(1);
  const auto pick = [&](int count) {
    return static_cast<float>(chance() % static_cast<unsigned>(count));
  };
  GameObject& view = Make("view", {-200, -200, 400, 400});
  view.Add<RectMask>();
  std::vector<GameObject*> objects;
  constexpr int width = 270;
  constexpr int height = 480;
  for (int i = 0; i < 200; ++i) {
    const Rect place{pick(500) - 250, pick(900) - 450, 10 + pick(100), 10 + pick(100)};
    GameObject* const parent = i % 3 == 0 ? &view : nullptr;
    if (i % 4 == 0) {
      Label& label = Make<Label>("label", place, parent);
      label.SetText("Qgj " + std::to_string(i));
      objects.push_back(&label.Object());
    } else {
      objects.push_back(&MakeBox("box", place, {pick(2), pick(2), 1, 0.5F}, parent).Object());
    }
    GameObject& moved = *objects[chance() % objects.size()];
    moved.Transform().SetLocalRotation(pick(2) * 30);
    moved.Get<RectTransform>()->SetAnchoredPosition({pick(500) - 250, pick(900) - 450});
    if (i % 5 == 4) {
      const auto gone = objects.begin() + static_cast<ptrdiff_t>(chance() % objects.size());
      Destroy(*gone);
      objects.erase(gone);
    }
    _driver.Step();
    const Bitmap parts = ScreenPicture::Current().Draw(width, height).Image();
    Painter whole;
    whole.Paint(ScreenLister(width, height).List());
    const Bitmap wanted = whole.Image();
    for (size_t k = 0; k < wanted.Pixels.size(); ++k) {
      ASSERT_EQ(parts.Pixels[k], wanted.Pixels[k])
          << "in frame " << i << " at " << k / 4 % width << ", " << k / 4 / width;
    }
  }
}

// Draws random items: soft or round, transparent or opaque, rotated or clipped at an angle. A
// partial update only draws the changed parts of the picture, but must give the same pixels as a
// full repaint.
TEST(PainterTest, RandomPartialUpdatesMatchAFullRepaint) {
  constexpr int kSize = 200;
  std::mt19937 chance(1);
  const auto pick = [&](float low, float high) {
    return low + (high - low) * static_cast<float>(chance() % 1000) / 1000;
  };
  const auto flipCoin = [&] { return chance() % 2 == 0; };
  const auto color = [&] { return Color{pick(0, 1), pick(0, 1), pick(0, 1), 1}; };
  const auto turned = [&] {
    const float angle = pick(0, 6);
    const Vector2 x = Vector2{std::cos(angle), std::sin(angle)} * pick(0.5F, 1.5F);
    return Affine{x, {x.Y, -x.X}, {pick(0, kSize), pick(0, kSize)}};
  };
  // Rotated pictures use `soft`, which is enlarged so much that its edges are wide and blurred.
  // Upright pictures use `sharp`, since blurred edges may look slightly different in motion.
  const auto soft = std::make_shared<Texture>(Bitmap{2, 2, std::vector<uint8_t>(16, 255)});
  const auto sharp = std::make_shared<Texture>(Bitmap{2, 2, std::vector<uint8_t>(16, 255)});
  sharp->SetFilter(FilterMode::Point);
  const auto makeItem = [&] {
    DisplayList::Item item{static_cast<int32_t>(chance() % 3) - 1, {}};
    const bool isUpright = flipCoin();
    const Affine place =
        isUpright ? Affine{{1, 0}, {0, -1}, {pick(0, kSize), pick(0, kSize)}} : turned();
    const Rect area{-70, -70, pick(20, 250), pick(20, 250)};
    const float alpha = flipCoin() || flipCoin() ? 1 : 0.6F;
    if (flipCoin()) {
      const Color top = color();
      const bool isPlain = flipCoin();
      item.What = DrawnBox{.Place = place,
                           .Area = area,
                           .Radius = flipCoin() ? 0 : pick(0, 30),
                           .Top = top,
                           .Bottom = isPlain ? top : color(),
                           .RimWidth = isPlain ? 0 : pick(0, 4),
                           .Rim = color(),
                           .Shadow = isPlain ? 0.0F : 20,
                           .Drop = isPlain ? 0.0F : 5,
                           .Alpha = alpha};
    } else if (flipCoin()) {
      item.What = DrawnPicture{.Place = place,
                               .Area = area,
                               .Texture = isUpright ? sharp : soft,
                               .Part = {0, 0, 2, 2},
                               .Tint = color() * Color{1, 1, 1, alpha}};
    } else {
      const Affine star = turned();
      DrawnShape shape{{star.Origin, star({0, 50}), star({50, 0})}, color()};
      if (flipCoin()) {
        shape.Fades = Affine{star.X * 50, star.Y * 50, star.Origin};
      } else {
        shape.RimWidth = 6;
      }
      item.What = shape;
    }
    return item;
  };
  DisplayList list{.Width = kSize, .Height = kSize};
  list.Clips = {{-1, {{{20, 160}, {20, 30}, {170, 30}, {170, 160}}}},
                {0, {{{100, -20}, {220, 100}, {100, 220}, {-20, 100}}}}};
  DisplayList before;
  Painter parts;
  for (int frame = 0; frame < 300; ++frame) {
    const auto place =
        list.Items.begin() + static_cast<ptrdiff_t>(chance() % (list.Items.size() + 1));
    if (list.Items.size() < 20 || place == list.Items.end()) {
      list.Items.insert(place, makeItem());
    } else if (flipCoin()) {
      *place = makeItem();
    } else {
      list.Items.erase(place);
    }
    if (frame % 20 == 0) {
      for (Vector2& corner : list.Clips[chance() % 2].Corners)
        corner.X += 3;
    }
    // The items are sorted by clip, since neighbours with the same rotated clip are drawn together.
    std::ranges::stable_sort(list.Items, {}, &DisplayList::Item::Clip);
    parts.Paint(list, FindChanges(before, list));
    before = list;
    Painter whole;
    whole.Paint(list);
    const Bitmap shown = parts.Image();
    const Bitmap wanted = whole.Image();
    for (size_t i = 0; i < wanted.Pixels.size(); ++i) {
      ASSERT_EQ(shown.Pixels[i], wanted.Pixels[i])
          << "in frame " << frame << " at " << i / 4 % kSize << ", " << i / 4 / kSize;
    }
  }
}

// Rays that hardly differ share one cached picture.
TEST(PainterTest, RaysStayInPlaceWhenTheyHardlyRotate) {
  Painter painter;
  const auto top = [&](float height) {
    DisplayList list{.Width = 100, .Height = 100, .Background = kWhite};
    list.Items.push_back(
        {-1, DrawnShape{.Corners = {{50, 60}, {40, 60 - height}, {60, 60 - height}},
                        .Fill = kRed,
                        .Fades = Affine{{90, 0}, {0, 90}, {50, 60}}}});
    painter.Paint(list);
    int y = 0;
    while (painter.Pixels()[y * painter.BytesInRow() + 4 * 50] > 0xF0)
      ++y;
    return y;
  };
  for (const float height : {29.99F, 30.01F, 30.0F, 40.01F, 39.99F})
    EXPECT_EQ(top(height), std::lround(60 - height)) << height;
}

TEST_F(PictureTest, ASqueezedRoundBoxBecomesAnOval) {
  DisplayList list{.Width = 200, .Height = 40, .Background = kWhite};
  list.Items.push_back({-1, DrawnBox{.Place = {{1, 0}, {0, -0.2F}, {100, 20}},
                                     .Area = {-80, -80, 160, 160},
                                     .Radius = 80,
                                     .Top = kRed,
                                     .Bottom = kRed}});
  Painter painter;
  painter.Paint(list);
  const auto isRed = [&painter](int x, int y) {
    return painter.Pixels()[y * painter.BytesInRow() + 4 * x] == 0;
  };
  EXPECT_TRUE(isRed(100, 6) && isRed(23, 20) && isRed(140, 8));
  EXPECT_FALSE(isRed(30, 10) || isRed(170, 30))
      << "the box has the round ends of a bar instead of an oval";
}

TEST_F(PictureTest, TheColourOfABoxIsNotSeenOutsideOfItsRim) {
  DisplayList list{.Width = 40, .Height = 40};
  list.Items.push_back({-1, DrawnBox{.Place = {{1, 0}, {0, -1}, {0, 0}},
                                     .Area = {0, -40, 40, 40},
                                     .Radius = 20,
                                     .Top = kRed,
                                     .Bottom = kRed,
                                     .RimWidth = 4,
                                     .Rim = {0, 0, 0, 1}}});
  Painter painter;
  painter.Paint(list);
  const auto red = [&](int column, int row) {
    return painter.Pixels()[row * painter.BytesInRow() + 4 * column + 2];
  };
  EXPECT_EQ(red(20, 20), 255);
  for (int row = 0; row < 40; ++row) {
    for (int column = 0; column < 40; ++column) {
      if (std::hypot(column - 19.5, row - 19.5) < 18) continue;
      EXPECT_EQ(red(column, row), 0) << column << ", " << row;
    }
  }
}

TEST_F(PictureTest, ShrunkPicturesShowAveragedPixels) {
  Bitmap stripes{60, 60, {}};
  for (int i = 0; i < 60 * 60; ++i) {
    const uint8_t grey = i % 2 == 0 ? 255 : 0;
    stripes.Pixels.insert(stripes.Pixels.end(), {grey, grey, grey, 255});
  }
  Image& image = Make<Image>("image", {-15, -50, 30, 100});
  image.SetSprite(std::make_shared<Sprite>(std::make_shared<Texture>(std::move(stripes))));
  EXPECT_EQ(At(0, 0), "808080") << "a picture that is narrower and higher than its texture";
}

// Moving pictures are drawn by other code than resting ones.
TEST_F(PictureTest, PicturesLookTheSameInMotion) {
  const auto texture =
      std::make_shared<Texture>(Bitmap{64, 64, std::vector<uint8_t>(64 * 64 * 4, 255)});
  Image& image = Make<Image>("image", {-50, -50, 100, 100});
  image.SetSprite(std::make_shared<Sprite>(texture));
  for (const float size : {100.0F, 90.0F, 81.0F, 30.0F, 20.0F}) {
    image.SetColor({1, 0.5F, size / 100, 1});
    image.Transform().AsRectangle()->SetSize({size, size});
    const std::string middle = At(0, 0);
    EXPECT_EQ(At(size / 2 - 2, size / 2 - 2), middle);
    EXPECT_EQ(middle.substr(0, 2), "FF");
    EXPECT_THAT(middle.substr(2, 2), testing::AnyOf("7F", "80"));
    EXPECT_EQ(At(size / 2 + 2, 0), At(200, 0)) << "the picture ends at its edge";
  }
  image.SetColor(kWhite);
  image.Transform().SetLocalRotation(45);
  EXPECT_EQ(At(0, 12), "FFFFFF");
  EXPECT_EQ(At(9, 9), At(200, 0));
  const auto coarse = std::make_shared<Texture>(Bitmap{2, 2, std::vector<uint8_t>(16, 255)});
  image.SetSprite(std::make_shared<Sprite>(coarse));
  image.Transform().AsRectangle()->SetSize({80, 80});
  EXPECT_NE(At(65, 0), At(200, 0)) << "the edge is as soft as the texture's pixels are large";
}

// Even if many frames only use a few pictures, such as a spark, the others must stay in the cache.
// The next frame may redraw the whole screen.
TEST(PictureCacheTest, RemovesTheLeastRecentlyUsedFirst) {
  PictureCache<CacheKey<1>, LetterMask> cache(1000);
  const auto use = [&](int32_t key) {
    cache.Get(CacheKey<1>(key), [] { return LetterMask{.Coverage = std::vector<uint8_t>(400)}; });
    cache.Trim();
  };
  for (const int32_t key : {1, 2, 2, 2, 2, 2, 2, 2, 2, 3})
    use(key);
  EXPECT_FALSE(cache.Has(CacheKey<1>(1)));
  EXPECT_TRUE(cache.Has(CacheKey<1>(2)) && cache.Has(CacheKey<1>(3)));
}

// If a colour exceeded its alpha, bright pixels below it would overflow and become dark.
TEST(PixelTest, ColoursNeverExceedTheirAlpha) {
  for (const Color& tint : {Color{1, 0.9F, 0.8F, 0.7F}, Color{1, 1, 0.5F, 0.999F},
                            Color{1, 1, 1, 0.3F}, Color{0.51F, 1, 1, 1}, Color{2, 1, 1, 0.1F}}) {
    for (const ColorChange& change :
         {ColorChange{}, ColorChange{.Grey = 0.5F}, ColorChange{.Black = {0.9F, 0.3F, 1, 1}}}) {
      const PixelColoring coloring(tint, change);
      for (uint32_t alpha = 0; alpha < 256; ++alpha) {
        uint32_t shown = alpha * 0x01010101;
        coloring(&shown, 1, &shown);
        EXPECT_LE(std::max({shown >> 16 & 0xFF, shown >> 8 & 0xFF, shown & 0xFF}), shown >> 24)
            << alpha;
        uint32_t white = 0xFFFFFFFF;
        PutOver(&shown, 1, &white);
        EXPECT_GE(white >> 16 & 0xFF, 255 - (shown >> 24)) << alpha;
      }
    }
  }
}

TEST_F(PictureTest, ShapesCoverTheirPixelsExactly) {
  const auto draw = [](const DrawnShape& shape, PixelArea area = {0, 0, 40, 40}) {
    DisplayList list{.Width = 40, .Height = 40, .Background = kWhite};
    list.Items.push_back({-1, shape});
    Painter painter;
    painter.Paint(list, {&area, 1});
    return painter.Image().Pixels;
  };
  const auto darkness = [](const std::vector<uint8_t>& pixels) {
    double sum = 0;
    for (size_t i = 1; i < pixels.size(); i += 4)
      sum += 255 - pixels[i];
    return sum / 255;
  };
  for (const float turn : {0.0F, 0.4F, 2.0F}) {
    const Vector2 middle{20.3F, 19.6F};
    const Vector2 along = Vector2{std::cos(turn), std::sin(turn)} * 8;
    const Vector2 across{-along.Y / 2, along.X / 2};
    DrawnShape shape{{middle + along + across, middle - along + across, middle - along - across,
                      middle + along - across},
                     {1, 0, 0, 0.5F}};
    EXPECT_NEAR(darkness(draw(shape)), 16 * 8 * 0.5, 0.8) << turn;
    std::ranges::reverse(shape.Corners);
    EXPECT_NEAR(darkness(draw(shape)), 16 * 8 * 0.5, 0.8) << "with reversed corners, at " << turn;
    // The rim has round outer corners.
    shape.Fill.A = 0;
    shape.RimWidth = 2;
    shape.Rim = {0, 0, 0, 1};
    EXPECT_NEAR(darkness(draw(shape)), 2 * 2 * (16 + 8) - (4 - 3.14), 1.5) << turn;
  }
  // Drawing only a part of a shape doesn't change its pixels.
  const DrawnShape large{{{-500, -300}, {700, -20}, {35, 600}}, {1, 0, 0, 1}, 3, {0, 0, 0, 1}};
  const auto whole = draw(large);
  const auto part = draw(large, {7, 5, 21, 33});
  for (size_t y = 5; y < 33; ++y) {
    for (size_t x = 7; x < 21; ++x)
      ASSERT_EQ(part[(y * 40 + x) * 4 + 1], whole[(y * 40 + x) * 4 + 1]) << x << ", " << y;
  }
  for (const float nowhere : {std::numeric_limits<float>::quiet_NaN(),
                              std::numeric_limits<float>::infinity(), 3e9F, -1e20F}) {
    const DrawnShape lost{{{0, 0}, {nowhere, 20}, {20, nowhere}}, {1, 0, 0, 1}, 3, {0, 0, 0, 1}};
    EXPECT_EQ(darkness(draw(lost)), 0) << nowhere;
  }
}

TEST_F(PictureTest, DrawsOnlyWhatHasChanged) {
  Graphic& box = MakeBox("box", {-50, -50, 100, 100}, kRed);
  ScreenPicture& picture = ScreenPicture::Current();
  picture.Draw(100, 100);
  EXPECT_FALSE(picture.TakeChange().IsEmpty());
  _driver.Step();
  picture.Draw(100, 100);
  EXPECT_TRUE(picture.TakeChange().IsEmpty());
  box.SetColor(kBlue);
  picture.Draw(100, 100);
  EXPECT_FALSE(picture.TakeChange().IsEmpty());
  EXPECT_THROW(picture.Save("/no/such/folder.png"), std::runtime_error);
}

}  // namespace
}  // namespace Platform
