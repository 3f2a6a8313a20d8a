/*
 * Resolves a contract by finding its binding, making or reusing the concrete object, and
 * converting the pointer. Constructors resolve their own parameters through the same path, so
 * Resolve is recursive, and _beingMade records the current chain.
 */
#include "framework/core/kernel/injection_container.h"

#include <algorithm>
#include <string>

namespace Ostrel::Core {

InjectionContainer::~InjectionContainer() {
  for (; !_made.empty(); _made.pop_back())
    _made.back()->Instance.reset();
}

void InjectionContainer::Bind(Binding binding) {
  // A binding to an existing instance has no Make, which keeps it out of the list.
  if (binding.From->Make) _bindTypes.push_back(binding.Contract);
  _bindings.push_back(std::move(binding));
}

std::shared_ptr<void> InjectionContainer::Resolve(std::string_view type) {
  const Binding& binding = Find(type);
  // Copied first because a constructor might add bindings, which can move the elements of
  // _bindings and invalidate the reference.
  const auto toContract = binding.ToContract;
  const std::shared_ptr<void> concrete = GetOrMake(*binding.From);
  // The result shares ownership of the concrete object but points to its contract part, whose
  // address may differ.
  return {concrete, toContract(concrete.get())};
}

// Bindings for the class that is being created come before general ones.
const InjectionContainer::Binding& InjectionContainer::Find(std::string_view contract) const {
  const Binding* found = nullptr;
  bool isAmbiguous = false;
  for (const Binding& binding : _bindings) {
    if (binding.Contract != contract) continue;
    if (!binding.Target.empty()) {
      if (!_beingMade.empty() && _beingMade.back() == binding.Target) return binding;
    } else {
      // Throwing waits until the loop ends, since a later binding for the current target still
      // takes precedence.
      isAmbiguous = found != nullptr;
      found = &binding;
    }
  }
  if (!found) throw ContainerException("Nothing is bound to " + std::string(contract));
  if (isAmbiguous)
    throw ContainerException("There are several bindings for " + std::string(contract));
  return *found;
}

std::shared_ptr<void> InjectionContainer::GetOrMake(Source& source) {
  if (source.Instance || !source.Make) return source.Instance;
  // If A needs B and B needs A, the chain is A, B when A is requested again, and this throws
  // instead of recursing forever.
  if (std::find(_beingMade.begin(), _beingMade.end(), source.Type) != _beingMade.end()) {
    throw ContainerException(std::string(source.Type) + " depends on itself");
  }
  _beingMade.push_back(source.Type);
  std::shared_ptr<void> made;
  try {
    made = source.Make(*this);
  } catch (...) {
    _beingMade.pop_back();
    throw;
  }
  _beingMade.pop_back();
  if (!source.IsTransient) {
    source.Instance = made;
    // Dependencies finish first and so come earlier in _made; the destructor goes backwards and
    // releases an object before the things it uses.
    _made.push_back(&source);
  }
  return made;
}

}  // namespace Ostrel::Core
