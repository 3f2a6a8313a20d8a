#pragma once

#include "framework/core/kernel/container.h"

namespace Ostrel::Core {

class InjectionContainer final : public IContainer {
 public:
  InjectionContainer() = default;
  InjectionContainer(const InjectionContainer&) = delete;
  InjectionContainer& operator=(const InjectionContainer&) = delete;
  // Releases its objects one by one, in reverse order of their creation.
  ~InjectionContainer() override;

  using IContainer::Resolve;
  std::shared_ptr<void> Resolve(std::string_view type) override;
  void Inject(IOstrelInject& target) override { target.OstrelInject(*this); }
  const std::vector<std::string_view>& GetAllBindTypes() const override { return _bindTypes; }

 protected:
  void Bind(Binding binding) override;

 private:
  const Binding& Find(std::string_view contract) const;
  std::shared_ptr<void> GetOrMake(Source& source);

  std::vector<Binding> _bindings;
  std::vector<std::string_view> _bindTypes;
  std::vector<Source*> _made;  // sources of the shared objects, in order of their creation
  std::vector<std::string_view> _beingMade;  // the types that are being created, outermost first
};

}  // namespace Ostrel::Core
