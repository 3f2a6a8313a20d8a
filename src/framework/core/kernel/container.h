#pragma once

#include <memory>
#include <stdexcept>
#include <string_view>
#include <tuple>
#include <vector>

#include "base/type_name.h"

namespace Ostrel::Core {

using Base::TypeName;

class IContainer;

// If the constructor of a class takes other objects from the container, the class lists their types
// in order:
//   using Parameters = Core::Parameters<ILogWriter, LogRemover>;
// The constructor receives each one as a std::shared_ptr. Without the list, it gets no arguments.
template <class... Types>
struct Parameters {};

// An object whose members are filled from the container of the current run.
class IOstrelInject {
 public:
  virtual ~IOstrelInject() = default;
  virtual void OstrelInject(IContainer& container) = 0;
};

class IDependencyInjector {
 public:
  virtual ~IDependencyInjector() = default;
  virtual void Inject(IOstrelInject& target) = 0;
};

class ContainerException : public std::logic_error {
 public:
  using std::logic_error::logic_error;
};

// Creates the objects of one run when they are first requested, and owns them.
class IContainer : public IDependencyInjector {
 public:
  template <class T>
  std::shared_ptr<T> Resolve() {
    return std::static_pointer_cast<T>(Resolve(TypeName<T>()));
  }
  // `type` is the full name of a type. The result points to an object of that type.
  virtual std::shared_ptr<void> Resolve(std::string_view type) = 0;

  // Binds one or more contracts (usually interfaces) to a shared object of the concrete class.
  template <class Contract, class Concrete>
  void BindToAsSingle() {
    BindContracts<Concrete, Contract>(Made<Concrete>());
  }
  template <class Contract1, class Contract2, class Concrete>
  void BindToAsSingle() {
    BindContracts<Concrete, Contract1, Contract2>(Made<Concrete>());
  }
  template <class Contract1, class Contract2, class Contract3, class Concrete>
  void BindToAsSingle() {
    BindContracts<Concrete, Contract1, Contract2, Contract3>(Made<Concrete>());
  }
  template <class T>
  void BindAsSingle() {
    BindContracts<T, T>(Made<T>());
  }

  // Creates a new object for each request.
  template <class T>
  void BindAsTransient() {
    auto source = Made<T>();
    source->IsTransient = true;
    BindContracts<T, T>(source);
  }

  // Binds an existing object. GetAllBindTypes omits such bindings.
  template <class T>
  void BindInstance(std::shared_ptr<T> instance) {
    BindToInstance<T, T>(std::move(instance));
  }
  template <class Contract, class Concrete>
  void BindToInstance(std::shared_ptr<Concrete> instance) {
    auto source = std::make_shared<Source>(TypeName<Concrete>());
    source->Instance = std::move(instance);
    Bind({TypeName<Contract>(), source, &Convert<Concrete, Contract>, {}});
  }

  // Binds the contract only for the constructor arguments of `Target`.
  template <class Contract, class Concrete, class Target>
  void BindToWhenInjectedInto() {
    Bind(
        {TypeName<Contract>(), Made<Concrete>(), &Convert<Concrete, Contract>, TypeName<Target>()});
  }

  virtual const std::vector<std::string_view>& GetAllBindTypes() const = 0;

 protected:
  // Creates the objects of a concrete type. Keeps the object if all requests share it.
  struct Source {
    explicit Source(std::string_view type) : Type(type) {}

    std::string_view Type;
    std::shared_ptr<void> (*Make)(IContainer&) = nullptr;
    bool IsTransient = false;
    std::shared_ptr<void> Instance;
  };
  struct Binding {
    std::string_view Contract;
    std::shared_ptr<Source> From;
    void* (*ToContract)(void* concrete);
    std::string_view Target;
  };
  virtual void Bind(Binding binding) = 0;

 private:
  template <class Concrete, class Contract>
  static void* Convert(void* concrete) {
    return static_cast<Contract*>(static_cast<Concrete*>(concrete));
  }

  template <class T, class... Types>
  static std::shared_ptr<void> MakeFrom(IContainer& container, Parameters<Types...>) {
    // The braces make sure that the parameters are created in order.
    std::tuple<std::shared_ptr<Types>...> parameters{container.Resolve<Types>()...};
    return std::apply(
        [](auto&... parameter) { return std::make_shared<T>(std::move(parameter)...); },
        parameters);
  }

  template <class T>
  static std::shared_ptr<void> Make(IContainer& container) {
    if constexpr (requires { typename T::Parameters; }) {
      return MakeFrom<T>(container, typename T::Parameters{});
    } else {
      return std::make_shared<T>();
    }
  }

  template <class T>
  static std::shared_ptr<Source> Made() {
    auto source = std::make_shared<Source>(TypeName<T>());
    source->Make = &Make<T>;
    return source;
  }

  template <class Concrete, class... Contracts>
  void BindContracts(const std::shared_ptr<Source>& source) {
    (Bind({TypeName<Contracts>(), source, &Convert<Concrete, Contracts>, {}}), ...);
  }
};

}  // namespace Ostrel::Core
