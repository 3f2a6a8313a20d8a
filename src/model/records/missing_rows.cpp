/*
 * Finds or creates the one entry that belongs to a data root.
 */
#include "model/records/missing_rows.h"

#include <list>

#include "framework/core/kernel/process_state.h"

namespace Brannick::Model {

MissingRows& MissingRows::Of(Data::DataRoot& dataRoot) {
  // A list keeps references returned earlier valid while other entries come and go.
  auto& all = Ostrel::Kernel::ProcessState::Current().Slot<std::list<MissingRows>>();
  all.remove_if([](const MissingRows& each) { return !each._dataRoot; });
  for (MissingRows& each : all) {
    if (each._dataRoot.Get() == &dataRoot) return each;
  }
  return all.emplace_back(dataRoot);
}

}  // namespace Brannick::Model
