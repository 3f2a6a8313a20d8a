#pragma once

#include <string_view>

#include "platform/effects/material.h"

namespace Platform {

class Drawing;

// What stands in for a picture that nobody has drawn: a muted tile that bears its name. Its hue
// comes from the name, so that the same things look the same everywhere; "BlueTile" is blue. Tiles
// and gems of the battle's colours differ in shape too.
void DrawMissingPicture(Drawing& drawing, const Rect& area, std::string_view name,
                        const Color& tint, const ColorChange& change = {});

}  // namespace Platform
