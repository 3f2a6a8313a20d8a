#pragma once

namespace Platform {

class Font;
struct RichText;

// Sets the glyphs and the writing direction of each item. The glyphs can depend on neighbouring
// letters.
void Shape(RichText& text, const Font& font);

}  // namespace Platform
