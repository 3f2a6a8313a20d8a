#include "framework/services/device/sharing_utils.h"

#include "framework/services/ports/outside_services.h"

namespace Ostrel::Vantic {

void SharingUtils::ShareText(const Message& message) {
  Ports::OutsideServices::Current().ShareSheet->Open({.Type = "text/plain",
                                                      .Subject = message.Title,
                                                      .Title = message.Title,
                                                      .Text = message.Text});
}

}  // namespace Ostrel::Vantic
