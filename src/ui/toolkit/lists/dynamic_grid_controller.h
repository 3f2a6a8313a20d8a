#pragma once

#include <vector>

#include "app/contract/extended_behaviour.h"
#include "base/event.h"
#include "ui/toolkit/lists/item.h"
#include "ui/toolkit/lists/template_spawner.h"

namespace Brannick::Ui {

// A short list that creates the copies for all its items at once.
class DynamicGridController : public ExtendedBehaviour {
 public:
  const std::vector<Item>& Items() const { return _items; }
  void SetItems(std::vector<Item> items) { _items = std::move(items); }
  void SpawnItems();
  void Clear();

  TemplateSpawnerHelper& Spawner() const { return *_templateSpawner; }

  void Describe(Platform::Fields& fields) override;

  // Raised for each copy, before the copy's own component receives its item.
  Base::Event<const Item&, Platform::GameObject&, int> SetupObjectEvent;

 private:
  Item ItemAt(int index) const;

  Platform::Handle<TemplateSpawnerHelper> _templateSpawner;

  // Set at run time, not by layouts.
  std::vector<Item> _items;
};

}  // namespace Brannick::Ui
