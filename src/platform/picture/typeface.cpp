/*
 * Opens scalable font files with FreeType, shapes words with HarfBuzz and renders glyphs to
 * coverage masks. All measures are read in the font's own units and divided by its units per em,
 * so that one loaded face serves every size; only Draw brings in pixels, through its transform.
 * AdvanceOf and Draw load into the single glyph slot of the face, so what one call loaded is lost
 * with the next. A typeface that fails to open throws from the constructor, and Face then releases
 * whatever was already made.
 */
#include "platform/picture/typeface.h"

#include <ft2build.h>
#include <hb-ft.h>

#include <cmath>
#include <optional>
#include <stdexcept>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include FT_STROKER_H

namespace Platform {
namespace {

constexpr float kSubpixels = 64;  // FreeType's units in a pixel

// FreeType's matrices use 16.16 fixed point, so 0.5 becomes 32768.
FT_Fixed ToFixed(float number) {
  return static_cast<FT_Fixed>(std::lround(number * 65536));
}

// The shape of a letter together with an outline around it.
class Outlined {
 public:
  // If any step fails, Shape returns null and Draw goes on with the plain letter.
  Outlined(FT_Library library, FT_Outline& letter, FT_Fixed reach) : _library(library) {
    FT_Stroker stroker = nullptr;
    if (FT_Stroker_New(library, &stroker)) return;
    FT_Stroker_Set(stroker, reach, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
    // Which border is the outer one depends on the direction of the letter's contours, which
    // differs between font formats.
    const FT_StrokerBorder border = FT_Outline_GetOutsideBorder(&letter);
    FT_UInt points = 0;
    FT_UInt contours = 0;
    if (!FT_Stroker_ParseOutline(stroker, &letter, 0) &&
        !FT_Stroker_GetBorderCounts(stroker, border, &points, &contours) &&
        !FT_Outline_New(library, points, static_cast<FT_Int>(contours), &_shape)) {
      // FT_Outline_New sets the counts to the full capacity, but the export appends behind the
      // existing points, so they must start at 0.
      _shape.n_points = 0;
      _shape.n_contours = 0;
      FT_Stroker_ExportBorder(stroker, border, &_shape);
      _isThere = true;
    }
    FT_Stroker_Done(stroker);
  }
  Outlined(const Outlined&) = delete;
  Outlined& operator=(const Outlined&) = delete;
  ~Outlined() {
    if (_isThere) FT_Outline_Done(_library, &_shape);
  }
  FT_Outline* Shape() { return _isThere ? &_shape : nullptr; }

 private:
  FT_Library _library;
  FT_Outline _shape{};
  bool _isThere = false;
};

}  // namespace

struct Typeface::Face {
  FT_Library Library = nullptr;
  FT_Face Self = nullptr;
  hb_font_t* Shapes = nullptr;

  Face() = default;
  Face(const Face&) = delete;
  Face& operator=(const Face&) = delete;
  // The order matters: the HarfBuzz font reads its tables through the FreeType face, and the face
  // belongs to the library. After a failed opening some of these are still null.
  ~Face() {
    hb_font_destroy(Shapes);
    if (Self) FT_Done_Face(Self);
    if (Library) FT_Done_FreeType(Library);
  }

  // For example, 512 units of 2048 per em give 0.25.
  float Scaled(FT_Long units) const {
    return static_cast<float>(units) / static_cast<float>(Self->units_per_EM);
  }
};

Typeface::Typeface(const std::filesystem::path& file, int index) : _face(std::make_unique<Face>()) {
  static uint32_t count = 0;
  _number = ++count;
  if (FT_Init_FreeType(&_face->Library)) throw std::runtime_error("Can't start FreeType");
  if (FT_New_Face(_face->Library, file.c_str(), index, &_face->Self)) {
    throw std::runtime_error("Not a font file: " + file.string());
  }
  // Scaled and Draw divide by this number.
  if (_face->Self->units_per_EM == 0) {
    throw std::runtime_error("Bitmap fonts aren't supported: " + file.string());
  }
  // The null callback leaves the FreeType face in the hands of Face.
  hb_face_t* const tables = hb_ft_face_create(_face->Self, nullptr);
  // A new HarfBuzz font has the units per em as its scale, so positions arrive in the units that
  // Scaled expects. It holds its own reference to the tables, so ours can go.
  _face->Shapes = hb_font_create(tables);
  hb_face_destroy(tables);
}

Typeface::~Typeface() = default;

uint32_t Typeface::GlyphOf(char32_t letter) const {
  return FT_Get_Char_Index(_face->Self, letter);
}

float Typeface::AdvanceOf(uint32_t glyph) const {
  if (FT_Load_Glyph(_face->Self, glyph, FT_LOAD_NO_SCALE)) return 0;
  return _face->Scaled(_face->Self->glyph->metrics.horiAdvance);
}

std::vector<Glyph> Typeface::Shape(std::u32string_view word) const {
  // Ligatures would join letters, but each letter of a label can have its own colour and can appear
  // or move alone.
  static constexpr hb_feature_t kNoLigatures{HB_TAG('l', 'i', 'g', 'a'), 0, HB_FEATURE_GLOBAL_START,
                                             HB_FEATURE_GLOBAL_END};
  const std::unique_ptr<hb_buffer_t, decltype(&hb_buffer_destroy)> buffer(hb_buffer_create(),
                                                                          &hb_buffer_destroy);
  const int length = static_cast<int>(word.size());
  hb_buffer_add_utf32(buffer.get(), reinterpret_cast<const uint32_t*>(word.data()), length, 0,
                      length);
  // Script and direction are derived from the letters themselves.
  hb_buffer_guess_segment_properties(buffer.get());
  hb_shape(_face->Shapes, buffer.get(), &kNoLigatures, 1);
  unsigned count = 0;
  const hb_glyph_info_t* const infos = hb_buffer_get_glyph_infos(buffer.get(), &count);
  const hb_glyph_position_t* const places = hb_buffer_get_glyph_positions(buffer.get(), &count);
  // The count can differ from the number of letters, so glyphs find their letter through the
  // cluster, which starts as the index in the word.
  std::vector<Glyph> glyphs(count);
  for (unsigned i = 0; i < count; ++i) {
    glyphs[i] = {.Face = this,
                 .Index = infos[i].codepoint,
                 .Letter = infos[i].cluster,
                 .Advance = _face->Scaled(places[i].x_advance),
                 .Offset = {_face->Scaled(places[i].x_offset), _face->Scaled(places[i].y_offset)}};
  }
  return glyphs;
}

float Typeface::Ascent() const {
  return _face->Scaled(_face->Self->ascender);
}

float Typeface::Descent() const {
  // FreeType gives the descender as a negative number below the baseline.
  return _face->Scaled(-_face->Self->descender);
}

float Typeface::LineHeight() const {
  return _face->Scaled(_face->Self->height);
}

// Works in font units first, thickening and then outlining, so the outline surrounds the thickened
// letter. Then it moves the shape to pixels, measures its box and renders it. An empty mask means
// that there is nothing to draw or that a step failed.
LetterMask Typeface::Draw(uint32_t glyph, float stroke, float outlined, const Affine& place) const {
  if (FT_Load_Glyph(_face->Self, glyph, FT_LOAD_NO_SCALE)) return {};
  if (_face->Self->glyph->format != FT_GLYPH_FORMAT_OUTLINE) return {};
  FT_Outline& letter = _face->Self->glyph->outline;
  const float units = static_cast<float>(_face->Self->units_per_EM);
  // Changes the loaded glyph in place. That doesn't accumulate, since each call loads it afresh.
  if (stroke > 0) FT_Outline_Embolden(&letter, std::lround(units * stroke));
  std::optional<Outlined> wider;
  if (outlined > 0) wider.emplace(_face->Library, letter, std::lround(units * outlined));
  FT_Outline& outline = wider && wider->Shape() ? *wider->Shape() : letter;

  // FreeType's Y axis points upwards.
  const float scale = kSubpixels / units;
  // The second row is negated because `place` counts pixels downwards.
  const FT_Matrix matrix{ToFixed(place.X.X * scale), ToFixed(place.Y.X * scale),
                         ToFixed(-place.X.Y * scale), ToFixed(-place.Y.Y * scale)};
  FT_Outline_Transform(&outline, &matrix);
  FT_Outline_Translate(&outline, std::lround(place.Origin.X * kSubpixels),
                       std::lround(-place.Origin.Y * kSubpixels));
  FT_BBox box;
  // This box includes the curves' control points, so it may be larger than the letter but doesn't
  // cut it.
  FT_Outline_Get_CBox(&outline, &box);
  // The shifts round down and, with 63 added, up to whole pixels. From -10 to 130 subpixels the
  // box runs from pixel -1 to 3, so it is 4 wide.
  const FT_Pos left = box.xMin >> 6;
  const FT_Pos bottom = box.yMin >> 6;
  const FT_Pos right = (box.xMax + 63) >> 6;
  const FT_Pos top = (box.yMax + 63) >> 6;
  LetterMask mask{.Left = static_cast<int>(left),
                  .Top = static_cast<int>(-top),
                  .Width = static_cast<int>(right - left),
                  .Height = static_cast<int>(top - bottom)};
  constexpr int kLargest = 4096;
  // A space has no outline and ends here. The upper limit is checked before any memory is
  // requested.
  if (mask.Width <= 0 || mask.Height <= 0 || mask.Width > kLargest || mask.Height > kLargest) {
    return {};
  }
  mask.Coverage.resize(static_cast<size_t>(mask.Width) * static_cast<size_t>(mask.Height));
  // Puts the box's lower left corner at 0, where the bitmap begins. Moving by whole pixels keeps
  // the letter's position within a pixel.
  FT_Outline_Translate(&outline, -left * 64, -bottom * 64);
  FT_Bitmap bitmap{};
  bitmap.rows = static_cast<unsigned>(mask.Height);
  bitmap.width = static_cast<unsigned>(mask.Width);
  // A positive pitch means that the top row comes first.
  bitmap.pitch = mask.Width;
  bitmap.buffer = mask.Coverage.data();
  bitmap.num_grays = 256;
  bitmap.pixel_mode = FT_PIXEL_MODE_GRAY;
  if (FT_Outline_Get_Bitmap(_face->Library, &outline, &bitmap)) return {};
  return mask;
}

}  // namespace Platform
