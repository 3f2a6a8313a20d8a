#pragma once

#include <string_view>

#include "platform/effects/material.h"

namespace Platform {

class Drawing;

// Draws a placeholder for a missing picture: a muted tile with the picture's name. The hue depends
// on the name, so that the same things look the same everywhere. If the name contains a colour of
// the battle, such as "BlueTile", the placeholder has this colour and its own shape.
void DrawMissingPicture(Drawing& drawing, const Rect& area, std::string_view name,
                        const Color& tint, const ColorChange& change = {});

}  // namespace Platform
