/*
 * Splits a code at its first semicolon, looks up the class by the part before it, and reads the
 * rest as one constructor parameter. The number of parameters selects the constructor, whose
 * parameter type then decides how the text is parsed. An unknown code or an unreadable parameter
 * ends in Fail, which logs the text and gives back null.
 */
#include "battle/engine/grid/factory_grid_items.h"

#include <algorithm>
#include <iterator>
#include <optional>
#include <string>

#include "base/number_text.h"
#include "base/text.h"
#include "battle/engine/bombs/bombs.h"
#include "battle/engine/core/debug.h"
#include "battle/engine/grid/items.h"

namespace Brannick::Core::Battle {

namespace {

struct ItemCode {
  std::string_view code;
  const ItemClass* itemClass;
};

// Codes are compared as a whole, so C, CH and CI don't get in each other's way and their order is
// free. A code must appear only once, because the first match wins.
constexpr ItemCode kCodes[] = {
    {"CA1", &Caster1X1::kClass},
    {"CA2", &Caster2X2::kClass},
    {"CH", &Chains::kClass},
    {"C", &Cloud::kClass},
    {"CI", &ColorItem::kClass},
    {"EK", &EventKey::kClass},
    {"G", &Garbage::kClass},
    {"I", &Ice::kClass},
    {"IS", &IronShield::kClass},
    {"K", &Key::kClass},
    {"MM1", &MovableMob1X1::kClass},
    {"MM2", &MovableMob2X2::kClass},
    {"NW", &NonDestroyableWall::kClass},
    {"P", &Poison::kClass},
    {"RI", &RandomItem::kClass},
    {"S", &Shield::kClass},
    {"W", &Wall::kClass},
    {"CB", &ColorBomb::kClass},
    {"CBWC", &CrossBombWithoutCombination::kClass},
    {"HB", &HorizontalBomb::kClass},
    {"RB", &RadialBomb::kClass},
    {"SCB", &SmallCrossBomb::kClass},
    {"VB", &VerticalBomb::kClass},
};

const ItemClass* FindClass(std::string_view code) {
  const auto found = std::ranges::find(kCodes, code, &ItemCode::code);
  return found == std::end(kCodes) ? nullptr : found->itemClass;
}

std::optional<ConstructorValue> ReadParameter(ItemConstructor::Parameter parameter,
                                              std::string_view text) {
  using Parameter = ItemConstructor::Parameter;
  if (parameter == Parameter::Int) return Base::ParseWhole<std::int32_t>(text);
  if (parameter == Parameter::Color) {
    const std::optional<ElementColor> color = Base::ParseEnum<ElementColor>(Base::Trim(text));
    // The name check turns away a parsed value that isn't a named colour.
    if (color && !Base::EnumName(*color).empty()) return *color;
  }
  if (parameter == Parameter::Bool) {
    if (Base::EqualIgnoringCase(Base::Trim(text), "true")) return true;
    if (Base::EqualIgnoringCase(Base::Trim(text), "false")) return false;
  }
  // Colour or Bool text that wasn't recognised ends up here, as does a parameter type without a
  // branch above.
  return std::nullopt;
}

Ref<ItemBase> Fail(std::string_view problem, std::string_view code, std::string_view parameters) {
  std::string message(problem);
  message.append(code).append(" with parameters: ").append(parameters);
  Debug::LogError(message);
  return nullptr;
}

}  // namespace

Ref<ItemBase> FactoryGridItems::GetInstance(std::string_view networkCode) const {
  const std::size_t end = networkCode.find(';');
  // Without a semicolon, `end` is npos and substr takes the whole text.
  const std::string_view code = networkCode.substr(0, end);
  const bool hasParameters = end != networkCode.npos;
  const std::string_view parameters = hasParameters ? networkCode.substr(end + 1) : "";
  // "CI" has 0 parameters and "CI;Red" has 1. "CI;" also has 1, with an empty text to parse.
  const std::size_t count =
      hasParameters ? 1 + static_cast<std::size_t>(std::ranges::count(parameters, ';')) : 0;

  const ItemClass* const itemClass = FindClass(code);
  const ItemConstructor* const constructor =
      itemClass ? itemClass->FindConstructor(count) : nullptr;
  if (!constructor) return Fail("Can't find class that represent code: ", code, parameters);
  if (!hasParameters) return itemClass->Create({});
  const std::optional<ConstructorValue> value = ReadParameter(constructor->parameter, parameters);
  const Ref<ItemBase> item = value ? itemClass->Create({*value}) : nullptr;
  // Create may still return null for a value that was read, and this is reported in the same way.
  return item ? item : Fail("Can't read the parameters of code: ", code, parameters);
}

}  // namespace Brannick::Core::Battle
