#pragma once

#include <memory>
#include <string>

#include "platform/effects/texture.h"

namespace Ostrel::Vantic::Assets {

// Creates a sprite of the whole picture, with its pivot in the centre. Its pixels are then only in
// graphics memory.
inline std::shared_ptr<Platform::Sprite> MakeSprite(Platform::Bitmap image, std::string name) {
  auto texture = std::make_shared<Platform::Texture>(std::move(image));
  texture->SetName(name);
  texture->MakeUnreadable();
  auto sprite = std::make_shared<Platform::Sprite>(std::move(texture));
  sprite->SetName(std::move(name));
  return sprite;
}

}  // namespace Ostrel::Vantic::Assets
