#pragma once

#include <filesystem>
#include <memory>
#include <unordered_map>

#include "platform/effects/asset.h"

namespace Platform {

// How much room the letters of a typeface take, for a size of 1. Without a file it is made up:
// narrow, middling and wide letters, the same on every machine.
class Font final : public Asset {
 public:
  Font();
  ~Font() override;
  // Throws std::runtime_error when the file is no typeface.
  static std::shared_ptr<Font> FromFile(const std::filesystem::path& file);

  float AdvanceOf(char32_t letter) const;
  float Ascent() const { return _ascent; }    // above the baseline
  float Descent() const { return _descent; }  // below it
  float LineHeight() const { return _lineHeight; }

 private:
  class Face;

  std::unique_ptr<Face> _face;
  float _ascent = 0.9F;
  float _descent = 0.3F;
  float _lineHeight = 1.2F;
  mutable std::unordered_map<char32_t, float> _advances;  // of a typeface
};

}  // namespace Platform
