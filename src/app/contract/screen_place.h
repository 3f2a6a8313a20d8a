#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "app/contract/extended_behaviour.h"
#include "platform/fields/class_info.h"
#include "platform/scene/handle.h"

namespace Brannick {

// Adds a component to a place on a screen whose code doesn't mention the component. Used once,
// beside the class:
//
//   const Platform::Registered<MailButton> registered;
//   const PlacedOn<MailButton> placed("HomeRight", 20);
//
// The component's template is the packed file "templates/Parts/MailButton.tree". Lower orders come
// first.
template <class Part>
struct PlacedOn {
  explicit PlacedOn(std::string_view place, int order = 0);
};

// A place on a screen that other code fills with components. The screen lays it out, often with a
// layout group:
//
//   object "Right" { ScreenPlace { _name: "HomeRight" } VerticalLayoutGroup {} }
class ScreenPlace : public ExtendedBehaviour {
 public:
  struct Part {
    std::string_view Place;
    int Order;
    const Platform::ClassInfo* Class;
  };
  // All parts that have been registered.
  static const std::vector<Part>& Parts() { return AllParts(); }
  static void Add(Part part);

  const std::string& Name() const { return _name; }

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  static std::vector<Part>& AllParts();

  std::string _name;
  bool _isFilled = false;                           // whether each part covers the whole place
  Platform::Handle<Platform::GameObject> _standIn;  // shown if there are no parts
};

template <class Part>
PlacedOn<Part>::PlacedOn(std::string_view place, int order) {
  ScreenPlace::Add({place, order, &Platform::ClassInfo::Of<Part>()});
}

}  // namespace Brannick
