#pragma once

#include <array>
#include <cstdint>

#include "base/enum_names.h"

namespace Platform {

// How a value gets from its start to its end: "In" starts slowly, "Out" ends slowly.
enum class Ease : uint8_t {
  Linear,
  InSine,
  OutSine,
  InOutSine,
  InQuad,
  OutQuad,
  InOutQuad,
  InCubic,
  OutCubic,
  InOutCubic,
  InQuart,
  OutQuart,
  InOutQuart,
  InQuint,
  OutQuint,
  InOutQuint,
  InExpo,
  OutExpo,
  InOutExpo,
  InCirc,
  OutCirc,
  InOutCirc,
  InBack,
  OutBack,
  InOutBack,
  InElastic,
  OutElastic,
  InOutElastic,
  InBounce,
  OutBounce,
  InOutBounce,
};
constexpr auto EnumNames(Ease) {
  using enum Ease;
  return std::to_array<Base::EnumEntry>({
      {Linear, "Linear"},           {InSine, "InSine"},
      {OutSine, "OutSine"},         {InOutSine, "InOutSine"},
      {InQuad, "InQuad"},           {OutQuad, "OutQuad"},
      {InOutQuad, "InOutQuad"},     {InCubic, "InCubic"},
      {OutCubic, "OutCubic"},       {InOutCubic, "InOutCubic"},
      {InQuart, "InQuart"},         {OutQuart, "OutQuart"},
      {InOutQuart, "InOutQuart"},   {InQuint, "InQuint"},
      {OutQuint, "OutQuint"},       {InOutQuint, "InOutQuint"},
      {InExpo, "InExpo"},           {OutExpo, "OutExpo"},
      {InOutExpo, "InOutExpo"},     {InCirc, "InCirc"},
      {OutCirc, "OutCirc"},         {InOutCirc, "InOutCirc"},
      {InBack, "InBack"},           {OutBack, "OutBack"},
      {InOutBack, "InOutBack"},     {InElastic, "InElastic"},
      {OutElastic, "OutElastic"},   {InOutElastic, "InOutElastic"},
      {InBounce, "InBounce"},       {OutBounce, "OutBounce"},
      {InOutBounce, "InOutBounce"},
  });
}

// Applies an ease to a progress from 0 to 1. Returns exactly 0 at the start and exactly 1 at the
// end.
float Eased(Ease ease, float progress);

}  // namespace Platform
