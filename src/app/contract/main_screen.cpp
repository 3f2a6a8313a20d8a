#include "app/contract/main_screen.h"

#include "platform/fields/class_info.h"
#include "services/log/glog.h"

namespace Brannick {
namespace {

const Platform::Registered<QuestPlaceNavigator> registered;

}  // namespace

void QuestPlaceNavigator::LogNotSupportedQuestPlace(Tables::QuestPlace place) const {
  GLog::Warning("This QuestPlaceNavigator does not support provided QuestPlace", this,
                {std::string(Base::EnumText(place))});
}

}  // namespace Brannick
