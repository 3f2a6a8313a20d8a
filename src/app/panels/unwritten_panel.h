#pragma once

#include <memory>

#include "app/contract/panel_behaviour.h"

namespace Platform {
class Template;
}

namespace Brannick::App {

// Stands in for the screens that have no class of their own yet: its name and a button to leave.
class UnwrittenPanel : public PanelBehaviour {
 public:
  static std::shared_ptr<Platform::Template> MakeTemplate(Brannick::PanelType type);

  UnwrittenPanel() : PanelBehaviour(PanelType::Unknown) {}

  Brannick::PanelType PanelType() const override { return _type; }

  void Describe(Platform::Fields& fields) override;

 private:
  Brannick::PanelType _type = Brannick::PanelType::Unknown;
};

}  // namespace Brannick::App
