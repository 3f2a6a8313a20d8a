/*
 * Creates items from parameter values by looking up a matching constructor in the class
 * description.
 */
#include "battle/engine/grid/item_class.h"

#include "battle/engine/grid/item.h"

namespace Brannick::Core::Battle {

namespace {

using Parameter = ItemConstructor::Parameter;

Parameter KindOf(const ConstructorValue& value) {
  // The order must follow the alternatives of ConstructorValue, as index() selects the entry. The
  // assertion checks only the number of entries.
  static constexpr Parameter kinds[] = {Parameter::Int, Parameter::Bool, Parameter::Color,
                                        Parameter::Generator};
  static_assert(std::variant_size_v<ConstructorValue> == std::size(kinds));
  return kinds[value.index()];
}

}  // namespace

const ItemConstructor* ItemClass::FindConstructor(std::size_t parameters) const {
  for (const ItemConstructor& constructor : constructors) {
    // Without the upper limit, two values would match a constructor that takes none.
    if ((constructor.parameter != Parameter::None) == (parameters == 1) && parameters <= 1) {
      return &constructor;
    }
  }
  return nullptr;
}

Ref<ItemBase> ItemClass::Create(const ConstructorData& data) const {
  const ItemConstructor* const constructor = FindConstructor(data.size());
  if (!constructor) return nullptr;
  // The constructor reads the value with std::get, which throws if the type is wrong.
  if (!data.empty() && constructor->parameter != KindOf(data.front())) return nullptr;
  return constructor->create(data);
}

}  // namespace Brannick::Core::Battle
