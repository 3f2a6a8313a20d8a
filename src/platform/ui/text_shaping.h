#pragma once

namespace Platform {

class Font;
struct RichText;

// Gives each letter of a text its glyphs, which depend on its neighbours, and its writing
// direction.
void Shape(RichText& text, const Font& font);

}  // namespace Platform
