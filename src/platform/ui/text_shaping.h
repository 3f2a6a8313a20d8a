#pragma once

namespace Platform {

struct RichText;

// Sets the glyphs and the writing direction of each item. The glyphs can depend on neighbouring
// letters.
void Shape(RichText& text);

}  // namespace Platform
